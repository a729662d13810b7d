/*
 * Holds the start and end outlines of a morph and draws any stage between them. The bounds are
 * read with the tag, while styles and edges are filled by __readOutlines and must be loaded before
 * use. exportShape mixes styles and records by the ratio into one reused shape and sends that to
 * the exporter. The second class adds bounds and flags and swaps the line style format through
 * small overridden methods.
 */
import type { Rectangle } from '../../core/geom/Rectangle';
import { strict } from '../../kernel/types';
import { of, ui16, ui8 } from '../codecs';
import { SWFMorphFillStyle, SWFMorphLineStyle, SWFMorphLineStyle2 } from '../data/morphStyles';
import type { SWFShapeRecordCurvedEdge, SWFShapeRecordStraightEdge } from '../data/shapeRecords';
import { styleCount } from '../data/shapeRecords';
import { SWFRectangle } from '../data/SWFRectangle';
import { SWFShape } from '../data/SWFShape';
import type { IShapeExporter } from '../exporters/IShapeExporter';
import { SWFData } from '../SWFData';
import { IDefinitionTag } from './ITag';
import { morphRecords, straightToCurve } from './morphRecords';
import { outlines, ShapeTag } from './ShapeTag';
import { tag, tagClass } from './Tag';

/** Style counts of morphs have the long form at every level. */
const COUNT_LEVEL = 2;

/** A shape that turns into another: at ratio 0 it shows the start, at 1 the end. */
export class TagDefineMorphShape extends tag(
  [ui16('characterId'), of(SWFRectangle)('startBounds', 'endBounds'), outlines],
  ShapeTag,
) {
  static {
    tagClass(this, 'DefineMorphShape', {
      code: 46,
      version: 3,
      is: IDefinitionTag,
      shownAs: 'MorphShape',
      initial: { graphics: null, startEdges: null, endEdges: null },
    });
  }

  /** The drawings by ratio; the instances' to fill. */
  declare graphics: object | null;
  /** Null until somebody needs them. */
  declare startEdges: SWFShape | null;
  declare endEdges: SWFShape | null;
  /**
   * Each entry holds both the start and the end of a style, so one list serves both sets of edges.
   */
  _morphFillStyles: SWFMorphFillStyle[] = [];
  _morphLineStyles: SWFMorphLineStyle[] = [];
  /** What the last export showed. */
  private readonly _shape = new SWFShape();

  exportShape(exporter: IShapeExporter, ratio: number): void {
    const shape = this._shape;
    try {
      // Has to come first: the edges may still be null, and the styles empty, until the outlines
      // are loaded.
      this.__load();
      // The order of the styles is kept, because the records refer to them by position.
      shape.fillStyles = this._morphFillStyles.map(style => style.getMorphedFillStyle(ratio));
      shape.lineStyles = this._morphLineStyles.map(style => style.getMorphedLineStyle(ratio));
      shape.records = morphRecords(this.startEdges!.records, this.endEdges!.records, ratio);
      shape.exportShape(exporter);
    } finally {
      // Runs after a failure too, so the reused shape keeps no paths for the next export and the
      // exporter is released.
      shape.clearPaths();
      exporter.free();
    }
  }

  exportBounds(rectangle: Rectangle, ratio: number): Rectangle {
    const { startBounds: start, endBounds: end } = this;
    // Linear: from 10 to 30 at ratio 0.25 gives 15. The ratio is not clamped, so values outside 0
    // to 1 go beyond the two bounds.
    const at = (from: number, to: number): number => from + (to - from) * ratio;
    return rectangle.__setTo(
      at(start.x, end.x),
      at(start.y, end.y),
      at(start.width, end.width),
      at(start.height, end.height),
    );
  }

  straightToCurve(edge: SWFShapeRecordStraightEdge): SWFShapeRecordCurvedEdge {
    // Calls the imported function, not this method.
    return straightToCurve(edge);
  }

  __isLoaded(): boolean {
    return this.startEdges !== null && this.endEdges !== null;
  }

  __readOutlines(data: SWFData): void {
    // The distance to the end's edges, which follow those of the start anyway.
    data.readUI32();
    // Collected in locals and stored only after the last read, so an error midway leaves the tag
    // as it was and not half loaded.
    const fillStyles: SWFMorphFillStyle[] = [];
    const lineStyles: SWFMorphLineStyle[] = [];
    // Stops at the end of the tag even when the count promises more styles.
    for (let left = styleCount.read(data, COUNT_LEVEL); left > 0 && data.position < data.tagEnd; left--)
      fillStyles.push(data.readMORPHFILLSTYLE());
    for (let left = styleCount.read(data, COUNT_LEVEL); left > 0 && data.position < data.tagEnd; left--)
      lineStyles.push(this.__readMorphLineStyle(data));
    const startEdges = data.readSHAPE();
    // The start edges were read first because they come first in the data; both shapes must be
    // read in this order.
    this.endEdges = data.readSHAPE();
    this.startEdges = startEdges;
    this._morphFillStyles = fillStyles;
    this._morphLineStyles = lineStyles;
  }

  __writeOutlines(data: SWFData): void {
    // Built apart because its length has to be written ahead of it. If styles and start edges take
    // 120 bytes, 120 is written, and the end edges follow that many bytes behind the number. Both
    // sets of edges must be present.
    const start = new SWFData();
    styleCount.write(start, this._morphFillStyles.length, COUNT_LEVEL);
    for (const style of this._morphFillStyles) start.writeMORPHFILLSTYLE(style);
    styleCount.write(start, this._morphLineStyles.length, COUNT_LEVEL);
    for (const style of this._morphLineStyles) this.__writeMorphLineStyle(start, style);
    start.writeSHAPE(this.startEdges!);
    data.writeUI32(start.length);
    data.writeBytes(start);
    data.writeSHAPE(this.endEdges!);
  }

  /** @internal */
  __readMorphLineStyle(data: SWFData): SWFMorphLineStyle {
    // This and its writing counterpart are all that a later generation overrides to store line
    // styles differently.
    return data.readMORPHLINESTYLE();
  }

  /** @internal */
  __writeMorphLineStyle(data: SWFData, style: SWFMorphLineStyle): void {
    data.writeMORPHLINESTYLE(style);
  }

  __text(indent: uint, flags: uint): string {
    // Printing needs the styles and edges, so it loads them too.
    this.__load();
    const line = (blanks: uint, text: string): string => `\n${' '.repeat(indent + blanks)}${text}`;
    // Numbers begin at 1, as in shape records, where 0 means no style.
    const numbered = (title: string, styles: readonly object[]): string =>
      styles.length ? line(2, title) + styles.map((style, i) => line(4, `[${i + 1}] ${style}`)).join('') : '';
    return (
      `ID: ${this.characterId}${line(2, 'Bounds:')}` +
      Object.entries(this.__bounds())
        .map(([name, bounds]) => line(4, `${name}: ${bounds}`))
        .join('') +
      numbered('FillStyles:', this._morphFillStyles) +
      numbered('LineStyles:', this._morphLineStyles) +
      (this.startEdges?.toString(indent + 2) ?? '') +
      (this.endEdges?.toString(indent + 2) ?? '')
    );
  }

  /** @internal */
  __bounds(): Record<string, SWFRectangle> {
    return { StartBounds: this.startBounds, EndBounds: this.endBounds };
  }
}

/**
 * `outlines` stays last, behind the added bounds and flags; the order of its contents is
 * inherited.
 */
export class TagDefineMorphShape2 extends tag(
  [
    ui16('characterId'),
    of(SWFRectangle)('startBounds', 'endBounds', 'startEdgeBounds', 'endEdgeBounds'),
    ui8('flags'),
    outlines,
  ],
  TagDefineMorphShape,
) {
  static {
    tagClass(this, 'DefineMorphShape2', { code: 84, version: 8, level: 2 });
  }

  __readMorphLineStyle(data: SWFData): SWFMorphLineStyle {
    return data.readMORPHLINESTYLE2();
  }

  __writeMorphLineStyle(data: SWFData, style: SWFMorphLineStyle): void {
    // Styles put into this tag by hand must be of the second kind, although the inherited
    // signature accepts the first.
    data.writeMORPHLINESTYLE2(strict(style, SWFMorphLineStyle2)!);
  }

  __bounds(): Record<string, SWFRectangle> {
    // The inherited pair is spread first, so it is also printed first.
    return { ...super.__bounds(), StartEdgeBounds: this.startEdgeBounds, EndEdgeBounds: this.endEdgeBounds };
  }
}
