/** Styles of shapes that turn into others. Each gives the plain style for a ratio from 0, the start, to 1, the end. */
import { as3 } from '../../kernel/class';
import { fixed8, of, rgba, ui16, ui8 } from '../codecs';
import { record } from '../layout';
import { notStored, when } from '../parts';
import { ColorUtils } from '../utils/ColorUtils';
import { MatrixUtils } from '../utils/MatrixUtils';
import { LineCapsStyle, LineJointStyle } from './constants';
import { knownType, fillName, isBitmap, isFocal, isGradient, isPlainGradient, isSolid } from './fillTypes';
import { stops, SWFGradient, SWFGradientRecord } from './gradients';
import { hasColor, hasFill, stroke, SWFLineStyle } from './lineStyles';
import { SWFFillStyle } from './SWFFillStyle';
import { SWFMatrix } from './SWFMatrix';

const { interpolate, rgbaToString } = ColorUtils;
/** Both ends are whole and positive, and so is what lies between. */
const between = (start: uint, end: uint, ratio: number): uint => (start + (end - start) * ratio) >>> 0;

export class SWFMorphGradientRecord extends record([
  ui8('startRatio'),
  rgba('startColor'),
  ui8('endRatio'),
  rgba('endColor'),
]) {
  static {
    as3(this, 'flash.__native.format.swf.data::SWFMorphGradientRecord');
  }

  getMorphedGradientRecord(ratio: number = 0): SWFGradientRecord {
    const stop = new SWFGradientRecord();
    stop.color = interpolate(this.startColor, this.endColor, ratio);
    stop.ratio = between(this.startRatio, this.endRatio, ratio);
    return stop;
  }

  toString(): string {
    return `[${this.startRatio},${rgbaToString(this.startColor)},${this.endRatio},${rgbaToString(this.endColor)}]`;
  }
}

export class SWFMorphGradient extends record([
  stops(of(SWFMorphGradientRecord)),
  notStored(fixed8('startFocalPoint', 'endFocalPoint')),
]) {
  static {
    as3(this, 'flash.__native.format.swf.data::SWFMorphGradient', {
      fields: { startFocalPoint: 0, endFocalPoint: 0 },
    });
  }

  /** The colours alone: modes and focal points stay behind. */
  getMorphedGradient(ratio: number = 0): SWFGradient {
    const gradient = new SWFGradient();
    gradient.records = this.records.map(stop => stop.getMorphedGradientRecord(ratio));
    return gradient;
  }

  toString(): string {
    return `(${this.records.join()}), spread:${this.spreadMode}, interpolation:${this.interpolationMode}`;
  }
}

export class SWFMorphFocalGradient extends record(
  [stops(of(SWFMorphGradientRecord)), fixed8('startFocalPoint', 'endFocalPoint')],
  SWFMorphGradient,
) {
  static {
    as3(this, 'flash.__native.format.swf.data::SWFMorphFocalGradient');
  }

  toString(): string {
    return `FocalPoint: ${this.startFocalPoint},${this.endFocalPoint} (${this.records.join()})`;
  }
}

export class SWFMorphFillStyle extends record([
  ui8('type'),
  knownType,
  when(isSolid, rgba('startColor', 'endColor')),
  when(isGradient, of(SWFMatrix)('startGradientMatrix', 'endGradientMatrix')),
  when(isPlainGradient, of(SWFMorphGradient)('gradient')),
  when(isFocal, of(SWFMorphFocalGradient)('gradient')),
  when(isBitmap, ui16('bitmapId'), of(SWFMatrix)('startBitmapMatrix', 'endBitmapMatrix')),
]) {
  static {
    as3(this, 'flash.__native.format.swf.data::SWFMorphFillStyle');
  }

  getMorphedFillStyle(ratio: number = 0): SWFFillStyle {
    const fill = new SWFFillStyle();
    fill.type = this.type;
    if (isSolid(this)) fill.rgb = interpolate(this.startColor, this.endColor, ratio);
    else if (isGradient(this)) {
      fill.gradientMatrix = MatrixUtils.interpolate(this.startGradientMatrix!, this.endGradientMatrix!, ratio);
      fill.gradient = this.gradient!.getMorphedGradient(ratio);
    } else if (isBitmap(this)) {
      fill.bitmapId = this.bitmapId;
      fill.bitmapMatrix = MatrixUtils.interpolate(this.startBitmapMatrix!, this.endBitmapMatrix!, ratio).divideByUnits(
        20,
      );
    }
    return fill;
  }

  toString(): string {
    const head = `[SWFMorphFillStyle] Type: ${this.type.toString(16)}${fillName(this.type)}`;
    if (isSolid(this))
      return `${head}, StartColor: ${rgbaToString(this.startColor)}, EndColor: ${rgbaToString(this.endColor)}`;
    if (isGradient(this)) return `${head}, Gradient: ${this.gradient}`;
    return isBitmap(this) ? `${head}, BitmapID: ${this.bitmapId}` : head;
  }
}

const strokeOfMorph = stroke(of(SWFMorphFillStyle));

export class SWFMorphLineStyle extends record([
  ui16('startWidth', 'endWidth'),
  rgba('startColor', 'endColor'),
  notStored(...strokeOfMorph),
]) {
  static {
    as3(this, 'flash.__native.format.swf.data::SWFMorphLineStyle', { fields: { miterLimitFactor: 3 } });
  }

  getMorphedLineStyle(ratio: number = 0): SWFLineStyle {
    const line = new SWFLineStyle();
    if (hasFill(this)) line.fillType = this.fillType!.getMorphedFillStyle(ratio);
    else line.color = interpolate(this.startColor, this.endColor, ratio);
    line.width = between(this.startWidth, this.endWidth, ratio);
    line.startCapsStyle = this.startCapsStyle;
    line.endCapsStyle = this.endCapsStyle;
    line.jointStyle = this.jointStyle;
    line.hasFillFlag = this.hasFillFlag;
    line.noHScaleFlag = this.noHScaleFlag;
    line.noVScaleFlag = this.noVScaleFlag;
    line.pixelHintingFlag = this.pixelHintingFlag;
    line.noClose = this.noClose;
    line.miterLimitFactor = this.miterLimitFactor;
    return line;
  }

  toString(): string {
    return `[SWFMorphLineStyle] ${this.__widthText()}, ${this.__colorText()}`;
  }

  /** @internal */
  __widthText(): string {
    return `StartWidth: ${this.startWidth}, EndWidth: ${this.endWidth}`;
  }

  /** @internal */
  __colorText(): string {
    return `StartColor: ${rgbaToString(this.startColor)}, EndColor: ${rgbaToString(this.endColor)}`;
  }
}

export class SWFMorphLineStyle2 extends record(
  [ui16('startWidth', 'endWidth'), ...strokeOfMorph, when(hasColor, rgba('startColor', 'endColor'))],
  SWFMorphLineStyle,
) {
  static {
    as3(this, 'flash.__native.format.swf.data::SWFMorphLineStyle2');
  }

  toString(): string {
    return [
      `[SWFMorphLineStyle2] ${this.__widthText()}`,
      `StartCaps: ${LineCapsStyle.toString(this.startCapsStyle)}`,
      `EndCaps: ${LineCapsStyle.toString(this.endCapsStyle)}`,
      `Joint: ${LineJointStyle.toString(this.jointStyle)}`,
      hasFill(this) ? `Fill: ${this.fillType}` : this.__colorText(),
    ].join(', ');
  }
}
