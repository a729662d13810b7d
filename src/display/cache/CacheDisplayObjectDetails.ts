import { Matrix } from '../../core/geom/Matrix';
import { Rectangle } from '../../core/geom/Rectangle';
import { ObjectPool } from '../../core/utils/pools/ObjectPool';
import { as3 } from '../../kernel/class';

/** The margin around the visible area that a cropped cache keeps, and the size below which nothing is cropped. */
const SAFE_AREA = 0.5;
/** What cropping must save. All are parts of the visible area's width or height. */
const WORTHWHILE = 0.75;
const TOO_BIG = 2;
/** A cache that is too big is given up at the third comparison in a row that finds it so. */
const TOO_BIG_COUNT = 3;

const bounds = new Rectangle();
const cut = new Rectangle();

/**
 * The geometry with which a bitmap cache was built, and the conditions under which it was last found good. Objects far larger
 * than the screen are cached only around its visible area, and their caches serve on while the object moves as long as they
 * hold what is to be seen.
 */
export class CacheDisplayObjectDetails {
  static {
    as3(this, 'flash.__native.display::CacheDisplayObjectDetails');
  }
  static readonly __pool = new ObjectPool<CacheDisplayObjectDetails>(() => new CacheDisplayObjectDetails());

  /** The size of the bitmap. */
  w: uint = 0;
  h: uint = 0;
  /** How far scroll rectangles above the object have moved it. */
  px: number = 0;
  py: number = 0;
  /** Where the bitmap lies, but for the fraction of a pixel that brings it onto whole pixels of the stage. */
  tx: number = 0;
  ty: number = 0;
  fractionDX: number = 0;
  fractionDY: number = 0;
  /** The number of filters. */
  flen: uint = 0;
  /** From the object's space to pixels of the bitmap. */
  readonly drawMatrix = new Matrix();
  /** Moves the bitmap from the object's origin to its place. */
  readonly cacheTransform = new Matrix();
  readonly cacheWorldTransform = new Matrix();
  /** The content's bounds, within the scroll rectangle. */
  readonly localRect = new Rectangle();
  /** The same on the canvas, from the object's origin, with room for the filters. */
  readonly globalRect = new Rectangle();
  /** What the bitmap holds, from the corner of `globalRect`, and which part of that must be there now. */
  readonly visibleRect = new Rectangle();
  readonly necessaryRect = new Rectangle();
  /** How the filters have grown `globalRect`, as margins. */
  readonly diffRect = new Rectangle();
  /** The area of the bitmap that is drawn into. */
  readonly clipRect = new Rectangle();
  readonly contextScope = new Rectangle();
  withDraw: boolean = false;
  withMask: boolean = false;
  withCrop: boolean = false;
  withFilters: boolean = false;
  withScopeCrop: boolean = false;
  /** Something below was being animated. */
  withAnim: boolean = false;
  /** The nine-slice grid by which the object's own drawing was cut. */
  grid: Rectangle | null = null;
  equals__bigTextureEntries: int = 0;
  readonly condition__contextScope = new Rectangle();
  readonly condition__worldTransform = new Matrix();

  __copyFrom(other: CacheDisplayObjectDetails | null): this {
    if (!other) return this;
    this.w = other.w;
    this.h = other.h;
    this.px = other.px;
    this.py = other.py;
    this.tx = other.tx;
    this.ty = other.ty;
    this.fractionDX = other.fractionDX;
    this.fractionDY = other.fractionDY;
    this.flen = other.flen;
    this.drawMatrix.__copyFrom(other.drawMatrix);
    this.cacheTransform.__copyFrom(other.cacheTransform);
    this.cacheWorldTransform.__copyFrom(other.cacheWorldTransform);
    this.localRect.__copyFrom(other.localRect);
    this.globalRect.__copyFrom(other.globalRect);
    this.visibleRect.__copyFrom(other.visibleRect);
    this.necessaryRect.__copyFrom(other.necessaryRect);
    this.diffRect.__copyFrom(other.diffRect);
    this.clipRect.__copyFrom(other.clipRect);
    this.contextScope.__copyFrom(other.contextScope);
    this.withDraw = other.withDraw;
    this.withMask = other.withMask;
    this.withCrop = other.withCrop;
    this.withFilters = other.withFilters;
    this.withScopeCrop = other.withScopeCrop;
    this.withAnim = other.withAnim;
    this.grid = other.grid;
    this.equals__bigTextureEntries = other.equals__bigTextureEntries;
    this.condition__contextScope.__copyFrom(other.condition__contextScope);
    this.condition__worldTransform.__copyFrom(other.condition__worldTransform);
    return this;
  }

  __isConditionsChanged(contextScope: Rectangle, worldTransform: Matrix): boolean {
    return (
      !this.condition__contextScope.__equals(contextScope) || !this.condition__worldTransform.__equals(worldTransform)
    );
  }

  /** Whether the cache built with this geometry still serves where `fresh` would be right. */
  __equals(fresh: CacheDisplayObjectDetails): boolean {
    const isTooBig = this.__isTooBigFor(fresh.contextScope);
    if (!isTooBig && this.equals__bigTextureEntries > 0) this.equals__bigTextureEntries--;
    const isCropped = this.withScopeCrop || fresh.withScopeCrop;
    if (isCropped && isTooBig && ++this.equals__bigTextureEntries >= TOO_BIG_COUNT) {
      this.__confirm(fresh);
      return false;
    }
    // While a cache is too big its old conditions stay, so that the next frame compares again.
    if (!isCropped || !isTooBig) this.__confirm(fresh);
    if (!this.withScopeCrop) return true;
    if (!fresh.withScopeCrop) return false;
    return fresh.necessaryRect.isEmpty() || this.visibleRect.__containsRect(fresh.necessaryRect);
  }

  private __isTooBigFor({ width, height }: Rectangle): boolean {
    return this.w - this.diffRect.width - 1 > width * TOO_BIG || this.h - this.diffRect.height - 1 > height * TOO_BIG;
  }

  private __confirm(fresh: CacheDisplayObjectDetails): void {
    this.condition__contextScope.__copyFrom(fresh.condition__contextScope);
    this.condition__worldTransform.__copyFrom(fresh.condition__worldTransform);
  }

  /** The visible area with its safe margin. */
  __getScopeRect(out: Rectangle): Rectangle {
    const { width, height } = this.contextScope;
    return out.__copyFrom(this.contextScope).__inflate(width * SAFE_AREA, height * SAFE_AREA);
  }

  /** Whether it pays to cut the area, in pixels of the canvas, down to the scope. */
  __isNeedScopeCrop(scope: Rectangle, area: Rectangle): boolean {
    const { width, height } = this.contextScope;
    bounds.__copyFrom(area).__appendRect(this.diffRect);
    if (bounds.width < width * SAFE_AREA && bounds.height < height * SAFE_AREA) return false;
    cut.__copyFrom(scope).__intersectInPlace(area).__appendRect(this.diffRect);
    return (
      Math.abs(cut.width - bounds.width) >= width * WORTHWHILE ||
      Math.abs(cut.height - bounds.height) >= height * WORTHWHILE
    );
  }
}
