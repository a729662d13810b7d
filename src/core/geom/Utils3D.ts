import { as3 } from '../../kernel/class';
import { native, version } from '../../kernel/metaTags';
import { strict } from '../../kernel/types';
import { VectorNumber, type Vector } from '../vector/vectors';
import { Matrix3D } from './Matrix3D';
import { Vector3D } from './Vector3D';

/** Projects points in space onto the plane of the stage. */
export class Utils3D {
  static {
    as3(this, 'flash.geom::Utils3D', { meta: [native(null, 'Utils3DClass', { construct: 'none' }), version('10')] });
  }

  static projectVector(m: Matrix3D, v: Vector3D): Vector3D {
    const projected = strict(m, Matrix3D)!.transformVector(v);
    projected.project();
    projected.w = 0;
    return projected;
  }

  /**
   * Points come as three numbers each. Their images are appended to `projectedVerts`, two numbers each; every third
   * number of `uvts` becomes the factor that the distance scales by.
   */
  static projectVectors(
    m: Matrix3D,
    verts: Vector<number>,
    projectedVerts: Vector<number>,
    uvts: Vector<number>,
  ): void {
    const matrix = strict(m, Matrix3D)!;
    const source = strict(verts, VectorNumber)!;
    const target = strict(projectedVerts, VectorNumber)!;
    const factors = strict(uvts, VectorNumber)!;
    if (source.length % 3 !== 0) return;
    const point = new Vector3D();
    for (let i = 0; i < source.length; i += 3) {
      point.setTo(source[i]!, source[i + 1]!, source[i + 2]!);
      const { x, y, w } = matrix.transformVector(point);
      target.push(x / w, y / w);
      factors.__set(i + 2, 1 / w);
    }
  }

  /** Does nothing: no content needs it, and the player only has it in its interface. */
  static pointTowards(
    percent: number,
    mat: Matrix3D,
    pos: Vector3D,
    at: Vector3D | null = null,
    up: Vector3D | null = null,
  ): Matrix3D | null {
    return null;
  }
}
