/** What classes of embedded files extend. */
import { as3 } from '../../kernel/class';
import { Bitmap } from './Bitmap';
import { ByteArray } from './ByteArray';
import { Font } from './Font';
import { Sprite } from './Sprite';

/**
 * Gives embedded bytes, fonts, bitmaps and sprites a base class each, registered under its
 * qualified name when the class is defined. The two display classes share a small protocol: a
 * natural size to read, a move and a resize. A bitmap takes its natural size from its data at each
 * reading, while a sprite measures itself once, at construction.
 */
export class ByteArrayAsset extends ByteArray {
  static {
    as3(this, 'flash.__native.format.swf.instance::ByteArrayAsset');
  }
}

export class FontAsset extends Font {
  static {
    as3(this, 'flash.__native.format.swf.instance::FontAsset');
  }

  toString(): string {
    return '[object FontAsset]';
  }
}

export class BitmapAsset extends Bitmap {
  static {
    as3(this, 'flash.__native.format.swf.instance::BitmapAsset');
  }

  /**
   * Comes from the bitmap data and not from the object's own width, so scaling doesn't change it.
   * Without data it is 0.
   */
  get measuredWidth(): number {
    return this.bitmapData?.width ?? 0;
  }

  get measuredHeight(): number {
    return this.bitmapData?.height ?? 0;
  }

  move(x: number, y: number): void {
    this.x = x;
    this.y = y;
  }

  setActualSize(width: number, height: number): void {
    this.width = width;
    this.height = height;
  }

  override toString(): string {
    return '[object BitmapAsset]';
  }
}

export class SpriteAsset extends Sprite {
  static {
    as3(this, 'flash.__native.format.swf.instance::SpriteAsset', {
      fields: { _measuredWidth: NaN, _measuredHeight: NaN },
    });
  }

  /** @internal */
  declare _measuredWidth: number;
  /** @internal */
  declare _measuredHeight: number;

  /**
   * Measuring has to follow super(), which builds the content; later resizing leaves these stored
   * numbers alone.
   */
  constructor() {
    super();
    this._measuredWidth = this.width;
    this._measuredHeight = this.height;
  }

  /** The size that the asset came with. */
  get measuredWidth(): number {
    return this._measuredWidth;
  }

  get measuredHeight(): number {
    return this._measuredHeight;
  }

  move(x: number, y: number): void {
    this.x = x;
    this.y = y;
  }

  setActualSize(width: number, height: number): void {
    this.width = width;
    this.height = height;
  }

  override toString(): string {
    return '[object SpriteAsset]';
  }
}
