/*
 * Describes both generations of line styles and how they are printed. One list of stroke parts
 * serves both: the first generation has them as members that are not stored, and the second reads
 * and writes them. Code that draws lines can therefore ask either kind for caps, joints and fill.
 */
import { as3 } from '../../kernel/class';
import { fixed8, of, rgba, rgbOrRgba, ui16, type Codec } from '../codecs';
import { record } from '../layout';
import { byte, level, notStored, when } from '../parts';
import { ColorUtils } from '../utils/ColorUtils';
import { LineCapsStyle, LineJointStyle } from './constants';
import { SWFFillStyle } from './SWFFillStyle';

export const hasFill = ({ hasFillFlag }: { hasFillFlag: boolean }): boolean => hasFillFlag;
/**
 * The exact opposite of `hasFill`, so a second-generation style stores either a fill or a colour,
 * never both.
 */
export const hasColor = (style: { hasFillFlag: boolean }): boolean => !hasFill(style);

/** What the second generation of line styles knows beyond width and colour. */
export const stroke = <T>(fillStyle: Codec<T>) =>
  [
    byte(
      { hasFillFlag: 0x08, noHScaleFlag: 0x04, noVScaleFlag: 0x02, pixelHintingFlag: 0x01 },
      { startCapsStyle: 0xc0, jointStyle: 0x30 },
    ),
    byte({ noClose: 0x04 }, { endCapsStyle: 0x03 }),
    when(({ jointStyle }) => jointStyle === LineJointStyle.MITER, fixed8('miterLimitFactor')),
    when(hasFill, fillStyle('fillType')),
  ] as const;
/**
 * `stroke` takes the fill codec as a parameter so that its parts can be combined with another kind
 * of fill.
 */
const strokeOfShape = stroke(of(SWFFillStyle));

/** A line of one colour with round ends; `width` is in twips. */
export class SWFLineStyle extends record([
  level('_level', 0),
  ui16('width'),
  rgbOrRgba('color'),
  notStored(...strokeOfShape),
]) {
  static {
    as3(this, 'flash.__native.format.swf.data::SWFLineStyle', { fields: { miterLimitFactor: 3 } });
  }

  toString(): string {
    const { width, color } = this;
    // Up to level 2 the colour has no alpha to print.
    const text = this._level! <= 2 ? ColorUtils.rgbToString(color) : ColorUtils.rgbaToString(color);
    return `[SWFLineStyle] Width: ${width} Color: ${text}`;
  }
}

/**
 * The order is width, two bytes of flags and styles, the miter limit, then fill or colour. A first
 * flag byte of 0x28 means joint 2 (miter) with a fill, so the limit and then the fill follow. With
 * 0x00 the colour comes right after the second byte.
 */
export class SWFLineStyle2 extends record(
  [ui16('width'), ...strokeOfShape, when(hasColor, rgba('color'))],
  SWFLineStyle,
) {
  static {
    as3(this, 'flash.__native.format.swf.data::SWFLineStyle2');
  }

  toString(): string {
    // Zero is a real code here: `toString(0)` gives "round", and only undefined gives the text of
    // the class.
    const { startCapsStyle, endCapsStyle, jointStyle } = this;
    return [
      `[SWFLineStyle2] Width: ${this.width}`,
      `StartCaps: ${LineCapsStyle.toString(startCapsStyle)}`,
      `EndCaps: ${LineCapsStyle.toString(endCapsStyle)}`,
      `Joint: ${LineJointStyle.toString(jointStyle)}`,
      ...(this.noClose ? ['NoClose'] : []),
      ...(this.noHScaleFlag ? ['NoHScale'] : []),
      ...(this.noVScaleFlag ? ['NoVScale'] : []),
      ...(this.pixelHintingFlag ? ['PixelHinting'] : []),
      hasFill(this) ? `Fill: ${this.fillType}` : `Color: ${ColorUtils.rgbaToString(this.color)}`,
    ].join(', ');
  }
}
