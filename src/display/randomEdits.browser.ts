import { beforeAll, expect, test, vi } from 'vitest';
import { commands } from 'vitest/browser';
import { ColorTransform } from '../core/geom/ColorTransform';
import { Matrix } from '../core/geom/Matrix';
import { Point } from '../core/geom/Point';
import { Rectangle } from '../core/geom/Rectangle';
import { ByteArray } from '../core/utils/ByteArray';
import { Random } from '../core/utils/Random';
import { Event } from '../events/Event';
import { BlurFilter } from '../filters/BlurFilter';
import { ColorMatrixFilter } from '../filters/ColorMatrixFilter';
import { DropShadowFilter } from '../filters/DropShadowFilter';
import { GlowFilter } from '../filters/GlowFilter';
import { gameHash } from '../kernel/class';
import { BitmapData } from '../render2d/bitmap/BitmapData';
import type { DecodableTag } from '../swf/decodeQueue';
import '../swf/instance/Bitmap';
import '../swf/instance/MorphShape';
import { MovieClip } from '../swf/instance/MovieClip';
import '../swf/instance/Shape';
import '../swf/instance/SimpleButton';
import '../swf/instance/Sprite';
import { SWF } from '../swf/SWF';
import { randomMovie } from '../swf/testing/randomMovie';
import { getQualifiedClassName } from '../system/packageFunctions';
import { type Pixels, pixelsOf } from '../testing/picture';
import { forgetGlyphs, loadDeviceFonts } from '../text/testing/fonts';
import { TextField } from '../text/TextField';
import { TextFormat } from '../text/TextFormat';
import { Bitmap } from './Bitmap';
import type { DisplayObject } from './DisplayObject';
import { DisplayObjectContainer } from './DisplayObjectContainer';
import { isInside } from './internal/ancestry';
import { Shape } from './Shape';
import { SimpleButton } from './SimpleButton';
import { Sprite } from './Sprite';
import { forget } from './testing/forget';
import { openStage } from './testing/page';
import { makeSymbol } from './testing/symbols';

/*
 * The stage draws anew only what has changed. Here a scene is edited at random, and now and then compared with the picture that
 * the stage makes of the same scene when it remembers nothing. A seed always gives the same edits; of those that fail, the fewest
 * that still do are printed, and `randomEdits-SEED.actual.png` shows what was seen beside the fresh picture.
 *
 * Before `npx vitest run --project browser src/display/randomEdits.browser.ts`:
 *
 *   VITE_SEEDS=1,100000   the lists of edits to try; one number for a single list
 *   VITE_SECONDS=1800     begins no further list after that time
 *   VITE_WEBGL=1          as on phones without WebGL 2
 *   VITE_STEPS=3,11,24    only these edits of the list
 *
 * Lists depend on the edits below: after changing those, search anew.
 */

const {
  VITE_SEEDS = '1,20',
  VITE_STEPS,
  VITE_SECONDS = 'Infinity',
  VITE_WEBGL,
} = import.meta.env as Record<string, string>;
const SECONDS_TO_SHORTEN = 60;

if (VITE_WEBGL === '1') {
  const { prototype } = HTMLCanvasElement;
  const getContext = Reflect.get(prototype, 'getContext') as (...values: unknown[]) => unknown;
  Reflect.set(prototype, 'getContext', function (this: HTMLCanvasElement, ...values: unknown[]) {
    return values[0] === 'webgl2' ? null : Reflect.apply(getContext, this, values);
  });
}
const { stage, canvas, parent, frame } = openStage();
beforeAll(loadDeviceFonts);

// --- Chance ------------------------------------------------------------------------------------------------------------------

const below = (count: int): int => Random.value(count);
const pick = <T>(...items: T[]): T => items[below(items.length)]!;
/**
 * In some lists everything stands on whole pixels and consists of rectangles. Then not a single pixel may differ; in all others, what
 * is smoothed may.
 */
let isExact = false;
const between = (low: number, high: number): number => {
  const value = low + ((high - low) * below(1000)) / 1000;
  return isExact ? 8 * Math.round(value / 8) : value;
};
const factor = (): number => (isExact ? pick(1, 2, 0.5, -1) : pick(between(0.3, 3), between(-2, 2)));
const angle = (): number => (isExact ? pick(90, 180, -90) : between(-180, 180));
const color = (): uint => pick(0xff0000, 0x00ff00, 0x0000ff, 0x888800, 0x008888);
const area = (): Rectangle => new Rectangle(8 * below(4), 8 * below(4), 24 + 8 * below(8), 24 + 8 * below(8));

// --- The scene ---------------------------------------------------------------------------------------------------------------

const picture = (width: int, height: int, argb: uint): Bitmap => new Bitmap(new BitmapData(width, height, true, argb));

function drawSomething({ graphics }: Shape | Sprite): void {
  const [x, y] = [between(0, 30), between(0, 30)];
  const kind = isExact ? 0 : below(4);
  if (kind === 0) {
    graphics.beginFill(color(), 0.5);
    graphics.drawRect(x, y, 64, 48);
  } else if (kind === 1) {
    graphics.beginFill(color());
    graphics.drawCircle(x + 20, y + 20, 24);
  } else if (kind === 2) {
    const matrix = new Matrix();
    matrix.createGradientBox(60, 60, 0, x, y);
    graphics.beginGradientFill('linear', [color(), color()], [1, 0.5], [0, 255], matrix);
    graphics.drawEllipse(x, y, 70, 40);
  } else {
    graphics.lineStyle(6, color());
    graphics.moveTo(x, y);
    graphics.curveTo(x + 60, y, x + 60, y + 50);
    graphics.lineStyle();
  }
  graphics.endFill();
}

function drawn<T extends Shape | Sprite>(object: T): T {
  drawSomething(object);
  return object;
}

function disc(size: int): Shape {
  const shape = new Shape();
  shape.graphics.beginFill(color());
  shape.graphics.drawEllipse(0, 0, size, size);
  return shape;
}

function panel(): Sprite {
  const sprite = new Sprite();
  sprite.graphics.beginFill(color());
  sprite.graphics.drawRoundRect(0, 0, 60, 60, 20, 20);
  sprite.scale9Grid = new Rectangle(15, 15, 30, 30);
  return sprite;
}

function label(): TextField {
  const text = new TextField();
  // Large, since strokes that are thin may differ.
  text.defaultTextFormat = new TextFormat('Arial', 50, 0x203040, true);
  return Object.assign(text, { text: 'Wave 3', width: 200, height: 60 });
}

const movies: SWF[] = [];
function clip(): MovieClip {
  const bytes = new ByteArray().__fromSubUint8Array(randomMovie(1 + below(500), 12).publish({ isCompressed: false }));
  const movie = new SWF(bytes, gameHash);
  movie.register();
  for (const tag of movie._tagsImageData) (tag as DecodableTag).decode();
  movies.push(movie);
  return new (MovieClip as new (movie: SWF) => MovieClip)(movie);
}

/** The objects that are edited, by the names that reports give them. At first none is on the stage. */
function makeCast(): DisplayObject[] {
  const bitmap = picture(64, 48, 0x80000000 + color());
  const crowd = new Sprite();
  for (let i = 0; i < 30; i++) {
    const size = 12 + 2 * below(10);
    const one = i & 1 && !isExact ? disc(size) : picture(size, size, 0xff000000 + color());
    crowd.addChild(Object.assign(one, { x: 20 * (i % 10), y: 30 * Math.floor(i / 10) }));
  }
  const cast = {
    crowd,
    oneOfCrowd: crowd.getChildAt(3)!,
    shape: drawn(new Shape()),
    sprite: drawn(new Sprite()),
    group: new Sprite(),
    panel: isExact ? drawn(new Sprite()) : panel(),
    bitmap,
    otherBitmap: picture(64, 48, 0x80000000 + color()),
    button: new SimpleButton(new Bitmap(bitmap.bitmapData), drawn(new Shape())),
    label: isExact ? picture(24, 32, 0xff000000 + color()) : label(),
    clip: isExact ? makeSymbol(new Sprite()) : clip(),
    otherClip: isExact ? makeSymbol(new Sprite()) : clip(),
  };
  return Object.entries(cast).map(([name, object]) => Object.assign(object, { name }));
}
const CAST = 12;

// --- Edits -------------------------------------------------------------------------------------------------------------------

/** What the edits have done, line by line. */
const told: string[] = [];
function show(value: unknown): string {
  if (typeof value === 'number') return String(+value.toFixed(2));
  if (Array.isArray(value)) return `[${value.map(show).join(', ')}]`;
  if (value === stage) return 'stage';
  if (value instanceof Object && 'name' in value) return String(value.name);
  const text = String(value);
  return text.startsWith('[object') ? getQualifiedClassName(value) : text;
}
function set<T extends DisplayObject, K extends keyof T & string>(object: T, property: K, value: T[K]): void {
  told.push(`${show(object)}.${property} = ${show(value)}`);
  object[property] = value;
}
function tell(object: DisplayObject, what: string, ...values: unknown[]): void {
  told.push(`${show(object)}: ${[what, ...values.map(show)].join(' ')}`);
}
function run(frames: int): void {
  if (frames) told.push(`${frames} frame${frames > 1 ? 's' : ''}`);
  for (let i = 0; i < frames; i++) frame();
}

function resize(width: int, height: int, ratio: number): void {
  tell(stage, 'size and pixel ratio', width, height, ratio);
  Object.defineProperty(globalThis, 'devicePixelRatio', { value: ratio, configurable: true });
  Object.assign(parent.style, { width: `${width}px`, height: `${height}px` });
  // At once, not only when the page has kept still.
  stage.__layout.place(parent, 300);
}

const happens = (type: string): Promise<unknown> =>
  new Promise(resolve => canvas.addEventListener(type, resolve, { once: true }));
async function loseContext(): Promise<void> {
  tell(stage, 'loses its GPU context, and gets it back');
  const gpu = stage.__ctx.context.__gl.getExtension('WEBGL_lose_context')!;
  const isLost = happens('webglcontextlost');
  gpu.loseContext();
  await isLost;
  frame();
  const isBack = happens('webglcontextrestored');
  await new Promise(resolve => setTimeout(resolve));
  gpu.restoreContext();
  await isBack;
  frame();
}

function place(object: DisplayObject, host: DisplayObjectContainer): void {
  if (isInside(host.__internal, object.__internal)) return;
  const index = below(host.numChildren + 1);
  tell(object, 'goes into', host, 'at', index);
  host.addChildAt(object, index);
}

const isContainer = (object: DisplayObject): object is DisplayObjectContainer =>
  object instanceof DisplayObjectContainer;
const hasGraphics = (object: DisplayObject): object is Shape | Sprite =>
  object instanceof Shape || object instanceof Sprite;
const BLEND_MODES = 'normal normal layer erase alpha multiply add screen overlay difference invert'.split(' ');

/** Something that stands in the object, or else the object itself. */
function partOf(object: DisplayObject, cast: DisplayObject[]): DisplayObject {
  const parts = cast.filter(other => other !== object && isInside(other.__internal, object.__internal));
  return parts.length ? pick(...parts) : object;
}

/** Those that don't fit the object do nothing. */
const edits: Record<string, (object: DisplayObject, cast: DisplayObject[]) => unknown> = {
  enter(object) {
    if (object.parent) return;
    place(object, stage);
    set(object, 'x', 8 * below(30));
    set(object, 'y', 8 * below(20));
  },
  move: (object, cast) => place(object, pick(stage, ...cast.filter(isContainer))),
  leave(object) {
    tell(object, 'leaves');
    object.parent?.removeChild(object);
  },
  x: object => set(object, 'x', between(-90, 300)),
  y: object => set(object, 'y', between(-90, 300)),
  scaleX: object => set(object, 'scaleX', pick(1, 1, factor(), factor(), 0)),
  scaleY: object => set(object, 'scaleY', pick(1, 1, factor(), factor())),
  rotation: object => set(object, 'rotation', pick(0, angle())),
  width: object => !isExact && set(object, 'width', between(5, 200)),
  height: object => !isExact && set(object, 'height', between(5, 200)),
  matrix(object) {
    const skew = (): number => (isExact ? 0 : between(-1, 1));
    const matrix = new Matrix(factor(), skew(), skew(), 1, between(0, 99), between(0, 99));
    tell(object, 'matrix', matrix);
    object.transform.matrix = matrix;
  },
  tint(object) {
    const colors = new ColorTransform(pick(0.5, 1), 1, 1, 1, 0, pick(0, 100));
    tell(object, 'colours', colors);
    object.transform.colorTransform = colors;
  },
  alpha: object => set(object, 'alpha', pick(0, 0.5, 1, 1, 1)),
  visible: object => set(object, 'visible', pick(true, true, false)),
  mask: (object, cast) => set(object, 'mask', pick(null, pick(...cast), pick(...cast))),
  scrollRect: object => set(object, 'scrollRect', pick(null, area())),
  cacheAsBitmap: object => set(object, 'cacheAsBitmap', pick(true, false)),
  blendMode: object => set(object, 'blendMode', pick(...BLEND_MODES)),
  filters: object =>
    !isExact &&
    set(
      object,
      'filters',
      pick(
        [],
        [new BlurFilter(pick(0, 4, 16), pick(4, 16))],
        [new GlowFilter(color(), 1, 8, 8, 4)],
        [new DropShadowFilter(pick(4, 20), 45, 0, 1, 4, 4, 2)],
        [new ColorMatrixFilter([0, 1, 0, 0, 0, 0, 0, 1, 0, 0, 1, 0, 0, 0, 0, 0, 0, 0, 1, 0])],
      ),
    ),
  scale9Grid: object =>
    !isExact && object instanceof Sprite && set(object, 'scale9Grid', pick(null, new Rectangle(15, 15, 20, 20))),
  draw(object) {
    if (!hasGraphics(object)) return;
    tell(object, 'draws something more');
    drawSomething(object);
  },
  clear(object) {
    if (!hasGraphics(object)) return;
    tell(object, 'clears its drawing');
    object.graphics.clear();
  },
  region: object => object instanceof Bitmap && set(object, 'region', pick(null, area())),
  smoothing: object => object instanceof Bitmap && set(object, 'smoothing', pick(true, false)),
  pixels(object) {
    if (!(object instanceof Bitmap)) return;
    tell(object, 'gets other pixels');
    object.bitmapData!.fillRect(area(), 0x80000000 + color());
  },
  replace(object) {
    if (!(object instanceof Bitmap)) return;
    tell(object, 'gets another bitmap');
    object.bitmapData!.dispose();
    object.bitmapData = new BitmapData(64, 48, true, 0x80000000 + color());
  },
  state(object) {
    if (!(object instanceof SimpleButton)) return;
    const isOver = below(2) > 0;
    tell(object, isOver ? 'is under the mouse' : 'is left by the mouse');
    object.__setCurrentState(isOver ? object.overState : object.upState);
  },
  symbol(object) {
    if (!(object instanceof Sprite) || object instanceof MovieClip) return;
    tell(object, 'becomes what a movie has placed');
    makeSymbol(object);
  },
  text: object => object instanceof TextField && set(object, 'text', pick('', 'Wave 4', 'Gold 123', 'ÄÖÜ $%&')),
  format(object) {
    if (!(object instanceof TextField)) return;
    const size = pick(20, 35, 60);
    tell(object, 'font size', size);
    object.setTextFormat(new TextFormat('Arial', size, color()));
  },
  play(object) {
    if (!(object instanceof MovieClip)) return;
    const [number, isPlaying] = [1 + below(12), pick(true, false)];
    tell(object, isPlaying ? 'plays from frame' : 'stops at frame', number);
    if (isPlaying) object.gotoAndPlay(number);
    else object.gotoAndStop(number);
  },
  // What only moves takes a way of its own through the runtime.
  swing(object) {
    const [frames, down] = [3 + below(12), between(-3, 4)];
    tell(object, 'turns, and goes down by', down, 'in each of', frames, 'frames');
    for (let i = 0; i < frames; i++) {
      object.rotation += isExact ? 90 : 7.3;
      object.y += down;
      frame();
    }
  },
  march(_, cast) {
    const chance = 1 + below(30000);
    for (let i = 1 + below(10); i > 0; i--) {
      for (const [who, object] of cast.entries()) {
        // Each has its own chance, so that it does the same without the others.
        Random.seed(chance + CAST * i + who);
        if (!object.stage || below(3)) continue;
        if (below(4)) set(object, 'x', object.x + between(-6, 9));
        else edits[pick('rotation', 'scaleX', 'scaleY', 'matrix', 'y')]!(object, cast);
      }
      run(1);
    }
  },
  // For longer than caches outlive their last use.
  wander(object) {
    tell(object, 'goes to and fro for three seconds');
    for (let i = 3 * stage.frameRate; i > 0; i--) {
      object.x += i & 1 ? 8 : -8;
      frame();
    }
  },
  // As on boards that scroll: out of sight something in a cached sprite changes, and then it comes back.
  aside(object, cast) {
    const { x } = object;
    set(object, 'cacheAsBitmap', true);
    run(2);
    set(object, 'x', between(-160, -60));
    run(1 + below(3));
    edits[pick('x', 'visible', 'alpha', 'scaleX', 'leave')]!(partOf(object, cast), cast);
    run(1 + below(3));
    set(object, 'x', x);
  },
  // A part works on the alpha of the layer in which it stands.
  stencil(object, cast) {
    const { parent } = object;
    if (!parent || parent === stage) return;
    set(parent, 'blendMode', 'layer');
    set(object, 'blendMode', pick('erase', 'alpha'));
  },
  // It comes back without something that it had.
  back(object, cast) {
    const { parent } = object;
    if (!parent) return;
    edits.leave!(object, cast);
    run(1 + below(4));
    edits.leave!(partOf(object, cast), cast);
    place(object, parent);
  },
  // Until the atlas gives away the places of old pictures.
  crowding() {
    tell(stage, 'large pictures come and go');
    const passing: Bitmap[] = [];
    for (let i = 10 + below(40); i > 0; i--) {
      const size = pick(700, 500, 300, 90);
      passing.push(Object.assign(picture(size, size, 0xff000000 + color()), { scaleX: 0.1, scaleY: 0.1 }));
      stage.addChildAt(passing[passing.length - 1]!, 0);
      if (below(2)) frame();
      if (passing.length > 20) stage.removeChild(passing.shift()!);
    }
    for (const bitmap of passing) stage.removeChild(bitmap);
  },
  resize: () => resize(pick(200, 400), pick(150, 300, 310), isExact ? 1 : pick(1, 1, 1.5, 2)),
  quality: () => !isExact && set(stage, 'quality', pick('low', 'medium', 'high')),
  loseContext,
  // These should change nothing.
  photograph(object) {
    const seen = pick(object, stage);
    tell(seen, 'is drawn into a bitmap');
    new BitmapData(64, 64).draw(seen);
  },
  touch(object) {
    tell(object, 'is asked what lies where');
    object.hitTestPoint(between(0, 300), between(0, 300), true);
    stage.getObjectsUnderPoint(new Point(between(0, 300), between(0, 300)));
  },
};

// --- Comparing ---------------------------------------------------------------------------------------------------------------

function drawAfresh(cast: DisplayObject[]): Pixels {
  forget([stage, ...cast], false);
  // A frame would move the clips on.
  const loop = stage.__frames as unknown as { redraw(): void; validate(): void };
  stage.__ctx.batchStart();
  loop.redraw();
  loop.validate();
  return pixelsOf(canvas);
}

/** By how much a channel may differ. */
const SHADES = 48;
const EXACT_SHADES = 8;

/**
 * Tells where the pictures differ. Except in exact lists, what moves is smoothed in another way than what stands still, and may lie a pixel beside its
 * place. So a pixel is wrong only if its colour is none of those around it in the other picture, nor between them; and only squares of
 * 5 × 5 wrong pixels count.
 */
function compare(seen: Pixels, afresh: Pixels): string | null {
  const { width, height } = seen;
  const squareOf = (reach: int): int[] => {
    const steps = Array.from({ length: 2 * reach + 1 }, (_, i) => i - reach);
    return steps.flatMap(down => steps.map(across => down * width + across));
  };
  const [around, square] = [squareOf(1), squareOf(2)];
  const standsOut = (i: int, { data }: Pixels, other: Pixels): boolean =>
    [0, 1, 2].some(channel => {
      const near = around.map(step => other.data[4 * (i + step) + channel] ?? 0);
      const value = data[4 * i + channel]!;
      return value < Math.min(...near) - SHADES || value > Math.max(...near) + SHADES;
    });
  const [now, right] = [seen, afresh].map(({ data }) => new Uint32Array(data.buffer)) as [Uint32Array, Uint32Array];
  const isOther = (i: int): boolean =>
    [0, 1, 2].some(channel => Math.abs(seen.data[4 * i + channel]! - afresh.data[4 * i + channel]!) > EXACT_SHADES);
  const isWrong = (i: int): boolean =>
    now[i] !== right[i] && (isExact ? isOther(i) : standsOut(i, seen, afresh) || standsOut(i, afresh, seen));
  const wrong: int[] = [];
  for (let i = 2 * width; i < (height - 2) * width; i++)
    if (isWrong(i) && (isExact || square.every(step => isWrong(i + step)))) wrong.push(i);
  if (!wrong.length) return null;
  const range = (list: int[]): string => `${Math.min(...list)} to ${Math.max(...list)}`;
  const middle = wrong[wrong.length >> 1]!;
  const colorIn = ({ data }: Pixels): string =>
    [0, 1, 2].map(channel => data[4 * middle + channel]!.toString(16).padStart(2, '0')).join('');
  const [xs, ys] = [wrong.map(i => i % width), wrong.map(i => Math.floor(i / width))];
  return `x ${range(xs)}, y ${range(ys)}: #${colorIn(seen)} where a fresh picture has #${colorIn(afresh)}`;
}

/**
 * Whether the crowd is squeezed until its pictures are about as wide as pixels. Then it is chance which of them a cache shows, since nothing is
 * smoothed there, and which colours their edges take from beyond the border that each has in the atlas. Nobody sees that on one alone.
 */
function isSqueezed(crowd: DisplayObject): boolean {
  const { a, b, c, d } = crowd.__internal.__getRenderTransform();
  const narrowest = Math.abs(a * d - b * c) / Math.max(Math.hypot(a, b), Math.hypot(c, d));
  return !isExact && narrowest > 0 && narrowest < 1 / 6;
}

/** Saves the pictures side by side. */
async function save(file: string, pictures: Pixels[]): Promise<void> {
  const { width, height } = pictures[0]!;
  const all = Object.assign(document.createElement('canvas'), { width: pictures.length * width, height });
  for (const [i, { data }] of pictures.entries())
    all.getContext('2d')!.putImageData(new ImageData(data, width, height), i * width, 0);
  await commands.writeFile(file, all.toDataURL('image/png').split(',')[1]!, 'base64');
}

// --- Lists of edits ----------------------------------------------------------------------------------------------------------

interface Step {
  /** Its place in the seed's list. */
  index: int;
  kind: string;
  /** Its object's place in the cast. */
  who: int;
  seed: int;
  /** Drawn afterwards. */
  frames: int;
  /** As the game does it: in a listener, in the middle of a frame. */
  isInFrame: boolean;
}

const COMPARE = 'compare';

/** Some kinds meet too seldom by chance. Where things only move, most frames do without a pass over the tree. */
const themes = [[], ['march', 'swing', 'x', 'y'], ['aside', 'aside'], ['stencil', 'back']];

function stepsOf(seed: int): Step[] {
  Random.seed(7919 * seed);
  // A few kinds and objects at a time meet in more ways than all at once.
  const kinds = Array.from({ length: 5 }, () => pick(...Object.keys(edits)));
  const theme = themes[seed % themes.length]!;
  kinds.splice(0, theme.length, ...theme);
  // The crowd and one in it, and some others.
  const objects = [0, 1, below(CAST), below(CAST), below(CAST)];
  const list = objects.map(who => ({ kind: 'enter', who, frames: 0, isInFrame: false }));
  for (let i = 0; i < 30; i++) {
    list.push({ kind: pick('move', ...kinds), who: pick(...objects), frames: 1 + below(3), isInFrame: below(2) === 0 });
    if (below(2)) list.push({ kind: COMPARE, who: 0, frames: 0, isInFrame: false });
  }
  return list.map((step, index) => ({ ...step, index, seed: 1 + below(30000) }));
}

/** An empty stage with a new context: a list must not depend on those before it. */
async function beginAnew(): Promise<void> {
  stage.removeChildren();
  for (const movie of movies.splice(0)) movie.unregister();
  stage.quality = 'high';
  resize(400, 300, 1);
  await loseContext();
  forgetGlyphs();
  // Until nothing is due that the runtime does now and then.
  for (let i = 0; i < 5 * stage.frameRate; i++) frame();
}

interface Failure {
  steps: Step[];
  what: string;
  /** What the edits have done up to then. */
  told: string[];
  /** What was seen, and a fresh picture. */
  pictures: Pixels[];
}

/** What listeners have thrown: the runtime logs it and goes on. */
const errors: string[] = [];

async function attempt(seed: int, steps: Step[]): Promise<Failure | null> {
  const fail = (what: string, ...pictures: Pixels[]): Failure => ({ steps, what, told: [...told], pictures });
  try {
    await beginAnew();
    told.length = errors.length = 0;
    Random.seed(seed);
    const cast = makeCast();
    for (const { kind, who, seed: chance, frames, isInFrame } of steps) {
      if (kind === COMPARE) {
        run(1);
        if (isSqueezed(cast[0]!)) continue;
        const pictures = [pixelsOf(canvas), drawAfresh(cast)] as const;
        const difference = compare(...pictures);
        if (difference) return fail(difference, ...pictures);
        told.push('(looks right, and is drawn afresh)');
        continue;
      }
      const edit = (): unknown => {
        Random.seed(chance);
        return edits[kind]!(cast[who]!, cast);
      };
      if (isInFrame && kind !== 'loseContext')
        stage.addEventListener(Event.ENTER_FRAME, function once() {
          stage.removeEventListener(Event.ENTER_FRAME, once);
          edit();
        });
      else await edit();
      run(frames);
      if (errors.length) return fail(errors[0]!);
    }
    return null;
  } catch (error) {
    return fail(String((error as Error).stack ?? error));
  }
}

/** Leaves out half of the steps, then quarters, and in the end single ones, as long as it fails without them. */
async function shorten(seed: int, failure: Failure): Promise<Failure> {
  const end = performance.now() + 1000 * SECONDS_TO_SHORTEN;
  for (let size = failure.steps.length >> 1; size > 0;) {
    const before = failure.steps.length;
    for (let i = before - size; i > -size; i -= size) {
      if (performance.now() > end) return failure;
      const fewer = failure.steps.filter((_, k) => k < i || k >= i + size);
      failure = (await attempt(seed, fewer)) ?? failure;
    }
    if (size > 1 || failure.steps.length === before) size >>= 1;
  }
  return failure;
}

test('a scene looks as if it had just been drawn, whatever has happened to it', async () => {
  vi.spyOn(console, 'error').mockImplementation(text => void errors.push(String(text)));
  const [first, last = first] = VITE_SEEDS.split(',').map(Number);
  const chosen = VITE_STEPS?.split(',').map(Number);
  const end = performance.now() + 1000 * Number(VITE_SECONDS);
  const failed: int[] = [];
  let seed = first!;
  for (; seed <= last! && performance.now() < end; seed++) {
    isExact = seed % 5 === 0;
    const steps = stepsOf(seed).filter(({ index }) => !chosen || chosen.includes(index));
    const failure = await attempt(seed, steps);
    if (!failure) continue;
    failed.push(seed);
    const { steps: fewest, what, told: lines, pictures } = await shorten(seed, failure);
    if (pictures.length) await save(`src/display/randomEdits-${seed}.actual.png`, pictures);
    const again = `Again: VITE_SEEDS=${seed} VITE_STEPS=${fewest.map(({ index }) => index).join()}`;
    console.log([`Seed ${seed}: ${what}`, ...lines.map(line => `  ${line}`), again].join('\n'));
  }
  expect(failed, `seeds that fail, of those from ${first} to ${seed - 1}`).toEqual([]);
}, 3_600_000);
