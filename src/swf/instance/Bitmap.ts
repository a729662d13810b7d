/*
 * Shows a picture tag as a display object. Of the values it is constructed with, the first three
 * count if the first is a `BitmapData`, otherwise none do.
 */
import { Bitmap as PublicBitmap } from '../../display/Bitmap';
import { DIRTY_CONTENT } from '../../display/internal/bits';
import { as3 } from '../../kernel/class';
import { BitmapData } from '../../render2d/bitmap/BitmapData';
import type { TagDefineBits } from '../tags/TagDefineBits';
import { showsTag } from './showsTag';

/** A picture of a movie. */
export class Bitmap extends showsTag<TagDefineBits, typeof PublicBitmap>(PublicBitmap, 'Bitmap', values =>
  values[0] instanceof BitmapData ? values.slice(0, 3) : [],
) {
  static {
    as3(this, 'flash.__native.format.swf.instance::Bitmap');
  }

  /** The pixels are shared until somebody writes into them. */
  override __build(tag: TagDefineBits): void {
    // Each bitmap gets a clone, so writing into one leaves the tag's picture alone.
    this._bitmapData = tag.getInstance().clone();
    this.__setDirty(DIRTY_CONTENT);
  }
}
