/** The steps of an outline: bit fields without gaps, all lengths in twips. */
import { as3 } from '../../kernel/class';
import { RangeError } from '../../kernel/errors';
import type { Part } from '../layout';
import type { SWFData } from '../SWFData';
import { SWFLineStyle, SWFLineStyle2 } from './lineStyles';
import { SWFFillStyle } from './SWFFillStyle';

export class SWFShapeRecord {
  static {
    as3(this, 'flash.__native.format.swf.data::SWFShapeRecord');
  }

  static readonly TYPE_UNKNOWN: uint = 0;
  static readonly TYPE_END: uint = 1;
  static readonly TYPE_STYLECHANGE: uint = 2;
  static readonly TYPE_STRAIGHTEDGE: uint = 3;
  static readonly TYPE_CURVEDEDGE: uint = 4;

  get type(): uint {
    return SWFShapeRecord.TYPE_UNKNOWN;
  }

  get isEdgeRecord(): boolean {
    return this.type === SWFShapeRecord.TYPE_STRAIGHTEDGE || this.type === SWFShapeRecord.TYPE_CURVEDEDGE;
  }

  parse(data: SWFData, level: uint = 1): void {}

  publish(data: SWFData, level: uint = 1): void {}

  clone(): SWFShapeRecord | null {
    return null;
  }

  toString(indent: uint = 0): string {
    return '[SWFShapeRecord]';
  }
}

export class SWFShapeRecordEnd extends SWFShapeRecord {
  static {
    as3(this, 'flash.__native.format.swf.data::SWFShapeRecordEnd');
  }

  get type(): uint {
    return SWFShapeRecord.TYPE_END;
  }

  clone(): SWFShapeRecordEnd {
    return new SWFShapeRecordEnd();
  }

  toString(indent: uint = 0): string {
    return '[SWFShapeRecordEnd]';
  }
}

/** The width of an edge's fields: the file stores it less 2, in four bits. */
function edgeBits(data: SWFData, deltas: readonly int[]): uint {
  const bits = Math.max(2, data.calculateMaxBits(true, deltas));
  if (bits > 17) throw new RangeError(`An edge of ${deltas.join(', ')} twips is too long: 65535 is the most.`);
  return bits;
}

export class SWFShapeRecordStraightEdge extends SWFShapeRecord {
  static {
    as3(this, 'flash.__native.format.swf.data::SWFShapeRecordStraightEdge');
  }

  /** Without it the edge is vertical or horizontal. */
  generalLineFlag: boolean;
  vertLineFlag: boolean;
  deltaY: int;
  deltaX: int;
  numBits: uint;

  constructor(data: SWFData | null = null, numBits: uint = 0, level: uint = 1) {
    super();
    this.generalLineFlag = false;
    this.vertLineFlag = false;
    this.deltaY = 0;
    this.deltaX = 0;
    this.numBits = numBits;
    if (data) this.parse(data, level);
  }

  get type(): uint {
    return SWFShapeRecord.TYPE_STRAIGHTEDGE;
  }

  parse(data: SWFData, level: uint = 1): void {
    this.generalLineFlag = data.readBits(1) === 1;
    this.vertLineFlag = !this.generalLineFlag && data.readBits(1) === 1;
    if (!this.vertLineFlag) this.deltaX = data.readSB(this.numBits);
    if (this.generalLineFlag || this.vertLineFlag) this.deltaY = data.readSB(this.numBits);
  }

  publish(data: SWFData, level: uint = 1): void {
    const { generalLineFlag, vertLineFlag, deltaX, deltaY } = this;
    const deltas = generalLineFlag ? [deltaX, deltaY] : [vertLineFlag ? deltaY : deltaX];
    this.numBits = edgeBits(data, deltas);
    data.writeUB(4, this.numBits - 2);
    data.writeUB(1, generalLineFlag ? 1 : 0);
    if (!generalLineFlag) data.writeUB(1, vertLineFlag ? 1 : 0);
    for (const delta of deltas) data.writeSB(this.numBits, delta);
  }

  clone(): SWFShapeRecordStraightEdge {
    return Object.assign(new SWFShapeRecordStraightEdge(), this);
  }

  toString(indent: uint = 0): string {
    const { generalLineFlag, vertLineFlag, deltaX, deltaY } = this;
    const delta = generalLineFlag
      ? `General: ${deltaX},${deltaY}`
      : vertLineFlag
        ? `Vertical: ${deltaY}`
        : `Horizontal: ${deltaX}`;
    return `[SWFShapeRecordStraightEdge] ${delta}`;
  }
}

/** A quadratic curve: from the pen to the control point, and from there to the end. */
export class SWFShapeRecordCurvedEdge extends SWFShapeRecord {
  static {
    as3(this, 'flash.__native.format.swf.data::SWFShapeRecordCurvedEdge');
  }

  controlDeltaX: int;
  controlDeltaY: int;
  anchorDeltaX: int;
  anchorDeltaY: int;
  numBits: uint;

  constructor(data: SWFData | null = null, numBits: uint = 0, level: uint = 1) {
    super();
    this.controlDeltaX = 0;
    this.controlDeltaY = 0;
    this.anchorDeltaX = 0;
    this.anchorDeltaY = 0;
    this.numBits = numBits;
    if (data) this.parse(data, level);
  }

  get type(): uint {
    return SWFShapeRecord.TYPE_CURVEDEDGE;
  }

  parse(data: SWFData, level: uint = 1): void {
    const { numBits } = this;
    this.controlDeltaX = data.readSB(numBits);
    this.controlDeltaY = data.readSB(numBits);
    this.anchorDeltaX = data.readSB(numBits);
    this.anchorDeltaY = data.readSB(numBits);
  }

  publish(data: SWFData, level: uint = 1): void {
    const deltas = [this.controlDeltaX, this.controlDeltaY, this.anchorDeltaX, this.anchorDeltaY];
    this.numBits = edgeBits(data, deltas);
    data.writeUB(4, this.numBits - 2);
    for (const delta of deltas) data.writeSB(this.numBits, delta);
  }

  clone(): SWFShapeRecordCurvedEdge {
    return Object.assign(new SWFShapeRecordCurvedEdge(), this);
  }

  toString(indent: uint = 0): string {
    return (
      `[SWFShapeRecordCurvedEdge] ControlDelta: ${this.controlDeltaX},${this.controlDeltaY}, ` +
      `AnchorDelta: ${this.anchorDeltaX},${this.anchorDeltaY}`
    );
  }
}

interface Styles {
  fillStyles: SWFFillStyle[];
  lineStyles: SWFLineStyle[];
}

/** A count of one byte. From level 2 on, 255 says that two bytes follow. */
export const styleCount = {
  read(data: SWFData, level: uint): uint {
    const count = data.readUI8();
    return count === 255 && level >= 2 ? data.readUI16() : count;
  },
  write(data: SWFData, count: uint, level: uint): void {
    const isLong = count > 254 && level >= 2;
    data.writeUI8(isLong ? 255 : count);
    if (isLong) data.writeUI16(count);
  },
};

/** The styles that a shape begins with or brings on the way. */
export const styles: Pick<Part<Styles>, 'read' | 'write'> = {
  read({ fillStyles, lineStyles }: Styles, data, level) {
    for (let left = styleCount.read(data, level); left > 0 && data.position < data.tagEnd; left--)
      fillStyles.push(new SWFFillStyle(data, level));
    const LineStyle = level <= 3 ? SWFLineStyle : SWFLineStyle2;
    for (let left = styleCount.read(data, level); left > 0 && data.position < data.tagEnd; left--)
      lineStyles.push(new LineStyle(data, level));
  },
  write({ fillStyles, lineStyles }: Styles, data, level) {
    for (const list of [fillStyles, lineStyles]) {
      styleCount.write(data, list.length, level);
      for (const style of list) style.publish(data, level);
    }
  },
};

/** What a style change does, as the bits of its `states`. */
export const MOVE = 1;
export const FILL_0 = 2;
export const FILL_1 = 4;
export const LINE = 8;
export const NEW_STYLES = 16;

/** Lifts the pen to a place of the shape, and chooses styles by their numbers, from 1; 0 is none. */
export class SWFShapeRecordStyleChange extends SWFShapeRecord {
  static {
    as3(this, 'flash.__native.format.swf.data::SWFShapeRecordStyleChange');
  }

  states: uint;
  moveDeltaX: int;
  moveDeltaY: int;
  fillStyle0: uint;
  fillStyle1: uint;
  lineStyle: uint;
  /** Widths of the style numbers. New styles bring new widths, for the records that follow. */
  numFillBits: uint;
  numLineBits: uint;
  fillStyles: SWFFillStyle[];
  lineStyles: SWFLineStyle[];

  constructor(
    data: SWFData | null = null,
    states: uint = 0,
    numFillBits: uint = 0,
    numLineBits: uint = 0,
    level: uint = 1,
  ) {
    super();
    this.states = states;
    this.moveDeltaX = 0;
    this.moveDeltaY = 0;
    this.fillStyle0 = 0;
    this.fillStyle1 = 0;
    this.lineStyle = 0;
    this.numFillBits = numFillBits;
    this.numLineBits = numLineBits;
    this.fillStyles = [];
    this.lineStyles = [];
    if (data) this.parse(data, level);
  }

  get type(): uint {
    return SWFShapeRecord.TYPE_STYLECHANGE;
  }

  parse(data: SWFData, level: uint = 1): void {
    const { states } = this;
    if (states & MOVE) {
      const bits = data.readBits(5);
      this.moveDeltaX = data.readSB(bits);
      this.moveDeltaY = data.readSB(bits);
    }
    if (states & FILL_0) this.fillStyle0 = data.readBits(this.numFillBits);
    if (states & FILL_1) this.fillStyle1 = data.readBits(this.numFillBits);
    if (states & LINE) this.lineStyle = data.readBits(this.numLineBits);
    if (!(states & NEW_STYLES)) return;
    styles.read(this, data, level, 0);
    data.bitsPending = 0;
    this.numFillBits = data.readBits(4);
    this.numLineBits = data.readBits(4);
  }

  publish(data: SWFData, level: uint = 1): void {
    const { states } = this;
    if (states & MOVE) {
      const bits = data.calculateMaxBits(true, [this.moveDeltaX, this.moveDeltaY]);
      data.writeUB(5, bits);
      data.writeSB(bits, this.moveDeltaX);
      data.writeSB(bits, this.moveDeltaY);
    }
    if (states & FILL_0) data.writeUB(this.numFillBits, this.fillStyle0);
    if (states & FILL_1) data.writeUB(this.numFillBits, this.fillStyle1);
    if (states & LINE) data.writeUB(this.numLineBits, this.lineStyle);
    if (!(states & NEW_STYLES)) return;
    styles.write(this, data, level, 0);
    this.numFillBits = data.calculateMaxBits(false, [this.fillStyles.length]);
    this.numLineBits = data.calculateMaxBits(false, [this.lineStyles.length]);
    data.bitsPending = 0;
    data.writeUB(4, this.numFillBits);
    data.writeUB(4, this.numLineBits);
  }

  clone(): SWFShapeRecordStyleChange {
    const copy = Object.assign(new SWFShapeRecordStyleChange(), this);
    copy.fillStyles = this.fillStyles.map(style => style.clone());
    copy.lineStyles = this.lineStyles.map(style => style.clone());
    return copy;
  }

  toString(indent: uint = 0): string {
    const { states } = this;
    const items = [
      ...(states & MOVE ? [`MoveTo: ${this.moveDeltaX},${this.moveDeltaY}`] : []),
      ...(states & FILL_0 ? [`FillStyle0: ${this.fillStyle0}`] : []),
      ...(states & FILL_1 ? [`FillStyle1: ${this.fillStyle1}`] : []),
      ...(states & LINE ? [`LineStyle: ${this.lineStyle}`] : []),
    ];
    const added = states & NEW_STYLES ? printStyles(this, indent + 2, 'New ') : '';
    return `[SWFShapeRecordStyleChange] ${items.join(', ')}${added}`;
  }
}

/** Both lists of styles, numbered as the records refer to them. */
export function printStyles({ fillStyles, lineStyles }: Styles, indent: uint, prefix = ''): string {
  const print = (name: string, list: readonly object[]): string =>
    list.length
      ? `\n${' '.repeat(indent)}${prefix}${name}:` +
        list.map((style, index) => `\n${' '.repeat(indent + 2)}[${index + 1}] ${style}`).join('')
      : '';
  return print('FillStyles', fillStyles) + print('LineStyles', lineStyles);
}
