import { Rectangle } from '../core/geom/Rectangle';
import { as3 } from '../kernel/class';
import { as, strict } from '../kernel/types';
import { BitmapData } from '../render2d/bitmap/BitmapData';
import { DisplayObject } from './DisplayObject';
import { BitmapInternal } from './internal/BitmapInternal';
import { DIRTY_CONTENT, DIRTY_REDRAW } from './internal/bits';
import { PixelSnapping } from './PixelSnapping';

/** Shows a bitmap, or a region of it. */
export class Bitmap extends DisplayObject {
  static {
    as3(this, 'flash.display::Bitmap', {
      fields: { _bitmapData: null, _pixelSnapping: PixelSnapping.AUTO, _smoothing: false, _region: null },
    });
  }

  declare readonly __internal: BitmapInternal;
  /** @internal */
  declare _bitmapData: BitmapData | null;
  /** @internal */
  declare _pixelSnapping: string;
  /** @internal */
  declare _smoothing: boolean;
  /** @internal In pixels of the bitmap. Its corner is shown at the object's origin. */
  declare _region: Rectangle | null;

  constructor(
    bitmapData: BitmapData | null = null,
    pixelSnapping: string = PixelSnapping.AUTO,
    smoothing: boolean = false,
  ) {
    super();
    // One that comes back to the timeline is constructed again, and has its picture.
    if (bitmapData) this._bitmapData = strict(bitmapData, BitmapData);
    this.pixelSnapping = pixelSnapping;
    this._smoothing = !!smoothing;
    this.__setDirty(DIRTY_CONTENT);
  }

  override __createInternal(): BitmapInternal {
    return new BitmapInternal(this);
  }

  static override __internalKeys(names: string[]): string[] {
    super.__internalKeys(names).push('_bitmapData', '_pixelSnapping', '_smoothing', '_region');
    return names;
  }

  /** Another bitmap ends the region. */
  get bitmapData(): BitmapData | null {
    // Code may change the pixels, and then neither this nor what holds it is what the movie says.
    if (this.__internal.__static) this.__setDirty(DIRTY_CONTENT);
    return this._bitmapData;
  }
  set bitmapData(value: BitmapData | null) {
    const bitmap = strict(value, BitmapData);
    if (bitmap === this._bitmapData) return;
    this._bitmapData = bitmap;
    this._region = null;
    this.__resized();
  }

  /** The part of the bitmap that is drawn, measured and hit in place of the whole. */
  get region(): Rectangle | null {
    return this._region;
  }
  set region(value: Rectangle | null) {
    const region = strict(value, Rectangle);
    if (region ? this._region?.__equals(region) : !this._region) return;
    this._region = region && (this._region ?? new Rectangle()).__copyFrom(region);
    this.__resized();
  }

  private __resized(): void {
    this.__setDirty(DIRTY_CONTENT);
    this.__internal.__drawable = 0;
  }

  get smoothing(): boolean {
    return this._smoothing;
  }
  set smoothing(value: boolean) {
    // The object's own cache holds the picture as it was.
    this.__setDirty(!!value === this._smoothing ? DIRTY_REDRAW : DIRTY_CONTENT);
    this._smoothing = !!value;
  }

  get pixelSnapping(): string {
    return this._pixelSnapping;
  }
  set pixelSnapping(value: string) {
    this._pixelSnapping = as(value, String) ?? PixelSnapping.AUTO;
  }

  /** A bitmap that came with a movie goes with it. */
  override __stopAllMovieClips(forUnload: boolean, swfUID: int): void {
    if (swfUID > -1 && this.__internal.__swfUID === swfUID) {
      this._bitmapData?.dispose();
      this._bitmapData = null;
    }
    super.__stopAllMovieClips(forUnload, swfUID);
  }

  override toString(): string {
    return '[object Bitmap]';
  }
}
