import { Rectangle } from '../../core/geom/Rectangle';
import { as3 } from '../../kernel/class';
import { version } from '../../kernel/metaTags';
import { strict } from '../../kernel/types';

/** The measures of a font at one size. Offsets count from the baseline, downwards. */
export class FontMetrics {
  static {
    as3(this, 'flash.text.engine::FontMetrics', { final: true, meta: [version('10')] });
  }

  emBox: Rectangle | null;
  strikethroughOffset: number;
  strikethroughThickness: number;
  underlineOffset: number;
  underlineThickness: number;
  /** This and the next three are parts of the font size. */
  subscriptOffset: number;
  subscriptScale: number;
  superscriptOffset: number;
  superscriptScale: number;
  lineGap: number;

  constructor(
    emBox: Rectangle | null,
    strikethroughOffset: number,
    strikethroughThickness: number,
    underlineOffset: number,
    underlineThickness: number,
    subscriptOffset: number,
    subscriptScale: number,
    superscriptOffset: number,
    superscriptScale: number,
    lineGap: number = 0,
  ) {
    this.emBox = strict(emBox, Rectangle);
    this.strikethroughOffset = +strikethroughOffset;
    this.strikethroughThickness = +strikethroughThickness;
    this.underlineOffset = +underlineOffset;
    this.underlineThickness = +underlineThickness;
    this.subscriptOffset = +subscriptOffset;
    this.subscriptScale = +subscriptScale;
    this.superscriptOffset = +superscriptOffset;
    this.superscriptScale = +superscriptScale;
    this.lineGap = +lineGap;
  }

  /** @internal */
  __clone(): FontMetrics {
    return new FontMetrics(
      this.emBox && this.emBox.clone(),
      this.strikethroughOffset,
      this.strikethroughThickness,
      this.underlineOffset,
      this.underlineThickness,
      this.subscriptOffset,
      this.subscriptScale,
      this.superscriptOffset,
      this.superscriptScale,
      this.lineGap,
    );
  }
}
