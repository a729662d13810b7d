/*
 * Turns the calls of a shape into calls on a `Graphics`. The operations sit in a table that `init`
 * copies over the empty slots of the base class, and the inherited `free` empties those slots
 * again. Between the two, each operation reads `graphics` anew, so the same table works for one
 * drawing after another. Bitmaps are looked up in the movie by their id, and a plain fill takes
 * the place of those that can't be had.
 */
import type { Matrix } from '../../core/geom/Matrix';
import { as3 } from '../../kernel/class';
import { stackTraceOf } from '../../kernel/errors';
import { logError } from '../../kernel/log';
import { strict } from '../../kernel/types';
import { BitmapData } from '../../render2d/bitmap/BitmapData';
import type { Graphics } from '../../render2d/vector/Graphics';
import type { SWFTimelineContainer } from '../SWFTimelineContainer';
import { DefaultShapeExporter } from './DefaultShapeExporter';
import type { IShapeExporter } from './IShapeExporter';

/** What a fill shows whose bitmap is missing or damaged. */
const MISSING_BITMAP = 0x808080;

/** Draws shapes into a `Graphics`, through the recorders that neither copy nor announce anything. */
export class AS3GraphicsDataShapeExporter extends DefaultShapeExporter {
  static {
    as3(this, 'flash.__native.format.swf.exporters::AS3GraphicsDataShapeExporter');
  }

  /** The operations while there is a drawing. One exporter serves all, so they are made once. */
  private readonly __drawing: Partial<IShapeExporter> = {
    beginShape: () => this.graphics!.__clear(),
    endShape: () => this.__endShape(),
    endLines: () => this.__endLines(),
    beginFill: (color, alpha = 1) => this.graphics!.__beginFill(color, alpha),
    beginGradientFill: (...gradient) => this.graphics!.__beginGradientFill(...gradient),
    beginBitmapFill: (...fill) => this.__beginBitmapFill(...fill),
    endFill: () => this.graphics!.__endFill(),
    // A drawing knows one kind of caps for both ends.
    lineStyle: (thickness = NaN, color = 0, alpha = 1, hinting = false, scaleMode = 'normal', caps, _, joints, limit) =>
      this.graphics!.__lineStyle(thickness, color, alpha, hinting, scaleMode, caps, joints, limit),
    lineGradientStyle: (...gradient) => this.graphics!.__lineGradientStyle(...gradient),
    moveTo: (x, y) => this.graphics!.__moveTo(x, y),
    lineTo: (x, y) => this.graphics!.__lineTo(x, y),
    curveTo: (controlX, controlY, x, y) => this.graphics!.__curveTo(controlX, controlY, x, y),
  };

  /**
   * The base class has to store the drawing, since the operations reach it through
   * `this.graphics`. Without a drawing the slots stay as they are, which is empty on a new or
   * freed exporter. `beginFills`, `endFills` and `beginLines` aren't in the table and do nothing
   * either way.
   */
  init(swf: SWFTimelineContainer | null, graphics: Graphics | null): void {
    super.init(swf, graphics);
    if (graphics) Object.assign(this, this.__drawing);
  }

  /** @internal */
  __endShape(): void {
    // The recorders announce nothing, so the drawing hears of the change once, after the whole
    // shape.
    this.graphics!.__modified(0);
  }

  /** @internal */
  __endLines(): void {
    // A thickness of NaN means no line, so what is drawn next doesn't inherit this style.
    this.graphics!.__lineStyle(NaN);
  }

  /** @internal */
  __beginBitmapFill(
    bitmapId: uint,
    matrix: Matrix | null = null,
    repeat: boolean = true,
    smooth: boolean = false,
  ): void {
    // Stays null when the lookup throws. The error is logged and goes no further, so one damaged
    // picture doesn't stop the rest of the shape.
    let bitmap: BitmapData | null = null;
    try {
      const tag = this.swf!.getDefinitionTag(bitmapId) as { getInstance?(): unknown } | null;
      bitmap = strict(tag?.getInstance?.(), BitmapData);
    } catch (error) {
      logError(stackTraceOf(error));
    }
    if (bitmap) this.graphics!.__beginBitmapFill(bitmap, matrix, repeat, smooth);
    else this.graphics!.__beginFill(MISSING_BITMAP, 1);
  }
}
