import type { Matrix } from '../../core/geom/Matrix';
import { as3interface } from '../../kernel/class';
import type { Graphics } from '../../render2d/vector/Graphics';
import type { SWFTimelineContainer } from '../SWFTimelineContainer';
import type { IDefinitionTag } from '../tags/ITag';

/** What draws a shape. Lengths are in pixels; gradient colours carry their alpha, the others don't. */
export interface IShapeExporter {
  /** Binds the exporter to a drawing. Characters that fills refer to are looked up in the movie. */
  init(swf: SWFTimelineContainer | null, graphics: Graphics | null): void;
  free(): void;
  beginShape(): void;
  endShape(tag?: IDefinitionTag | null): void;
  beginFills(): void;
  endFills(): void;
  beginLines(): void;
  /** `close`: the lines end where they began, and may be joined there. */
  endLines(close: boolean): void;
  beginFill(color: uint, alpha?: number): void;
  beginGradientFill(
    type: string,
    colors: any[],
    alphas: any[],
    ratios: any[],
    matrix?: Matrix | null,
    spreadMethod?: string,
    interpolationMethod?: string,
    focalPointRatio?: number,
  ): void;
  beginBitmapFill(bitmapId: uint, matrix?: Matrix | null, repeat?: boolean, smooth?: boolean): void;
  endFill(): void;
  lineStyle(
    thickness?: number,
    color?: uint,
    alpha?: number,
    pixelHinting?: boolean,
    scaleMode?: string,
    startCaps?: string | null,
    endCaps?: string | null,
    joints?: string | null,
    miterLimit?: number,
  ): void;
  lineGradientStyle(
    type: string,
    colors: any[],
    alphas: any[],
    ratios: any[],
    matrix?: Matrix | null,
    spreadMethod?: string,
    interpolationMethod?: string,
    focalPointRatio?: number,
  ): void;
  moveTo(x: number, y: number): void;
  lineTo(x: number, y: number): void;
  curveTo(controlX: number, controlY: number, anchorX: number, anchorY: number): void;
}
export const IShapeExporter = as3interface<IShapeExporter>('flash.__native.format.swf.exporters.core::IShapeExporter');
