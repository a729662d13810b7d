import { Matrix } from '../../core/geom/Matrix';
import { WContext3D } from '../../gpu/WContext3D';
import { as3 } from '../../kernel/class';
import type { BitmapData } from '../../render2d/bitmap/BitmapData';
import type { WebGLContext2D } from '../../render2d/WebGLContext2D';
import type { DisplayObject } from '../DisplayObject';
import type { CacheDisplayObjectPart } from './CacheDisplayObjectPart';
import { CacheDisplayObjectPartFill } from './CacheDisplayObjectPartFill';
import { CacheDisplayObjectPartStroke } from './CacheDisplayObjectPartStroke';

/** How far the scale may leave that of a cache, either way. */
export const INTERMEDIATE_MATRIX_RATIO = 1.25;
/** How much a drawing may be enlarged for good. More would make it soft. */
const SHARP_RATIO = 1.02;
const NO_LIMIT = 0x7fffffff;

/** The number of the stage's present size. */
let stageSize: int = 0;

/** What the stage's quality setting makes of large drawings. */
const quality = { scale: 1, from: NO_LIMIT };
/** At this many times `quality.from` the full reduction is reached. */
const QUALITY_RANGE = 2;

const ratioOf = (a: number, b: number): number => (a > b ? a / b : b / a);

/**
 * Vector content as the renderer draws it: parts in order, most often one bitmap. It serves while the object moves, turns and
 * scales by up to a factor of 1.25 either way; then its producer makes a new one. It also does when the stage has grown since: what stretches
 * comes back, but a page keeps its size.
 */
export class CacheDisplayObject {
  static {
    as3(this, 'flash.__native.display::CacheDisplayObject');
  }

  /** 1 for one that is drawn in nine slices. */
  _type: int = 0;
  _size: int = 0;
  readonly _parts: CacheDisplayObjectPart[] = [];
  /** The world matrix that the cache was made under, without its translation. */
  readonly _cacheWorldTransform: Matrix = Matrix.__pool.get().__identity();
  _cacheWorldTransformScaleX: number;
  _cacheWorldTransformScaleY: number;
  /** That of its making. */
  private readonly stageSize = stageSize;
  /** 1 when it was made under no matrix: the parts are then in the object's own space. */
  _differsMode: int;
  /** Pixels of the cache for one of the canvas. */
  _qualityScale: number;
  /** What the cache shows: the frame, or the ratio of a morph shape. */
  _tagRatio: number = 0;
  /** 1 when the parts are quads and lines in place of one picture. */
  _simplified: int = 0;

  constructor(worldTransform: Matrix | null, qualityScale: number) {
    if (worldTransform) this._cacheWorldTransform.__copyFrom(worldTransform, 0);
    this._differsMode = worldTransform ? 0 : 1;
    this._qualityScale = qualityScale;
    this._cacheWorldTransformScaleX = this._cacheWorldTransform.__getAbsoluteScaleX() * qualityScale;
    this._cacheWorldTransformScaleY = this._cacheWorldTransform.__getAbsoluteScaleY() * qualityScale;
  }

  createFill(): CacheDisplayObjectPartFill {
    return this.__add(new CacheDisplayObjectPartFill(this));
  }

  createStroke(): CacheDisplayObjectPartStroke {
    return this.__add(new CacheDisplayObjectPartStroke(this));
  }

  protected __add<T extends CacheDisplayObjectPart>(part: T): T {
    this._parts[this._size++] = part;
    return part;
  }

  getType(): int {
    return this._type;
  }

  getSize(): int {
    return this._size;
  }

  getPartAt(index: int): CacheDisplayObjectPart | null {
    return index < this._size ? this._parts[index]! : null;
  }

  getCacheWorldTransform(): Matrix {
    return this._cacheWorldTransform;
  }

  getQualityScale(): number {
    return this._qualityScale;
  }

  getTagRatio(): number {
    return this._tagRatio;
  }

  setTagRatio(ratio: number): void {
    this._tagRatio = ratio;
  }

  setSimplified(value: int): void {
    this._simplified = value;
  }

  /** How far the scale is from the cache's own: 1 or more. */
  getCacheRatio(worldTransform: Matrix, qualityScale: number): number {
    return Math.max(
      ratioOf(worldTransform.__getAbsoluteScaleX() * qualityScale, this._cacheWorldTransformScaleX),
      ratioOf(worldTransform.__getAbsoluteScaleY() * qualityScale, this._cacheWorldTransformScaleY),
    );
  }

  isCacheValid(worldTransform: Matrix, qualityScale: number): int {
    if (this._differsMode) return 1;
    const isEnlarged = worldTransform.__getAbsoluteScaleX() * qualityScale > this._cacheWorldTransformScaleX;
    return this.__serves(this.getCacheRatio(worldTransform, qualityScale), isEnlarged);
  }

  protected __serves(ratio: number, isEnlarged: boolean): int {
    const most = isEnlarged && this.stageSize !== stageSize ? SHARP_RATIO : INTERMEDIATE_MATRIX_RATIO;
    return this._size > 0 && ratio <= most ? 1 : 0;
  }

  draw(object: DisplayObject, ctx: WebGLContext2D, worldTransform: Matrix, animated: boolean): void {
    const isChanged = !this._cacheWorldTransform.__equals(worldTransform, false);
    // At a lower quality the bitmap is smaller than what it shows, and its pixels would be seen.
    const isSmooth = animated || this._qualityScale < 1;
    for (let i = 0; i < this._size; i++) {
      const part = this._parts[i]!;
      if (!part.hasAlpha) continue;
      const { colorTransform } = part;
      if (colorTransform) ctx.save().colorTransform(colorTransform);
      else ctx.saveTransform();
      part.draw(object, ctx, worldTransform, isSmooth, isChanged);
      if (colorTransform) ctx.restore();
      else ctx.restoreTransform();
    }
  }

  /** The point is in the space that the matrix maps to. */
  hitTest(x: number, y: number, worldTransform: Matrix): boolean {
    const isChanged = !this._cacheWorldTransform.__equals(worldTransform, false);
    for (let i = 0; i < this._size; i++)
      if (this._parts[i]!.hitTest(x, y, worldTransform, isChanged, this._simplified !== 0)) return true;
    return false;
  }

  /** Keeps the cache's bitmaps alive for this frame. */
  __use(): this {
    for (let i = 0; i < this._size; i++) this._parts[i]!.__use();
    return this;
  }

  /** Ends the cache. With `collect` its own bitmaps come back for another use. */
  dispose(collect: int): BitmapData[] | null {
    const collected: BitmapData[] | null = collect ? [] : null;
    for (let i = 0; i < this._size; i++) this._parts[i]!.dispose(collected);
    this._size = this._parts.length = 0;
    Matrix.__pool.release(this._cacheWorldTransform);
    return collected;
  }

  /** Takes over the stage's quality setting and its size in pixels. */
  static setup(width: number, height: number, setting: string): void {
    stageSize++;
    const size = Math.max(width, height, 1);
    quality.scale = setting === 'low' ? 0.5 : setting === 'medium' ? 0.75 : 1;
    quality.from = setting === 'low' ? size / 16 : setting === 'medium' ? size / 8 : NO_LIMIT;
  }

  /** The resolution for a drawing that is so many pixels large: small ones stay sharp, and none outgrows a texture. */
  static calcQualityScale(width: number, height: number): number {
    const size = Math.max(width, height, 1);
    let scale = 1;
    if (quality.scale < 1 && size > quality.from) {
      const excess = (size - quality.from) / (quality.from * QUALITY_RANGE - quality.from);
      scale = quality.scale + (1 - quality.scale) * (1 - Math.min(excess, 1));
    }
    const limit = WContext3D.sMaxTextureWidth / 2;
    if (size > limit) scale *= limit / size;
    return Math.trunc(20 * scale) / 20;
  }
}
