/*
 * Setting MagicDebug.enabled runs one pass over the registries that DisplayObject keeps: cached
 * objects and broadcast listeners are sorted into static lists, then marked on screen and printed.
 * The lists live from switching on until switching off, because the second pass needs them to take
 * the marks away again. What turns up in between isn't looked at. Below the class, small functions
 * walk the packed command array of a Graphics, either to judge its fills or to repaint them.
 */
import { CacheDisplayObjectPartFill } from '../display/cache/CacheDisplayObjectPartFill';
import { DisplayObject } from '../display/DisplayObject';
import { DIRTY_CONTENT } from '../display/internal/bits';
import { as3 } from '../kernel/class';
import { ASM } from '../kernel/codec/ASM';
import { logError, trace } from '../kernel/log';
import type { BitmapData } from '../render2d/bitmap/BitmapData';
import { debugFlags } from '../render2d/debugFlags';
import type { Graphics } from '../render2d/vector/Graphics';
import * as command from '../render2d/vector/graphicsCommands';

/** Fills up to this alpha, one step of a colour, can't be seen. */
const INVISIBLE_ALPHA = 0.0039;
const MARK_COLOR = 0xff0000;
const MARK_ALPHA = 0.3;
const MARK_BLUE = 122;

/** Alphas that differ only by rounding count as the same. */
const rounded = (alpha: number): number => Math.round(alpha * 10000) / 10000;

type Entry = Record<string, unknown>;

const drawingOf = (object: DisplayObject): Graphics => object.__internal._graphics!;

/**
 * Marks what costs more than it shows: cached objects, vector graphics that are drawn although nobody can see them, caches
 * that are too big. Switching it off leaves marked graphics invisible, not as they were.
 */
export class MagicDebug {
  static {
    as3(this, 'flash.__native.utils::MagicDebug');
  }

  private static sEnabled = false;
  /** Caches with a longer side than this are reported. */
  static sMaxGraphicsSize: uint = 1024;
  private static sGraphicsTransparent: DisplayObject[] = [];
  private static sGraphicsTooBig: DisplayObject[] = [];
  private static sNotStagedListeners = new Map<string, DisplayObject[]>();

  static get enabled(): boolean {
    return MagicDebug.sEnabled;
  }
  static set enabled(value: boolean) {
    // Setting the same value again does nothing, so a new search takes switching off and on.
    if (MagicDebug.sEnabled === value) return;
    // Stored before the calls below, because __update chooses by it between setting and removing
    // marks, and report prints nothing while it is false.
    MagicDebug.sEnabled = value;
    debugFlags.cacheDebug = debugFlags.graphicsDebug = debugFlags.simpleGraphicsDebug = value;
    if (value) {
      MagicDebug.__reset();
      MagicDebug.__find();
      MagicDebug.__helpDraw();
    }
    MagicDebug.__update();
    // Only now may the lists go: __update has just used them to find what to unmark.
    if (!value) MagicDebug.__reset();
  }

  private static __reset(): void {
    MagicDebug.sGraphicsTransparent = [];
    MagicDebug.sGraphicsTooBig = [];
    MagicDebug.sNotStagedListeners.clear();
  }

  private static __find(): void {
    const cached = DisplayObject.sCachedObjects;
    for (let i = 0; i < cached.size; i++) {
      const object = cached.at(i);
      const bitmap = cacheBitmapOf(object);
      if (!bitmap) continue;
      if (isInvisible(drawingOf(object))) MagicDebug.sGraphicsTransparent.push(object);
      // Compares strictly and by the longer side: with the limit of 1024 a cache of 1024x1024
      // passes and one of 1025x8 is listed.
      if (Math.max(bitmap.width, bitmap.height) > MagicDebug.sMaxGraphicsSize) MagicDebug.sGraphicsTooBig.push(object);
    }
    for (const [type, records] of DisplayObject.sBroadcastEvents) {
      const listeners = records.map(record => record.getListener());
      const notStaged = listeners.filter(object => object instanceof DisplayObject && !object.stage) as DisplayObject[];
      if (notStaged.length) MagicDebug.sNotStagedListeners.set(type, notStaged);
    }
  }

  private static __helpDraw(): void {
    const updated = 'The texture is updated when: the content has changed; ';
    trace('');
    for (const [title, color, text] of [
      ['DisplayObject.cache', 'blue', `${updated}changing parameters for filters, blendMode, mask, scrollRect`],
      ['Graphics.cache', 'green', `${updated}resizing +-25%`],
      ['Graphics.cache.empty', 'red', 'Shows vector objects with alpha-zero fill'],
    ] as const)
      logError(title.padEnd(20), 'white', color, text);
  }

  /** Sets the marks, or takes them away, and reports what has been found. */
  private static __update(): void {
    const isOn = MagicDebug.sEnabled;
    report(ASM.toString(), [{ object: ASM }], 'saddlebrown', 'wheat');

    // Tested again because a cache that was there when the lists were filled may be gone by the
    // time the marks are removed, and the sizes printed below need it.
    const transparent = MagicDebug.sGraphicsTransparent.filter(cacheBitmapOf);
    for (const object of transparent) paint(drawingOf(object), isOn ? MARK_ALPHA : 0);
    report(`Transparent Graphics: ${transparent.length}`, transparent.map(describeGraphics));

    const tooBig = MagicDebug.sGraphicsTooBig.filter(cacheBitmapOf);
    for (const object of tooBig) tint(object, isOn ? MARK_BLUE : 0);
    const sized = tooBig.map(object => {
      const bitmap = cacheBitmapOf(object)!;
      return { ...describeGraphics(object), 'cache size': `${bitmap.width}x${bitmap.height}` };
    });
    report(`Too big Graphics: ${tooBig.length}`, sized, 'blue', 'lightblue');

    const lists = [...MagicDebug.sNotStagedListeners];
    // Two enterFrame listeners and one render listener read as "2(enterFrame) 1(render) ".
    const counts = lists.map(([type, objects]) => `${objects.length}(${type}) `).join('');
    const listeners = lists.flatMap(([, objects]) => objects).map(describeObject);
    report(`Not staged listeners: ${counts}`, listeners, 'saddlebrown', 'wheat');
  }
}

const sourceOf = (graphics: Graphics): Graphics => graphics._source ?? graphics;

/** The bitmap of an object whose graphics are cached in one; null for everything else. */
function cacheBitmapOf(object: DisplayObject): BitmapData | null {
  const graphics = drawingOf(object);
  if (!graphics || !sourceOf(graphics)._commandsLength || sourceOf(graphics)._combinedBounds.isEmpty()) return null;
  const cache = graphics._cache ?? graphics._suitableCache;
  // A cache with several parts or none makes part false, and a missing cache makes it null or
  // undefined; instanceof then fails for them and the answer is null.
  const part = cache && cache.getSize() === 1 && cache.getPartAt(0);
  return part instanceof CacheDisplayObjectPartFill && part.getSystemTexture() ? part.getCache() : null;
}

/** Calls back with the place of each command's code. */
function eachCommand({ _commands, _commandsLength }: Graphics, visit: (commands: any[], at: int) => void): void {
  // The array is flat: a code, then its arguments. A code at 0 with 3 arguments puts the next code
  // at 4. Array and length are taken once, so visit may change arguments but not add or remove
  // commands.
  for (let at = 0; at < _commandsLength; at += 1 + command.ARGUMENTS_LENGTH[_commands[at]]!) visit(_commands, at);
}

/** Whether there are fills, and all of them invisible. */
function isInvisible(graphics: Graphics): boolean {
  // Commands that aren't fills return early and count on neither side; a bitmap fill keeps isSeen
  // true. A drawing without fills therefore isn't called invisible.
  let invisible = 0;
  let visible = 0;
  eachCommand(sourceOf(graphics), (commands, at) => {
    let isSeen = true;
    // One step of 255 is 0.00392, rounded to 0.0039, which isn't above the limit and counts as
    // unseen; two steps give 0.0078 and count as seen.
    if (commands[at] === command.BEGIN_FILL) isSeen = rounded(commands[at + 2]) > INVISIBLE_ALPHA;
    else if (commands[at] === command.BEGIN_GRADIENT_FILL)
      isSeen = (commands[at + 3] as number[]).some(alpha => rounded(alpha) > INVISIBLE_ALPHA);
    else if (commands[at] !== command.BEGIN_BITMAP_FILL) return;
    if (isSeen) visible++;
    else invisible++;
  });
  return invisible > 0 && visible === 0;
}

/** Gives all fills the marking colour. */
function paint(graphics: Graphics, alpha: number): void {
  // Must come before the walk: cacheBitmapOf and isInvisible read through sourceOf, while this
  // writes into the commands of the graphics itself.
  graphics.__consumeSources();
  eachCommand(graphics, (commands, at) => {
    if (commands[at] === command.BEGIN_FILL) {
      commands[at + 1] = MARK_COLOR;
      commands[at + 2] = alpha;
    } else if (commands[at] === command.BEGIN_GRADIENT_FILL) {
      commands[at + 2] = (commands[at + 2] as number[]).map(() => MARK_COLOR);
      commands[at + 3] = (commands[at + 3] as number[]).map(() => alpha);
    }
  });
  graphics.__modified(0);
}

function tint(object: DisplayObject, blueOffset: number): void {
  const transform = object.__internal.__transform;
  if (!transform) return;
  const colors = transform.colorTransform;
  colors.blueOffset = blueOffset;
  // Assigned back through the setter, so the change arrives whether the getter gave the
  // transform's own object or a copy.
  transform.colorTransform = colors;
  object.__internal.__setDirty(DIRTY_CONTENT);
}

const describeObject = (object: DisplayObject): Entry => ({
  object,
  class: object.constructor,
  name: object.name,
  characterId: object.__internal.__swfTagUID,
});

function describeGraphics(object: DisplayObject): Entry {
  const { width, height } = sourceOf(drawingOf(object))._combinedBounds;
  return { ...describeObject(object), 'vector size': `${Math.trunc(width)}x${Math.trunc(height)}` };
}

/** Lists the entries field by field. */
function report(message: string, entries: Entry[], color = '', background = ''): void {
  if (!MagicDebug.enabled || !entries.length) return;
  trace('');
  logError(message, color, background);
  // The set joins the keys of all entries in the order in which they first appear, so each field
  // is printed once, with one value per entry.
  for (const field of new Set(entries.flatMap(Object.keys))) {
    const values = entries.map(entry => entry[field]);
    // Handed over as they are: JSON would turn a class into null and would fail on objects that
    // refer to each other in a circle.
    const isObject = field === 'object' || field === 'class';
    logError(`   ${field}:`, '', '', isObject ? values : JSON.stringify(values));
  }
  logError('   *:', '', '', entries);
}
