/*
 * Holds the movie and the drawing for an exporter and gives it a full set of operations that do
 * nothing. The constructor fills the empty slots, `init` only binds, and `free` lets go of both
 * references and silences every slot. A subclass that wants to draw again after `free` must fill
 * its slots anew in `init`.
 */
import { as3 } from '../../kernel/class';
import type { Graphics } from '../../render2d/vector/Graphics';
import type { SWFTimelineContainer } from '../SWFTimelineContainer';
import { IShapeExporter } from './IShapeExporter';

/**
 * The constructor and `free` go through this list, so an operation missing here would stay
 * undefined and throw when called.
 */
const operations = [
  'beginShape',
  'endShape',
  'beginFills',
  'endFills',
  'beginLines',
  'endLines',
  'beginFill',
  'beginGradientFill',
  'beginBitmapFill',
  'endFill',
  'lineStyle',
  'lineGradientStyle',
  'moveTo',
  'lineTo',
  'curveTo',
] as const;

/** Its drawing operations are slots that hold a function each. They do nothing until something is put into them. */
export class DefaultShapeExporter implements IShapeExporter {
  static {
    as3(this, 'flash.__native.format.swf.exporters.core::DefaultShapeExporter', { implements: [IShapeExporter] });
  }

  static readonly sEmptyFunction = (): void => {};

  swf: SWFTimelineContainer | null = null;
  graphics: Graphics | null = null;
  beginShape!: IShapeExporter['beginShape'];
  endShape!: IShapeExporter['endShape'];
  beginFills!: IShapeExporter['beginFills'];
  endFills!: IShapeExporter['endFills'];
  beginLines!: IShapeExporter['beginLines'];
  endLines!: IShapeExporter['endLines'];
  beginFill!: IShapeExporter['beginFill'];
  beginGradientFill!: IShapeExporter['beginGradientFill'];
  beginBitmapFill!: IShapeExporter['beginBitmapFill'];
  endFill!: IShapeExporter['endFill'];
  lineStyle!: IShapeExporter['lineStyle'];
  lineGradientStyle!: IShapeExporter['lineGradientStyle'];
  moveTo!: IShapeExporter['moveTo'];
  lineTo!: IShapeExporter['lineTo'];
  curveTo!: IShapeExporter['curveTo'];

  constructor() {
    // Methods of subclasses stay.
    for (const name of operations) this[name] ??= DefaultShapeExporter.sEmptyFunction;
  }

  init(swf: SWFTimelineContainer | null, graphics: Graphics | null): void {
    this.swf = swf;
    this.graphics = graphics;
  }

  free(): void {
    this.swf = null;
    this.graphics = null;
    // Unlike the constructor, this replaces whatever is there. The empty function is set on the
    // instance itself and so hides a method of the same name in a subclass.
    for (const name of operations) this[name] = DefaultShapeExporter.sEmptyFunction;
  }
}
