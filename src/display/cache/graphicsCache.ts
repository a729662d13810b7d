/** What draws a `Graphics`: quads where it is simple enough, otherwise a bitmap in which it was rasterised. */
import { ColorTransform } from '../../core/geom/ColorTransform';
import { Matrix } from '../../core/geom/Matrix';
import { Rectangle } from '../../core/geom/Rectangle';
import type { WTexture } from '../../gpu/WTexture';
import { current } from '../../kernel/current';
import { stackTraceOf } from '../../kernel/errors';
import { logError } from '../../kernel/log';
import type { BitmapData } from '../../render2d/bitmap/BitmapData';
import { multiplied } from '../../render2d/bitmap/pixels';
import { SystemBitmapData } from '../../render2d/bitmap/SystemBitmapData';
import { debugFlags } from '../../render2d/debugFlags';
import { frame, lastNeeded } from '../../render2d/frame';
import { CanvasRenderer } from '../../render2d/vector/CanvasRenderer';
import { cleanBoard } from '../../render2d/vector/drawingBoard';
import { Graphics } from '../../render2d/vector/Graphics';
import { cutCovered } from '../../render2d/vector/cutCovered';
import { BEGIN_FILL, LINE_STYLE } from '../../render2d/vector/graphicsCommands';
import { PIECE, placeBitmap, simplifyGraphics } from '../../render2d/vector/SimpleGraphics';
import { DisplayObject } from '../DisplayObject';
import { DisplayObjectInternal } from '../internal/DisplayObjectInternal';
import { RenderingMode } from '../stage/RenderingMode';
import { CacheDisplayObject } from './CacheDisplayObject';
import { CacheDisplayObject9Grid } from './CacheDisplayObject9Grid';
import type { CacheDisplayObjectPart } from './CacheDisplayObjectPart';
import { CacheDisplayObjectPartFill } from './CacheDisplayObjectPartFill';
import type { CacheDisplayObjectPartStroke } from './CacheDisplayObjectPartStroke';
import { activeGridOwnerOf } from './gridOwner';
import { SharedCaches } from './SharedCaches';

const PLAIN = 0;
const NINE_SLICE = 1;

/** Instances of one shape share a rasterised cache. They all read the same source. */
const holders = new SharedCaches<Graphics, Graphics>(
  graphics => graphics._source!,
  graphics => graphics._cache ?? graphics._suitableCache,
);
const isShared = (graphics: Graphics): boolean => graphics._source !== null && graphics._maskMode === 0;

/** The cache to draw under the matrix: the one that is there, that of another instance, or a new one. */
export function getCache(
  graphics: Graphics,
  owner: DisplayObjectInternal,
  world: Matrix,
  maskMode: int,
): CacheDisplayObject | null {
  graphics.__consumePendingTag();
  const before = graphics._cache ?? graphics._suitableCache;
  const matrix = Matrix.__pool.get().__copyFrom(world, 0);
  const bounds = graphics.__getBounds(Rectangle.__pool.get().__identity(), matrix);
  const isVisible = DisplayObjectInternal.__withDrawByRect(bounds) && !isFlat(world);
  const cache = isVisible ? find(graphics, owner, world, maskMode, matrix, bounds) : null;
  Matrix.__pool.release(matrix);
  Rectangle.__pool.release(bounds);
  if (!cache) disposeCache(graphics, 0);
  // Images of the former one may soon show what takes its place in the atlas.
  if (cache !== before) owner.__tellLooks();
  return cache && cache.__use();
}

/** Whether nothing of a drawing is seen, since it's seen from its edge. The box around it may still have a size. */
const isFlat = ({ a, b, c, d }: Matrix): boolean => a * d === b * c;

function find(
  graphics: Graphics,
  owner: DisplayObjectInternal,
  world: Matrix,
  maskMode: int,
  matrix: Matrix,
  bounds: Rectangle,
): CacheDisplayObject {
  // For what lies many screens wide the scale would round to nothing.
  let scale = CacheDisplayObject.calcQualityScale(bounds.width, bounds.height) || SMALLEST_SCALE;
  const grid = activeGridOwnerOf(owner);
  if (grid) {
    const { a, d } = grid.transform._matrixOrig ?? grid.transform._matrix;
    scale *= Math.max(world.__getAbsoluteScaleX() / Math.abs(a), world.__getAbsoluteScaleY() / Math.abs(d));
  }
  if (maskMode !== graphics._maskMode) {
    graphics.__modified(0);
    graphics._maskMode = maskMode;
  }
  const type = grid ? NINE_SLICE : PLAIN;
  const existing = graphics._cache ?? graphics._suitableCache;
  const mayBeQuads = !showsSteps(graphics, world, bounds);
  if (existing?.getType() === type && existing.isCacheValid(world, scale) && (mayBeQuads || !existing._simplified))
    return existing;
  // What needed another one within the last second will soon need the next.
  const changesOften = frame.number - graphics._cachedIn < frame.rate;
  graphics._cachedIn = frame.number;
  if (type === PLAIN && mayBeQuads && graphics._renderingMode !== RenderingMode.QUALITY) {
    const quads = findQuads(graphics, changesOften);
    if (quads) return quads;
  }
  return (
    (isShared(graphics) && borrow(graphics, owner, world, scale, type)) ||
    rasterise(graphics, owner, world, scale, type, matrix, bounds)
  );
}

const SMALLEST_SCALE = 1 / 20;

const isTurned = ({ a, b, c, d }: Matrix): boolean =>
  Math.abs(b) + Math.abs(c) > STRAIGHT && Math.abs(a) + Math.abs(d) > STRAIGHT;
/** Up to here an edge as long as the screen stays in its row of pixels. */
const STRAIGHT = 1e-3;

/**
 * The GPU smooths the edges of quads in four steps, which look like dashes on a long edge that is turned a little. A bitmap fill would
 * lose more than it gains.
 */
function showsSteps(graphics: Graphics, world: Matrix, { width, height }: Rectangle): boolean {
  return isTurned(world) && Math.max(width, height) > LONG_EDGE && !graphics._maskMode && !graphics._bitmapsLength;
}
const LONG_EDGE = 32;

/** Lets the cache go. It passes to another instance that uses it; otherwise, with `collect`, its bitmaps come back. */
export function disposeCache(graphics: Graphics, collect: int): BitmapData[] | null {
  const { _cache: own } = graphics;
  if (!own && !graphics._suitableCache) return null;
  const heir = own && isShared(graphics) ? holders.borrowerOf(graphics, own) : null;
  if (isShared(graphics)) holders.remove(graphics);
  graphics._cache = graphics._suitableCache = null;
  if (!heir) return own && own.dispose(collect);
  heir._cache = own;
  heir._suitableCache = null;
  return null;
}

/**
 * Caches of a size in which nobody shows their shape at the moment, each with a drawing that holds it. Limbs stretch and come back,
 * and need no new picture then.
 */
const waiting: Graphics[] = [];
/** Seconds after their last use. */
const WAITING_TIME = 10;
/** The most pixels that such a cache has. */
const MOST_PIXELS = 256 * 256;

/**
 * Lets go of a cache that no longer fits the object, or whose object has gone. Whoever gets to its size may take it: the next arrow,
 * for one.
 */
export function leaveCache(graphics: Graphics, collect: int): BitmapData[] | null {
  const { _cache: own } = graphics;
  const bitmap = own?._simplified === 0 && isShared(graphics) ? own.getPartAt(0)?.getCache() : null;
  const mayWait =
    bitmap &&
    bitmap._width * bitmap._height <= MOST_PIXELS &&
    own!.getTagRatio() === graphics.__getBitmapsVersion() &&
    !holders.borrowerOf(graphics, own!);
  if (!mayWait) return disposeCache(graphics, collect);
  holders.remove(graphics);
  graphics._cache = null;
  const holder = new Graphics();
  Graphics.__clone__lazy(graphics, holder);
  holder._cache = own;
  holders.add(holder);
  waiting.push(holder);
  return null;
}

/** Once a frame. With `all`, also those that are still needed. */
export function clearWaiting(all: boolean): void {
  for (let i = waiting.length - 1; i >= 0; i--) {
    const bitmap = waiting[i]!._cache?.getPartAt(0)?.getCache();
    if (!all && bitmap && frame.number - lastNeeded(bitmap._usedInFrame) < WAITING_TIME * frame.rate) continue;
    disposeCache(waiting[i]!, 0);
    waiting[i] = waiting[waiting.length - 1]!;
    waiting.pop();
  }
}

function borrow(
  graphics: Graphics,
  owner: DisplayObjectInternal,
  world: Matrix,
  scale: number,
  type: int,
): CacheDisplayObject | null {
  const other = holders.find(graphics, world, scale, type);
  const cache = other && (other._cache ?? other._suitableCache);
  const version = graphics.__getBitmapsVersion();
  if (cache?.getTagRatio() !== version) return null;
  leaveCache(graphics, 0);
  graphics._suitableCache = cache;
  register(graphics, owner, version);
  return cache;
}

function register(graphics: Graphics, owner: DisplayObjectInternal, version: int): void {
  graphics._bitmapsVersion = version;
  if (isShared(graphics)) holders.add(graphics);
  DisplayObject.__addCachedObject(owner.__external);
}

// --- Quads -------------------------------------------------------------------------------------------------------------

/** Quads serve at any scale, so those of a movie's shape are kept with the shape, for all its instances. */
function findQuads(graphics: Graphics, changesOften: boolean): CacheDisplayObject | null {
  const home = isShared(graphics) ? graphics._source! : graphics;
  const ready = home === graphics ? null : home._cache;
  if (ready?.getTagRatio() === graphics.__getBitmapsVersion()) {
    disposeCache(graphics, 0);
    graphics._bitmapsVersion = ready.getTagRatio();
    return (graphics._suitableCache = ready);
  }
  const isMask = graphics._maskMode !== 0;
  // Bitmaps may change in every frame, and the whole drawing would have to be made anew.
  const mayOverlap = isMask || graphics._bitmapsLength > 0;
  const quads = buildQuads((graphics._source ?? graphics)._commands, isMask, mayOverlap, changesOften);
  if (!quads) return null;
  disposeCache(home, 0);
  disposeCache(graphics, 0);
  home._cache = quads;
  if (home !== graphics) graphics._suitableCache = quads;
  // Only now: a bitmap that has just got its texture has a new version.
  graphics._bitmapsVersion = graphics.__getBitmapsVersion();
  quads.setTagRatio(graphics._bitmapsVersion);
  return quads;
}

const colors = new ColorTransform();
const rect = new Rectangle();
/** Added to red and green by the debugging view. */
const DEBUG_TINT = 122;

function buildQuads(
  commands: any[],
  isMask: boolean,
  mayOverlap: boolean,
  changesOften: boolean,
): CacheDisplayObject | null {
  const all = simplifyGraphics(commands, isMask);
  const pieces = mayOverlap ? all : cutCovered(commands, all);
  // One picture is drawn faster than the parts of what was cut. But painting it takes longer than drawing them.
  if (!pieces.length || (pieces.length > all.length && !changesOften)) return null;
  const cache = new CacheDisplayObject(null, 1);
  cache.setSimplified(1);
  for (let i = 0; i < pieces.length; i += PIECE) {
    const style = pieces[i]!;
    if (commands[style] === LINE_STYLE) addLine(cache.createStroke(), commands, style, pieces, i);
    else {
      rect.__setTo(pieces[i + 1]!, pieces[i + 2]!, pieces[i + 3]! - pieces[i + 1]!, pieces[i + 4]! - pieces[i + 2]!);
      if (isMask) addColor(cache.createFill(), 0, 1);
      else if (commands[style] === BEGIN_FILL) addColor(cache.createFill(), commands[style + 1], commands[style + 2]);
      else addBitmap(cache.createFill(), commands, style);
    }
  }
  return cache;
}

function addLine(
  line: CacheDisplayObjectPartStroke,
  commands: any[],
  style: int,
  pieces: readonly number[],
  i: int,
): void {
  line.setThickness(commands[style + 1]);
  line.setColor(commands[style + 2]);
  line.setHasAlpha(1);
  line.point1.__setTo(pieces[i + 1]!, pieces[i + 2]!);
  line.point2.__setTo(pieces[i + 3]!, pieces[i + 4]!);
  line.circle1 = line.circle2 = commands[style + 6] !== 'none';
  if (debugFlags.simpleGraphicsDebug) tint(line);
}

/** Fills `rect` with one white pixel, stretched and coloured. */
function addColor(fill: CacheDisplayObjectPartFill, color: uint, alpha: number): void {
  const { _bitmapData, _region } = current.context!.simpleWhiteBitmapDrawRegion();
  const { x, y, width, height } = rect;
  fill.setCache(_bitmapData, fill.cacheMatrix);
  fill.setRegion(_region);
  // Each unsmoothed quad is moved a little by itself, and the background would shine through between two of them.
  fill.setSmoothing(true);
  fill.getCacheTransform().__setTo(width / _region.width, 0, 0, height / _region.height, x, y);
  colors.__identity().color = color;
  colors.alphaMultiplier = alpha;
  fill.setColorTransform(colors);
  finish(fill, alpha);
}

/** Fills `rect` with a bitmap, a part of it, or copies of it. */
function addBitmap(fill: CacheDisplayObjectPartFill, commands: any[], style: int): void {
  const [bitmap, given, repeat, smooth] = commands.slice(style + 1, style + 5) as [
    BitmapData,
    Matrix,
    boolean,
    boolean,
  ];
  const place = placeBitmap(bitmap, given, repeat, rect);
  fill.setCache(bitmap, fill.cacheMatrix);
  fill.setSmoothing(smooth);
  const matrix = fill.getCacheTransform();
  if (given) matrix.__copyFrom(given);
  if (place === 'repeat') fill.setMode(1);
  else if (place) {
    fill.setRegion(place);
    matrix.__translateTransformed(place.x, place.y);
  }
  bitmap.__getTexture();
  finish(fill, 1);
}

function finish(fill: CacheDisplayObjectPartFill, alpha: number): void {
  fill.getCacheBounds().__copyFrom(rect);
  fill.setHasAlpha(alpha);
  // The bitmap belongs to somebody else.
  fill.setSystemTexture(0);
  if (debugFlags.simpleGraphicsDebug) tint(fill);
}

function tint(part: CacheDisplayObjectPart): void {
  if (part.colorTransform) colors.__copyFrom(part.colorTransform);
  else colors.__identity();
  colors.redOffset += DEBUG_TINT;
  colors.greenOffset += DEBUG_TINT;
  part.setColorTransform(colors);
}

// --- Bitmaps -----------------------------------------------------------------------------------------------------------

/**
 * `matrix` is the world matrix without its translation; both it and `bounds` serve as scratch. Turned drawings are made upright: the
 * smoothed edges of one turn would look like dashed lines under any other.
 */
function rasterise(
  graphics: Graphics,
  owner: DisplayObjectInternal,
  world: Matrix,
  scale: number,
  type: int,
  matrix: Matrix,
  bounds: Rectangle,
): CacheDisplayObject {
  const reused = leaveCache(graphics, 1)?.[0];
  // Slices are cut in the object's own space.
  if (type === NINE_SLICE) matrix.__identity();
  else if (isTurned(world)) matrix.__setTo(world.__getAbsoluteScaleX(), 0, 0, world.__getAbsoluteScaleY(), 0, 0);
  const cache = new (type === NINE_SLICE ? CacheDisplayObject9Grid : CacheDisplayObject)(matrix, scale);
  matrix.__scale(scale, scale);
  graphics.__getBounds(bounds.__identity(), matrix);
  if (type === PLAIN) bounds.__inflateCeil(1, 1);
  matrix.__translate(-bounds.x, -bounds.y);
  const width = Math.ceil(bounds.width);
  const height = Math.ceil(bounds.height);
  let bitmap = reused;
  if (!bitmap?.__compareTextureSize(width, height)) {
    bitmap?.dispose();
    bitmap = new SystemBitmapData(SystemBitmapData.VECTOR, width, height, true, 0);
  } else bitmap.__resize(width, height);
  const picture = findPicture(graphics, matrix);
  if (picture) bitmap.__fromTexture(picture);
  else {
    paint(graphics, bitmap, matrix);
    bitmap.__fromBoard();
    notePicture(graphics, matrix, bitmap);
  }
  if (debugFlags.graphicsDebug) DisplayObject.__addDebugMarkers(1, bitmap);

  const fill = cache.createFill();
  fill.setCache(bitmap, matrix);
  fill
    .getCacheTransform()
    .__translate(bounds.x, bounds.y)
    .__scale(1 / scale, 1 / scale);
  const version = graphics.__getBitmapsVersion();
  cache.setTagRatio(version);
  graphics._cache = cache;
  register(graphics, owner, version);
  // In the middle of the second pass this would end a batch.
  if (!graphics._maskMode) current.context!.addImageToAtlas(bitmap, false);
  return cache;
}

/**
 * The last picture of each movie's shape. Screens come and go, and their shapes give their textures up soon; but until somebody else needs
 * those, they still show the same.
 */
const pictures = new WeakMap<Graphics, { texture: WTexture; matrix: Matrix }>();
/** A bitmap in it may change, and the debugging view paints over it. */
const keepsPicture = (graphics: Graphics): boolean =>
  isShared(graphics) && !graphics._bitmapsLength && !debugFlags.graphicsDebug;

function findPicture(graphics: Graphics, matrix: Matrix): WTexture | null {
  const picture = keepsPicture(graphics) ? pictures.get(graphics._source!) : undefined;
  if (!picture?.matrix.__equals(matrix) || picture.texture.__picture !== picture) return null;
  return current.context!.context.__reclaimTexture(picture.texture) ? picture.texture : null;
}

function notePicture(graphics: Graphics, matrix: Matrix, bitmap: BitmapData): void {
  const texture = bitmap.__getTexture();
  if (!texture || !keepsPicture(graphics)) return;
  const picture = { texture, matrix: matrix.clone() };
  const last = pictures.get(graphics._source!);
  // Nobody will ask for that one any more.
  if (last && last.texture.__picture === last) last.texture.__picture = null;
  pictures.set(graphics._source!, picture);
  texture.__picture = picture;
}

/**
 * Paints the drawing on the board, for the bitmap. What a script got wrong costs its own drawing, not the frame, and is
 * logged once, since the picture counts as made.
 */
function paint(graphics: Graphics, bitmap: BitmapData, matrix: Matrix): CanvasRenderingContext2D {
  const context = cleanBoard(bitmap._width, bitmap._height);
  try {
    CanvasRenderer.renderGraphics(context, graphics._source ?? graphics, matrix, graphics._maskMode, true);
  } catch (error) {
    logError(stackTraceOf(error));
  }
  return context;
}

// --- Hit tests ---------------------------------------------------------------------------------------------------------

/** (x, y) is in the space that the matrix maps to. With `shapeFlag` the point must hit something that was painted. */
export function hitTest(
  graphics: Graphics,
  object: DisplayObject,
  x: number,
  y: number,
  shapeFlag: boolean,
  matrix: Matrix,
): boolean {
  const bounds = graphics.__getBounds(rect.__identity());
  if (!bounds.__contains(matrix.__transformInverseX(x, y), matrix.__transformInverseY(x, y))) return false;
  if (!shapeFlag) return true;
  const cache = getCache(graphics, object.__internal, matrix, graphics._maskMode);
  const part = cache?.getPartAt(0);
  if (cache?._simplified === 0 && part instanceof CacheDisplayObjectPartFill) keepPixels(graphics, part);
  return cache?.hitTest(x, y, matrix) ?? false;
}

/** Drawing a shape once more is much cheaper than reading its texture back, for which the GPU must finish all its work. */
function keepPixels(graphics: Graphics, { cache: bitmap, cacheMatrix }: CacheDisplayObjectPartFill): void {
  if (!bitmap?._dirtyPixels) return;
  const { data } = paint(graphics, bitmap, cacheMatrix).getImageData(0, 0, bitmap._width, bitmap._height);
  bitmap.__allocPixels().set(multiplied(data));
  bitmap._dirtyPixels = false;
}
