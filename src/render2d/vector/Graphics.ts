import type { Matrix } from '../../core/geom/Matrix';
import { Rectangle } from '../../core/geom/Rectangle';
import type { Vector } from '../../core/vector/vectors';
import type { CacheDisplayObject } from '../../display/cache/CacheDisplayObject';
import { disposeCache, getCache, hitTest } from '../../display/cache/graphicsCache';
import type { DisplayObject } from '../../display/DisplayObject';
import type { DisplayObjectInternal } from '../../display/internal/DisplayObjectInternal';
import { as3 } from '../../kernel/class';
import { ArgumentError, Error, TypeError, stackTraceOf } from '../../kernel/errors';
import { logError } from '../../kernel/log';
import { strict } from '../../kernel/types';
import { AS3GraphicsDataShapeExporter } from '../../swf/exporters/AS3GraphicsDataShapeExporter';
import type { IShapeExporter } from '../../swf/exporters/IShapeExporter';
import type { SWFTimelineContainer } from '../../swf/SWFTimelineContainer';
import { BitmapData } from '../bitmap/BitmapData';
import * as command from './graphicsCommands';
import type { IGraphicsData } from './graphicsData';
import { drawGraphicsData, readGraphicsData } from './graphicsExchange';
import { GraphicsPathCommand } from './GraphicsPathCommand';
import { PathBounds } from './PathBounds';

/** A movie's shape or morph shape. */
export interface ShapeSource {
  root?: (SWFTimelineContainer & { getHash?(): string | null }) | null;
  exportShape(exporter: IShapeExporter, ratio: number): void;
  exportBounds(rectangle: Rectangle, ratio: number): Rectangle;
}

const area = new Rectangle();

/** A movie's unit. */
const THINNEST = 1 / 20;

/** Control points of a quarter of a circle lie this far from its ends, in radii. */
const ARC = (4 / 3) * Math.tan(Math.PI / 8);
/** Where the quarters end, in radii. */
const QUARTERS = [
  [1, 0],
  [0, 1],
  [-1, 0],
  [0, -1],
  [1, 0],
] as const;

const unit = (value: number): number => Math.min(Math.max(value, 0), 1);

/** The arguments of both gradient commands. */
type Gradient = [
  type: string,
  colors: any[],
  alphas: any[],
  ratios: any[],
  matrix?: Matrix | null,
  spreadMethod?: string,
  interpolationMethod?: string,
  focalPointRatio?: number,
];

/** A gradient that the drawing can keep. What is out of range is cut in the caller's lists too. */
function ownGradient(...[type, colors, alphas, ratios, matrix, ...more]: Gradient): Gradient {
  clampGradient(alphas, ratios);
  return [type, colors.slice(), alphas.slice(), ratios.slice(), matrix && matrix.clone(), ...more];
}

function clampGradient(alphas: number[], ratios: number[]): void {
  for (let i = 0; i < alphas.length; i++) alphas[i] = unit(alphas[i]!);
  for (let i = 0; i < ratios.length; i++) ratios[i] = Math.min(Math.max(ratios[i]!, 0), 255);
}

/**
 * The recorder behind every vector drawing. It draws nothing: it keeps a list of commands, from which a cache is made when the
 * drawing is to be shown.
 *
 * Its content has three sources. Scripts draw with the public methods. A movie's shape draws itself when it is first needed
 * (`__fromTag`). And the many instances of a shape read the one drawing of their symbol until somebody draws into them
 * (`__clone__lazy`).
 *
 * Public methods detach the object from such a source, record, and mark it as modified. The `__` recorders only record.
 */
export class Graphics {
  static {
    as3(this, 'flash.display::Graphics', { final: true, constants: command.commandCodes });
  }

  /** @internal */
  static readonly ARGUMENTS_LENGTH = command.ARGUMENTS_LENGTH;
  /** @internal Serves all drawings of movies, one after the other. */
  static sShapeExporter: AS3GraphicsDataShapeExporter | null = null;

  /** @internal */
  _commands: any[] = [];
  /** @internal Around everything drawn, lines included. */
  _combinedBounds: PathBounds = new PathBounds();
  /** @internal What fills and lines are made of. */
  private _bitmaps: BitmapData[] = [];
  /** @internal The drawing that this one reads. It never reads another one itself. */
  _source: Graphics | null = null;
  private _pendingTag: ShapeSource | null = null;
  private _pendingTagRatio: number = 0;
  /** @internal The shape that the content is, unchanged. */
  _sourceTag: ShapeSource | null = null;

  /** @internal Changed since its owner last drew it; the owner clears it. */
  _dirty: boolean = false;
  /** The display object that code draws on. */
  _owner: { __wake(): void } | null = null;
  /** @internal Nonzero while the drawing serves as a mask: a black shape without lines. */
  _maskMode: int = 0;
  /** @internal One of RenderingMode; "quality" rasterises even what could be drawn as quads. */
  _renderingMode: string | null = null;
  /** @internal The drawing cache, and one borrowed from another drawing of the same shape. */
  _cache: CacheDisplayObject | null = null;
  /** @internal */
  _suitableCache: CacheDisplayObject | null = null;
  /** @internal The frame in which it last needed another cache. */
  _cachedIn: number = NaN;
  /** @internal The bitmaps' `__bitmapsVersion` when they were last looked at. */
  _bitmapsVersion: int = 0;

  // --- Styles --------------------------------------------------------------------------------------------------------

  beginFill(color: uint, alpha: number = 1): void {
    this.__consumeSources();
    this.__beginFill(color >>> 0, unit(alpha));
  }

  beginGradientFill(
    type: string,
    colors: any[],
    alphas: any[],
    ratios: any[],
    matrix: Matrix | null = null,
    spreadMethod: string = 'pad',
    interpolationMethod: string = 'rgb',
    focalPointRatio: number = 0,
  ): void {
    const own = ownGradient(type, colors, alphas, ratios, matrix, spreadMethod, interpolationMethod, focalPointRatio);
    this.__consumeSources();
    this.__beginGradientFill(...own);
  }

  beginBitmapFill(
    bitmap: BitmapData,
    matrix: Matrix | null = null,
    repeat: boolean = true,
    smooth: boolean = false,
  ): void {
    const source = requireBitmap(bitmap);
    this.__consumeSources();
    this.__beginBitmapFill(source, matrix && matrix.clone(), !!repeat, !!smooth);
  }

  /** Shaders have no command: what follows is not filled. */
  beginShaderFill(shader: object, matrix: Matrix | null = null): void {
    this.__consumeSources();
    this.__beginShaderFill(shader, matrix);
  }

  endFill(): void {
    this.__consumeSources();
    this.__endFill();
  }

  /** Without a thickness, what follows has no line. */
  lineStyle(
    thickness: number = NaN,
    color: uint = 0,
    alpha: number = 1,
    pixelHinting: boolean = false,
    scaleMode: string = 'normal',
    caps: string | null = null,
    joints: string | null = null,
    miterLimit: number = 3,
  ): void {
    this.__consumeSources();
    this.__lineStyle(thickness, color >>> 0, unit(alpha), !!pixelHinting, scaleMode, caps, joints, miterLimit);
  }

  lineGradientStyle(
    type: string,
    colors: any[],
    alphas: any[],
    ratios: any[],
    matrix: Matrix | null = null,
    spreadMethod: string = 'pad',
    interpolationMethod: string = 'rgb',
    focalPointRatio: number = 0,
  ): void {
    const own = ownGradient(type, colors, alphas, ratios, matrix, spreadMethod, interpolationMethod, focalPointRatio);
    this.__consumeSources();
    this.__lineGradientStyle(...own);
  }

  lineBitmapStyle(
    bitmap: BitmapData,
    matrix: Matrix | null = null,
    repeat: boolean = true,
    smooth: boolean = false,
  ): void {
    const source = requireBitmap(bitmap);
    this.__consumeSources();
    this.__lineBitmapStyle(source, matrix && matrix.clone(), !!repeat, !!smooth);
  }

  /** Shaders have no command: the line keeps the colour of its line style. */
  lineShaderStyle(shader: object, matrix: Matrix | null = null): void {
    this.__consumeSources();
    this.__lineShaderStyle(shader, matrix);
  }

  // --- Paths ---------------------------------------------------------------------------------------------------------

  moveTo(x: number, y: number): void {
    this.__consumeSources();
    this.__moveTo(x, y);
  }

  lineTo(x: number, y: number): void {
    this.__consumeSources();
    this.__lineTo(x, y);
    this.__modified(0);
  }

  curveTo(controlX: number, controlY: number, anchorX: number, anchorY: number): void {
    this.__consumeSources();
    this.__curveTo(controlX, controlY, anchorX, anchorY);
    this.__modified(0);
  }

  cubicCurveTo(
    controlX1: number,
    controlY1: number,
    controlX2: number,
    controlY2: number,
    anchorX: number,
    anchorY: number,
  ): void {
    this.__consumeSources();
    this.__cubicCurveTo(controlX1, controlY1, controlX2, controlY2, anchorX, anchorY);
    this.__modified(0);
  }

  // --- Shapes --------------------------------------------------------------------------------------------------------

  /** One move and four lines that end where they began: this is how rectangles are recognised later. */
  drawRect(x: number, y: number, width: number, height: number): void {
    this.__consumeSources();
    this.__moveTo(x, y);
    this.__lineTo(x + width, y);
    this.__lineTo(x + width, y + height);
    this.__lineTo(x, y + height);
    this.__lineTo(x, y);
    this.__modified(0);
  }

  drawCircle(x: number, y: number, radius: number): void {
    this.__drawEllipse(x, y, radius, radius);
  }

  /** The radii are whole numbers. */
  drawEllipse(x: number, y: number, width: number, height: number): void {
    const radiusX = width >> 1;
    const radiusY = height >> 1;
    this.__drawEllipse(x + radiusX, y + radiusY, radiusX, radiusY);
  }

  private __drawEllipse(x: number, y: number, radiusX: number, radiusY: number): void {
    this.__consumeSources();
    const { _commands } = this;
    _commands.push(command.MOVE_TO, x + radiusX, y);
    for (let i = 0; i < 4; i++) {
      const [fromX, fromY] = QUARTERS[i]!;
      const [toX, toY] = QUARTERS[i + 1]!;
      _commands.push(
        command.CUBIC_CURVE_TO,
        x + (fromX + ARC * toX) * radiusX,
        y + (fromY + ARC * toY) * radiusY,
        x + (toX + ARC * fromX) * radiusX,
        y + (toY + ARC * fromY) * radiusY,
        x + toX * radiusX,
        y + toY * radiusY,
      );
    }
    this._combinedBounds.outline(x - radiusX, y - radiusY, 2 * radiusX, 2 * radiusY, x + radiusX, y);
    this.__modified(0);
  }

  /** The radii of the corners are half of the ellipse's size, in whole numbers. */
  drawRoundRect(
    x: number,
    y: number,
    width: number,
    height: number,
    ellipseWidth: number,
    ellipseHeight: number = NaN,
  ): void {
    if (Number.isNaN(ellipseHeight)) ellipseHeight = ellipseWidth;
    if (!ellipseWidth || !ellipseHeight) return this.drawRect(x, y, width, height);
    const halfWidth = width >> 1;
    const halfHeight = height >> 1;
    const radiusX = Math.min(ellipseWidth >> 1, halfWidth);
    const radiusY = Math.min(ellipseHeight >> 1, halfHeight);
    if (radiusX === halfWidth && radiusY === halfHeight)
      return this.__drawEllipse(x + radiusX, y + radiusY, radiusX, radiusY);
    this.__drawRoundRect(x, y, width, height, radiusX, radiusX, radiusX, radiusX, radiusY);
  }

  drawRoundRectComplex(
    x: number,
    y: number,
    width: number,
    height: number,
    topLeftRadius: number,
    topRightRadius: number,
    bottomLeftRadius: number,
    bottomRightRadius: number,
  ): void {
    if (!(topLeftRadius | topRightRadius | bottomLeftRadius | bottomRightRadius))
      return this.drawRect(x, y, width, height);
    this.__drawRoundRect(
      x,
      y,
      width,
      height,
      topLeftRadius,
      topRightRadius,
      bottomLeftRadius,
      bottomRightRadius,
      undefined,
    );
  }

  /** A quadratic curve at each corner; `radiusY` is that of all of them when they are not parts of circles. */
  private __drawRoundRect(
    x: number,
    y: number,
    width: number,
    height: number,
    topLeft: number,
    topRight: number,
    bottomLeft: number,
    bottomRight: number,
    radiusY: number | undefined,
  ): void {
    this.__consumeSources();
    const right = x + width;
    const bottom = y + height;
    const end = bottom - (radiusY ?? bottomRight);
    const { MOVE_TO, LINE_TO, CURVE_TO } = command;
    this._commands.push(MOVE_TO, right, end);
    this._commands.push(CURVE_TO, right, bottom, right - bottomRight, bottom, LINE_TO, x + bottomLeft, bottom);
    this._commands.push(CURVE_TO, x, bottom, x, bottom - (radiusY ?? bottomLeft), LINE_TO, x, y + (radiusY ?? topLeft));
    this._commands.push(CURVE_TO, x, y, x + topLeft, y, LINE_TO, right - topRight, y);
    this._commands.push(CURVE_TO, right, y, right, y + (radiusY ?? topRight), LINE_TO, right, end);
    this._combinedBounds.outline(x, y, width, height, right, end);
    this.__modified(0);
  }

  /** `commands` are those of GraphicsPathCommand. Fills are always even-odd, whatever the winding. */
  drawPath(commands: Vector<int>, data: Vector<number>, winding: string = 'evenOdd'): void {
    this.__consumeSources();
    let at = 0;
    const next = (): number => data[at++] ?? 0;
    for (const code of commands)
      switch (code) {
        case GraphicsPathCommand.WIDE_MOVE_TO:
          at += 2;
        // fallthrough
        case GraphicsPathCommand.MOVE_TO:
          this.__moveTo(next(), next());
          break;
        case GraphicsPathCommand.WIDE_LINE_TO:
          at += 2;
        // fallthrough
        case GraphicsPathCommand.LINE_TO:
          this.__lineTo(next(), next());
          break;
        case GraphicsPathCommand.CURVE_TO:
          this.__curveTo(next(), next(), next(), next());
          break;
        case GraphicsPathCommand.CUBIC_CURVE_TO:
          this.__cubicCurveTo(next(), next(), next(), next(), next(), next());
          break;
      }
    this.__modified(0);
  }

  /** Draws outlines in the current styles; textures and culling have no effect. */
  drawTriangles(
    vertices: Vector<number>,
    indices: Vector<int> | null = null,
    uvtData: Vector<number> | null = null,
    culling: string = 'none',
  ): void {
    if (!vertices?.length) return;
    const count = indices ? indices.length : vertices.length >> 1;
    if (!indices && count % 3) throw new ArgumentError('Not enough vertices to close a triangle.');
    this.__consumeSources();
    for (let i = 0; i < count; i += 3)
      for (let side = 0; side < 4; side++) {
        const corner = i + (side % 3);
        const vertex = 2 * (indices ? (indices[corner] ?? 0) : corner);
        const x = vertices[vertex] ?? 0;
        const y = vertices[vertex + 1] ?? 0;
        if (side === 0) this.__moveTo(x, y);
        else this.__lineTo(x, y);
      }
    this.__modified(0);
  }

  // --- The whole drawing ---------------------------------------------------------------------------------------------

  drawGraphicsData(graphicsData: Vector<IGraphicsData>): void {
    this.__consumeSources();
    drawGraphicsData(this, graphicsData);
    this.__modified(0);
  }

  /** The drawing as data. Lists, matrices and bitmaps in it are those of the drawing. */
  readGraphicsData(recurse: boolean = true): Vector<IGraphicsData> {
    this.__consumePendingTag();
    return readGraphicsData((this._source ?? this)._commands);
  }

  clear(): void {
    this.__clear();
    this.__modified(0);
  }

  /** Makes this drawing a copy of the other; with null, empty. */
  copyFrom(sourceGraphics: Graphics): void {
    const given = strict(sourceGraphics, Graphics);
    const source = given?._source ?? given;
    if (source === this) return;
    this.__clear();
    if (source) this.__copy(source);
    this.__modified(0);
  }

  // --- Recorders -----------------------------------------------------------------------------------------------------

  /** @internal */
  __beginFill(color: uint, alpha: number): void {
    this._commands.push(command.BEGIN_FILL, color, alpha);
  }

  /** @internal The lists and the matrix become the drawing's own. */
  __beginGradientFill(...gradient: Gradient): void {
    this.__addGradient(command.BEGIN_GRADIENT_FILL, gradient);
  }

  /** @internal */
  __beginBitmapFill(bitmap: BitmapData, matrix: Matrix | null, repeat: boolean, smooth: boolean): void {
    this._commands.push(command.BEGIN_BITMAP_FILL, this.__addBitmap(bitmap), matrix, repeat, smooth);
  }

  /** @internal */
  __beginShaderFill(shader: object | null, matrix: Matrix | null): void {}

  /** @internal */
  __endFill(): void {
    this._commands.push(command.END_FILL);
  }

  /** @internal */
  __lineStyle(
    thickness: number,
    color: uint = 0,
    alpha: number = 1,
    hinting: boolean = false,
    scaleMode: string = 'normal',
    caps: string | null = null,
    joints: string | null = null,
    miterLimit: number = 3,
  ): void {
    this._commands.push(command.LINE_STYLE, thickness, color, alpha, hinting, scaleMode, caps, joints, miterLimit);
    // The thinnest line is drawn too, so that it needs some extent.
    this._combinedBounds.setReach(Number.isNaN(thickness) ? 0 : Math.max(thickness / 2, THINNEST));
  }

  /** @internal */
  __lineGradientStyle(...gradient: Gradient): void {
    this.__addGradient(command.LINE_GRADIENT_STYLE, gradient);
  }

  /** @internal */
  __lineBitmapStyle(bitmap: BitmapData, matrix: Matrix | null, repeat: boolean, smooth: boolean): void {
    this._commands.push(command.LINE_BITMAP_STYLE, this.__addBitmap(bitmap), matrix, repeat, smooth);
  }

  /** @internal */
  __lineShaderStyle(shader: object | null, matrix: Matrix | null): void {}

  /** @internal */
  __moveTo(x: number, y: number): void {
    this._commands.push(command.MOVE_TO, x, y);
    this._combinedBounds.moveTo(x, y);
  }

  /** @internal */
  __lineTo(x: number, y: number): void {
    this._commands.push(command.LINE_TO, x, y);
    this._combinedBounds.lineTo(x, y);
  }

  /** @internal */
  __curveTo(controlX: number, controlY: number, x: number, y: number): void {
    this._commands.push(command.CURVE_TO, controlX, controlY, x, y);
    this._combinedBounds.curveTo(controlX, controlY, x, y);
  }

  /** @internal */
  __cubicCurveTo(x1: number, y1: number, x2: number, y2: number, x: number, y: number): void {
    this._commands.push(command.CUBIC_CURVE_TO, x1, y1, x2, y2, x, y);
    this._combinedBounds.cubicCurveTo(x1, y1, x2, y2, x, y);
  }

  /** @internal */
  __clear(): void {
    this.__leaveSource();
    this._pendingTag = this._sourceTag = null;
    this._commands.length = this._bitmaps.length = 0;
    this._combinedBounds.clear();
  }

  /** @internal Whoever has recorded something calls this at the end. */
  __modified(flags: int): void {
    this._dirty = true;
    this._owner?.__wake();
    this.__disposeCache(0);
  }

  private __addGradient(code: int, gradient: Gradient): void {
    const [type, colors, alphas, ratios, matrix = null, spread = 'pad', interpolation = 'rgb', focalPoint = 0] =
      gradient;
    clampGradient(alphas, ratios);
    this._commands.push(code, type, colors, alphas, ratios, matrix, spread, interpolation, focalPoint);
  }

  private __addBitmap(bitmap: BitmapData): BitmapData {
    if (!this._bitmaps.includes(bitmap)) this._bitmaps.push(bitmap);
    return bitmap;
  }

  // --- Sources -------------------------------------------------------------------------------------------------------

  /** @internal The target shows the source until it is drawn into. The source is not drawn into, and outlives the target. */
  static __clone__lazy(source: Graphics, target: Graphics): void {
    target.__clear();
    target._source = source._source ?? source;
    target.__modified(0);
  }

  /** @internal The drawing is a movie's shape, read when it is first needed. */
  __fromTag(tag: ShapeSource, ratio: number): this {
    this._pendingTag = tag;
    this._pendingTagRatio = ratio;
    return this;
  }

  /** @internal Reads a shape that waits for it. */
  __consumePendingTag(): void {
    if (this._source) return this._source.__consumePendingTag();
    const { _pendingTag: tag, _pendingTagRatio: ratio } = this;
    if (!tag) return;
    this._pendingTag = null;
    const exporter = (Graphics.sShapeExporter ??= new AS3GraphicsDataShapeExporter());
    try {
      exporter.init(tag.root ?? null, this);
      tag.exportShape(exporter, ratio);
    } catch (error) {
      logError(stackTraceOf(error));
    }
    // The movie knows the box, and it was told before anything was drawn.
    this._combinedBounds.copyFromRect(tag.exportBounds(area, ratio));
    this._sourceTag = tag;
  }

  /** @internal Before a change: the content becomes this object's own, and is no longer just a shape of a movie. */
  __consumeSources(): void {
    const { _source } = this;
    if (_source) {
      this.__leaveSource();
      this.__copy(_source);
    } else this.__consumePendingTag();
    this._sourceTag = null;
  }

  private __leaveSource(): void {
    if (!this._source) return;
    // Its cache may be shared with others that read the source.
    this.__disposeCache(0);
    this._source = null;
  }

  private __copy(source: Graphics): void {
    source.__consumePendingTag();
    this._commands = source._commands.slice();
    this._bitmaps = source._bitmaps.slice();
    this._combinedBounds.copyPath(source._combinedBounds);
  }

  // --- For the display tree ------------------------------------------------------------------------------------------

  /** @internal Slots of the command list; 0: nothing to draw, hit or measure. A shape that was not read yet counts as one. */
  get _commandsLength(): int {
    const owner = this._source ?? this;
    return owner._pendingTag ? 1 : owner._commands.length;
  }

  /** @internal */
  get _bitmapsLength(): int {
    return (this._source ?? this)._bitmaps.length;
  }

  /** @internal Differs after every change of a bitmap. */
  __getBitmapsVersion(): int {
    let version = 0;
    for (const bitmap of (this._source ?? this)._bitmaps) version += bitmap._version;
    return version;
  }

  /** @internal True when the pixels of a bitmap changed; the drawing then counts as modified. */
  __validateBitmaps(): boolean {
    const version = this.__getBitmapsVersion();
    if (version === this._bitmapsVersion) return false;
    this._bitmapsVersion = version;
    this.__modified(0);
    return true;
  }

  /** @internal Grows the rectangle by the bounds of the drawing under the matrix. */
  __getBounds(rect: Rectangle, matrix: Matrix | null = null): Rectangle {
    const { _pendingTag, _pendingTagRatio, _combinedBounds: bounds } = this._source ?? this;
    if (_pendingTag) _pendingTag.exportBounds(area, _pendingTagRatio);
    else if (bounds.__isSentinels()) return rect;
    else area.__setTo(bounds.xMin, bounds.yMin, bounds.width, bounds.height);
    if (matrix) area.__transform(area, matrix);
    rect.__expand(area.x, area.y, area.width, area.height);
    return rect;
  }

  /** @internal (x, y) is on the canvas, `matrix` the object's render transform. */
  __hitTest(object: DisplayObject, x: number, y: number, shapeFlag: boolean, matrix: Matrix): boolean {
    return hitTest(this, object, x, y, shapeFlag, matrix);
  }

  /** @internal What draws the commands under this matrix; null when that would show nothing. */
  __getCache(
    owner: DisplayObjectInternal,
    worldMatrix: Matrix,
    maskMode: int = this._maskMode,
  ): CacheDisplayObject | null {
    return getCache(this, owner, worldMatrix, maskMode);
  }

  /** @internal With `collect`, bitmaps that can be used again come back. */
  __disposeCache(collect: int): BitmapData[] | null {
    return disposeCache(this, collect);
  }

  toString(): string {
    return '[object Graphics]';
  }
}

function requireBitmap(bitmap: BitmapData | null): BitmapData {
  return strict(bitmap, BitmapData) ?? Error.throwError(TypeError, 2007, 'bitmap');
}
