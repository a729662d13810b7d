import { as3 } from '../../kernel/class';

/** A named stretch of a timeline, from a frame (counted from 0) on. */
export class Scene {
  static {
    as3(this, 'flash.__native.format.swf.timeline::Scene');
  }

  constructor(
    public frameNumber: uint = 0,
    public name: string | null = null,
  ) {}

  toString(indent: uint = 0): string {
    return `${' '.repeat(indent)}Name: ${this.name}, Frame: ${this.frameNumber}`;
  }
}
