import { ObjectPool } from '../../core/utils/pools/ObjectPool';
import { as3 } from '../../kernel/class';

/** A run of edges that follow each other in the same styles: the first and the last of them, and where it begins and ends. */
export class ShapeSubPath {
  static {
    as3(this, 'flash.__native.format.swf.data.etc::ShapeSubPath');
  }

  static readonly __pool = new ObjectPool<ShapeSubPath>(() => new ShapeSubPath());

  pathBegin: uint = 0;
  pathEnd: uint = 0;
  /** Points as one number each: x · 2^32 + y. */
  fromLong: number = 0;
  toLong: number = 0;
  /** Drawn backwards. */
  needRevert: boolean = false;
  /** Has found its place among the runs of its style. */
  sorted: boolean = false;

  /** @internal */
  __setTo(pathBegin: uint, pathEnd: uint, fromLong: number, toLong: number, needRevert: boolean): void {
    this.pathBegin = pathBegin;
    this.pathEnd = pathEnd;
    this.fromLong = fromLong;
    this.toLong = toLong;
    this.needRevert = needRevert;
    this.sorted = false;
  }
}
