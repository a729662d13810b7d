import { as3 } from '../../kernel/class';

const names = ['EMPTY', 'SPACER', 'STATIC', 'MOTIONTWEEN', 'SHAPETWEEN'];

/** A stretch of a layer in which one kind of thing happens. Both frames belong to it. */
export class LayerStrip {
  static {
    as3(this, 'flash.__native.format.swf.timeline::LayerStrip');
  }

  static readonly TYPE_EMPTY: uint = 0;
  static readonly TYPE_SPACER: uint = 1;
  static readonly TYPE_STATIC: uint = 2;
  static readonly TYPE_MOTIONTWEEN: uint = 3;
  static readonly TYPE_SHAPETWEEN: uint = 4;

  constructor(
    public type: uint,
    public startFrameIndex: uint,
    public endFrameIndex: uint,
  ) {}

  toString(): string {
    const { startFrameIndex: start, endFrameIndex: end } = this;
    return `${start === end ? `Frame: ${start}` : `Frames: ${start}-${end}`}, Type: ${names[this.type] ?? 'unknown'}`;
  }
}
