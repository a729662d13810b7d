import type { Point } from '../../core/geom/Point';
import { VectorBitmapData } from '../../core/vector/vectors';
import { as3 } from '../../kernel/class';
import { api, native } from '../../kernel/metaTags';

/** A cursor made of bitmaps, of which the first is shown. */
export class MouseCursorData {
  static {
    as3(this, 'flash.ui::MouseCursorData', {
      meta: [native('MouseCursorDataObject', 'MouseCursorDataClass'), api('670')],
    });
  }

  data = new VectorBitmapData();
  frameRate: int = 0;
  hotSpot: Point | null = null;
  /** The first bitmap as a PNG, since the cursor was registered. */
  base64: string | null = null;
}
