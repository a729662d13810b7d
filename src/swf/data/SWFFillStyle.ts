/*
 * Describes one fill of a shape, where the type byte decides whether a colour, a gradient or a
 * bitmap follows. The shape's generation, kept as `_level`, settles whether the colour has alpha.
 * `toString` asks the same questions of the type as the layout does, so it prints only members
 * that belong to the fill.
 */
import { as3 } from '../../kernel/class';
import { codec, of, rgbOrRgba, ui16, ui8 } from '../codecs';
import { record } from '../layout';
import { level, when } from '../parts';
import { ColorUtils } from '../utils/ColorUtils';
import { fillName, isBitmap, isFocal, isGradient, isPlainGradient, isSolid, knownType } from './fillTypes';
import { SWFFocalGradient, SWFGradient } from './gradients';
import { SWFMatrix } from './SWFMatrix';

const UNITS = 20;

/** Bitmaps are laid out in twips; in memory their matrix maps pixels. */
const bitmapMatrix = codec<SWFMatrix>('flash.__native.format.swf.data::SWFMatrix', null, {
  // A stored scale of 20 becomes 1 in memory.
  read: data => data.readMATRIX().divideByUnits(UNITS),
  // Dividing by 1/20 multiplies by 20 again. `divideByUnits` changes its matrix in place, so a
  // clone is written and the fill keeps its own.
  write: (data, matrix) => data.writeMATRIX(matrix.clone().divideByUnits(1 / UNITS)),
  copy: matrix => matrix.clone(),
});

/**
 * The order matters: the conditions look at `type`, which must have been read before them.
 */
export class SWFFillStyle extends record([
  level('_level'),
  ui8('type'),
  knownType,
  when(isSolid, rgbOrRgba('rgb')),
  when(isGradient, of(SWFMatrix)('gradientMatrix')),
  when(isPlainGradient, of(SWFGradient)('gradient')),
  when(isFocal, of(SWFFocalGradient)('gradient')),
  when(isBitmap, ui16('bitmapId'), bitmapMatrix('bitmapMatrix')),
]) {
  static {
    as3(this, 'flash.__native.format.swf.data::SWFFillStyle');
  }

  toString(): string {
    const { type, rgb } = this;
    const head = `[SWFFillStyle] Type: ${type.toString(16).padStart(2, '0')}${fillName(type)}`;
    if (isSolid(this))
      return `${head}, Color: ${this._level! <= 2 ? ColorUtils.rgbToString(rgb) : ColorUtils.rgbaToString(rgb)}`;
    if (isBitmap(this)) return `${head}, BitmapID: ${this.bitmapId}`;
    if (!isGradient(this)) return head;
    const gradient = `${head}, Gradient: ${this.gradient}, Matrix: ${this.gradientMatrix}`;
    // The gradient of a new record is still null, hence the optional access.
    return isFocal(this) ? `${gradient}, FocalPoint: ${this.gradient?.focalPoint}` : gradient;
  }
}
