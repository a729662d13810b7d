import { as3 } from '../../kernel/class';
import { SWFMatrix } from '../data/SWFMatrix';

export class MatrixUtils {
  static {
    as3(this, 'flash.__native.format.swf.utils::MatrixUtils');
  }

  /** A new matrix between two: the start at ratio 0, the end at ratio 1. */
  static interpolate(start: SWFMatrix, end: SWFMatrix, ratio: number): SWFMatrix {
    const at = (from: number, to: number): number => from + (to - from) * ratio;
    const { a, b, c, d, tx, ty } = start;
    return new SWFMatrix().__setTo(
      at(a, end.a),
      at(b, end.b),
      at(c, end.c),
      at(d, end.d),
      at(tx, end.tx),
      at(ty, end.ty),
    );
  }
}
