import { as3 } from '../../kernel/class';
import { native, version } from '../../kernel/metaTags';
import { strict } from '../../kernel/types';
import { VectorNumber, VectorVector3D, type Vector } from '../vector/vectors';
import { Orientation3D } from './Orientation3D';
import { Vector3D } from './Vector3D';

// A matrix as a plain list of its 16 numbers, column after column: row r of column c stands at 4·c + r.
type Numbers = ArrayLike<number>;

const IDENTITY: readonly number[] = [1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1];
const radians = (degrees: number): number => (degrees * Math.PI) / 180;

/** The matrix that applies `second` after `first`. */
function multiply(second: Numbers, first: Numbers): number[] {
  const product: number[] = [];
  for (let c = 0; c < 16; c += 4)
    for (let r = 0; r < 4; r++)
      product.push(
        second[r]! * first[c]! +
          second[r + 4]! * first[c + 1]! +
          second[r + 8]! * first[c + 2]! +
          second[r + 12]! * first[c + 3]!,
      );
  return product;
}

/** Determinant of the 3 × 3 matrix that is left without one row and one column. */
function minor(m: Numbers, row: number, column: number): number {
  const [a, b, c] = [column > 0 ? 0 : 4, column > 1 ? 4 : 8, column > 2 ? 8 : 12];
  const [r, s, t] = [row > 0 ? 0 : 1, row > 1 ? 1 : 2, row > 2 ? 2 : 3];
  return (
    m[a + r]! * (m[b + s]! * m[c + t]! - m[b + t]! * m[c + s]!) -
    m[b + r]! * (m[a + s]! * m[c + t]! - m[a + t]! * m[c + s]!) +
    m[c + r]! * (m[a + s]! * m[b + t]! - m[a + t]! * m[b + s]!)
  );
}

const determinantOf = (m: Numbers): number =>
  m[0]! * minor(m, 0, 0) - m[4]! * minor(m, 0, 1) + m[8]! * minor(m, 0, 2) - m[12]! * minor(m, 0, 3);

/** A turn about an axis through the pivot. The upper 3 × 3 block of a turn about no axis is all zeros. */
function rotation(degrees: number, axis: Vector3D, pivot: Vector3D | null): number[] {
  const cos = Math.cos(radians(degrees));
  const sin = Math.sin(radians(degrees));
  const rest = 1 - cos;
  const unit = axis.clone();
  unit.normalize();
  const { x, y, z } = unit;
  const [xx, yy, zz] = [x * x, y * y, z * z];
  const { x: px, y: py, z: pz } = pivot ?? new Vector3D();
  return [
    xx + (yy + zz) * cos,
    x * y * rest + z * sin,
    x * z * rest - y * sin,
    0,
    x * y * rest - z * sin,
    yy + (xx + zz) * cos,
    y * z * rest + x * sin,
    0,
    x * z * rest + y * sin,
    y * z * rest - x * sin,
    zz + (xx + yy) * cos,
    0,
    (px * (yy + zz) - x * (py * y + pz * z)) * rest + (py * z - pz * y) * sin,
    (py * (xx + zz) - y * (px * x + pz * z)) * rest + (pz * x - px * z) * sin,
    (pz * (xx + yy) - z * (px * x + py * y)) * rest + (px * y - py * x) * sin,
    1,
  ];
}

const scaling = (x: number, y: number, z: number): number[] => [x, 0, 0, 0, 0, y, 0, 0, 0, 0, z, 0, 0, 0, 0, 1];

/** Reads the orientation of a matrix without scale, in the terms of each style. */
const orientations = new Map<string, (m: Numbers, result: Vector3D) => void>([
  [
    Orientation3D.AXIS_ANGLE,
    (m, result) => {
      result.setTo(m[6]! - m[9]!, m[8]! - m[2]!, m[1]! - m[4]!);
      result.normalize();
      result.w = Math.acos((m[0]! + m[5]! + m[10]! - 1) / 2);
    },
  ],
  [
    Orientation3D.QUATERNION,
    (m, result) => {
      const [xx, yy, zz] = [m[0]!, m[5]!, m[10]!];
      // The largest component comes from the diagonal: dividing by a small one would be inexact.
      if (xx + yy + zz > 0) {
        const w = Math.sqrt(1 + xx + yy + zz) / 2;
        result.setTo((m[6]! - m[9]!) / (4 * w), (m[8]! - m[2]!) / (4 * w), (m[1]! - m[4]!) / (4 * w));
        result.w = w;
      } else if (xx > yy && xx > zz) {
        const x = Math.sqrt(1 + xx - yy - zz) / 2;
        result.setTo(x, (m[1]! + m[4]!) / (4 * x), (m[8]! + m[2]!) / (4 * x));
        result.w = (m[6]! - m[9]!) / (4 * x);
      } else if (yy > zz) {
        const y = Math.sqrt(1 + yy - xx - zz) / 2;
        result.setTo((m[1]! + m[4]!) / (4 * y), y, (m[6]! + m[9]!) / (4 * y));
        result.w = (m[8]! - m[2]!) / (4 * y);
      } else {
        const z = Math.sqrt(1 + zz - xx - yy) / 2;
        result.setTo((m[8]! + m[2]!) / (4 * z), (m[6]! + m[9]!) / (4 * z), z);
        result.w = (m[1]! - m[4]!) / (4 * z);
      }
    },
  ],
  [
    Orientation3D.EULER_ANGLES,
    (m, result) => {
      result.y = Math.asin(-m[2]!);
      if (Math.abs(m[2]!) === 1) {
        // Looking straight up or down, the turns about x and z are one and the same.
        result.x = Math.atan2(m[4]!, m[5]!);
      } else {
        result.x = Math.atan2(m[6]!, m[10]!);
        result.z = Math.atan2(m[1]!, m[0]!);
      }
    },
  ],
]);

function fromEulerAngles({ x, y, z }: Vector3D): number[] {
  const [cx, sx, cy, sy, cz, sz] = [Math.cos(x), Math.sin(x), Math.cos(y), Math.sin(y), Math.cos(z), Math.sin(z)];
  return [
    cy * cz,
    cy * sz,
    -sy,
    0,
    sx * sy * cz - cx * sz,
    sx * sy * sz + cx * cz,
    sx * cy,
    0,
    cx * sy * cz + sx * sz,
    cx * sy * sz - sx * cz,
    cx * cy,
    0,
    0,
    0,
    0,
    1,
  ];
}

function fromQuaternion(x: number, y: number, z: number, w: number): number[] {
  return [
    1 - 2 * y * y - 2 * z * z,
    2 * x * y + 2 * w * z,
    2 * x * z - 2 * w * y,
    0,
    2 * x * y - 2 * w * z,
    1 - 2 * x * x - 2 * z * z,
    2 * y * z + 2 * w * x,
    0,
    2 * x * z + 2 * w * y,
    2 * y * z - 2 * w * x,
    1 - 2 * x * x - 2 * y * y,
    0,
    0,
    0,
    0,
    1,
  ];
}

const styleOf = (style: unknown): string => (typeof style === 'string' ? style : Orientation3D.EULER_ANGLES);

/** A 4 × 4 matrix for points in space. Angles are in degrees, those of decomposed orientations in radians. */
export class Matrix3D {
  static {
    as3(this, 'flash.geom::Matrix3D', { meta: [native('Matrix3DObject', 'Matrix3DClass'), version('10')] });
  }

  /** 16 numbers, column after column; the translation stands at 12 to 14. This is the live vector, not a copy. */
  rawData: Vector<number>;

  constructor(v: Vector<number> | null = null) {
    const numbers = strict(v, VectorNumber);
    this.rawData = numbers?.length === 16 ? numbers.concat() : VectorNumber.create(...IDENTITY);
  }

  get determinant(): number {
    return determinantOf(this.rawData);
  }

  /** The translation. */
  get position(): Vector3D {
    const { rawData } = this;
    return new Vector3D(rawData[12]!, rawData[13]!, rawData[14]!);
  }
  set position(pos: Vector3D) {
    const { x, y, z } = strict(pos, Vector3D)!;
    this.rawData.__set(12, x);
    this.rawData.__set(13, y);
    this.rawData.__set(14, z);
  }

  /** Points pass through this matrix first, then through `lhs`. */
  append(lhs: Matrix3D): void {
    this.__append(strict(lhs, Matrix3D)!.rawData);
  }

  /** Points pass through `rhs` first, then through this matrix. */
  prepend(rhs: Matrix3D): void {
    this.__prepend(strict(rhs, Matrix3D)!.rawData);
  }

  appendRotation(degrees: number, axis: Vector3D, pivotPoint: Vector3D | null = null): void {
    this.__append(rotation(degrees, strict(axis, Vector3D)!, strict(pivotPoint, Vector3D)));
  }

  prependRotation(degrees: number, axis: Vector3D, pivotPoint: Vector3D | null = null): void {
    this.__prepend(rotation(degrees, strict(axis, Vector3D)!, strict(pivotPoint, Vector3D)));
  }

  appendScale(xScale: number, yScale: number, zScale: number): void {
    this.__append(scaling(+xScale, +yScale, +zScale));
  }

  prependScale(xScale: number, yScale: number, zScale: number): void {
    this.__prepend(scaling(+xScale, +yScale, +zScale));
  }

  /** Adds to the translation; the bottom row plays no part. */
  appendTranslation(x: number, y: number, z: number): void {
    const { rawData } = this;
    rawData.__set(12, rawData[12]! + +x);
    rawData.__set(13, rawData[13]! + +y);
    rawData.__set(14, rawData[14]! + +z);
  }

  prependTranslation(x: number, y: number, z: number): void {
    this.__prepend([...IDENTITY.slice(0, 12), +x, +y, +z, 1]);
  }

  clone(): Matrix3D {
    const copy = new Matrix3D();
    copy.copyFrom(this);
    return copy;
  }

  copyFrom(sourceMatrix3D: Matrix3D): void {
    this.rawData = strict(sourceMatrix3D, Matrix3D)!.rawData.concat();
  }

  copyToMatrix3D(dest: Matrix3D): void {
    strict(dest, Matrix3D)!.copyFrom(this);
  }

  copyRowFrom(row: uint, vector3D: Vector3D): void {
    this.__copyFrom(row >>> 0, 4, strict(vector3D, Vector3D)!);
  }

  copyRowTo(row: uint, vector3D: Vector3D): void {
    this.__copyTo(row | 0, 4, strict(vector3D, Vector3D)!);
  }

  copyColumnFrom(column: uint, vector3D: Vector3D): void {
    this.__copyFrom((column | 0) * 4, 1, strict(vector3D, Vector3D)!);
  }

  copyColumnTo(column: uint, vector3D: Vector3D): void {
    this.__copyTo((column | 0) * 4, 1, strict(vector3D, Vector3D)!);
  }

  /** Everything in the vector from `index` on becomes the numbers of this matrix. */
  copyRawDataFrom(vector: Vector<number>, index: uint = 0, transpose: boolean = false): void {
    const source = strict(vector, VectorNumber)!;
    if (transpose) this.transpose();
    for (let i = index >>> 0, r = 0; i < source.length; i++, r++) this.rawData.__set(r, source.__get(i));
    if (transpose) this.transpose();
  }

  /** The vector may end at `index`: it then grows. */
  copyRawDataTo(vector: Vector<number>, index: uint = 0, transpose: boolean = false): void {
    const target = strict(vector, VectorNumber)!;
    const source = transpose ? this.clone() : this;
    if (transpose) source.transpose();
    for (let r = 0; r < source.rawData.length; r++) target.__set(r + (index >>> 0), source.rawData[r]!);
  }

  /** Translation, orientation and scale. */
  decompose(orientationStyle: string | null = null): Vector<Vector3D | null> {
    const m = [...this.rawData];
    const scales = [0, 4, 8].map(c => Math.sqrt(m[c]! ** 2 + m[c + 1]! ** 2 + m[c + 2]! ** 2));
    if (minor(m, 3, 3) < 0) scales[2] = -scales[2]!;
    const orientation = new Vector3D();
    orientations.get(styleOf(orientationStyle))?.(
      m.map((value, i) => (i % 4 < 3 && i < 12 ? value / scales[i >> 2]! : value)),
      orientation,
    );
    const components = new VectorVector3D();
    components.push(this.position, orientation, new Vector3D(...scales));
    return components;
  }

  /** The reverse of `decompose`. Without a full scale nothing changes, and the answer is false. */
  recompose(components: Vector<Vector3D | null>, orientationStyle: string | null = null): boolean {
    const parts = strict(components, VectorVector3D)!;
    if (parts.length < 3) return false;
    const scale: Vector3D = parts[2]!;
    if (scale.x === 0 || scale.y === 0 || scale.z === 0) return false;

    const orientation: Vector3D = parts[1]!;
    const style = styleOf(orientationStyle);
    let m: number[];
    if (style === Orientation3D.EULER_ANGLES) m = fromEulerAngles(orientation);
    else {
      const { x, y, z, w } = orientation;
      const sin = style === Orientation3D.AXIS_ANGLE ? Math.sin(w / 2) : 1;
      m = fromQuaternion(x * sin, y * sin, z * sin, style === Orientation3D.AXIS_ANGLE ? Math.cos(w / 2) : w);
    }
    this.__write(multiply(m, scaling(scale.x, scale.y, scale.z)));
    this.position = parts[0]!;
    return true;
  }

  /** The image of a direction: the translation is left out. */
  deltaTransformVector(v: Vector3D): Vector3D {
    const { x, y, z } = strict(v, Vector3D)!;
    const m = this.rawData;
    return new Vector3D(
      x * m[0]! + y * m[4]! + z * m[8]! + m[3]!,
      x * m[1]! + y * m[5]! + z * m[9]! + m[7]!,
      x * m[2]! + y * m[6]! + z * m[10]! + m[11]!,
    );
  }

  /** The image of a point, not yet divided by its w. */
  transformVector(v: Vector3D): Vector3D {
    const { x, y, z } = strict(v, Vector3D)!;
    const m = this.rawData;
    return new Vector3D(
      x * m[0]! + y * m[4]! + z * m[8]! + m[12]!,
      x * m[1]! + y * m[5]! + z * m[9]! + m[13]!,
      x * m[2]! + y * m[6]! + z * m[10]! + m[14]!,
      x * m[3]! + y * m[7]! + z * m[11]! + m[15]!,
    );
  }

  /** Takes and gives points as three numbers each. */
  transformVectors(vin: Vector<number>, vout: Vector<number>): void {
    const source = strict(vin, VectorNumber)!;
    const target = strict(vout, VectorNumber)!;
    const point = new Vector3D();
    for (let i = 0; i + 3 <= source.length; i += 3) {
      point.setTo(source.__get(i), source.__get(i + 1), source.__get(i + 2));
      const { x, y, z } = this.transformVector(point);
      target.__set(i, x);
      target.__set(i + 1, y);
      target.__set(i + 2, z);
    }
  }

  identity(): void {
    this.rawData = VectorNumber.create(...IDENTITY);
  }

  interpolateTo(toMat: Matrix3D, percent: number): void {
    const to = strict(toMat, Matrix3D)!.rawData;
    this.__write([...this.rawData].map((value, i) => value + (to[i]! - value) * percent));
  }

  /** A matrix that flattens space stays as it is, and the answer is false. */
  invert(): boolean {
    const m = [...this.rawData];
    const determinant = determinantOf(m);
    if (!(Math.abs(determinant) > 1e-11)) return false;
    // The element in a row and column comes from the minor of that column and row, with the signs of a chessboard.
    const adjugate = m.map((_, i) => ((i ^ (i >> 2)) & 1 ? -1 : 1) * minor(m, i >> 2, i & 3));
    this.__write(adjugate.map(value => value / determinant));
    return true;
  }

  /** Turns toward `at`. The three directions become rows, and the position the bottom row. */
  pointAt(pos: Vector3D, at: Vector3D | null = null, up: Vector3D | null = null): void {
    const position = strict(pos, Vector3D)!;
    const direction = (strict(at, Vector3D) ?? new Vector3D(0, 0, -1)).subtract(position);
    direction.normalize();
    let upward = (strict(up, Vector3D) ?? new Vector3D(0, -1, 0)).clone();
    upward.normalize();
    const along = direction.clone();
    along.scaleBy(upward.dotProduct(direction));
    upward = upward.subtract(along);
    if (!(upward.normalize() > 0))
      upward = direction.x === 0 ? new Vector3D(1, 0, 0) : new Vector3D(-direction.y, direction.x, 0);
    const right = upward.crossProduct(direction);
    right.normalize();
    const columns = (['x', 'y', 'z'] as const).map(axis => [
      right[axis],
      upward[axis],
      direction[axis],
      position[axis],
    ]);
    this.__write([...columns.flat(), 0, 0, 0, 1]);
  }

  transpose(): void {
    const m = [...this.rawData];
    this.__write(m.map((_, i) => m[(i & 3) * 4 + (i >> 2)]!));
  }

  toString(): string {
    return '[object Matrix3D]';
  }

  static interpolate(thisMat: Matrix3D, toMat: Matrix3D, percent: number): Matrix3D {
    const result = strict(thisMat, Matrix3D)!.clone();
    result.interpolateTo(toMat, percent);
    return result;
  }

  static create2D(x: number, y: number, scale: number = 1, rotation: number = 0): Matrix3D {
    const cos = Math.cos(radians(rotation)) * scale;
    const sin = Math.sin(radians(rotation)) * scale;
    return Matrix3D.createABCD(cos, 0 - sin, sin, cos, x, y);
  }

  static createABCD(a: number, b: number, c: number, d: number, tx: number, ty: number): Matrix3D {
    return new Matrix3D(VectorNumber.create(a, b, 0, 0, c, d, 0, 0, 0, 0, 1, 0, tx, ty, 0, 1));
  }

  /** Maps the box to a cube from -1 to 1. */
  static createOrtho(x0: number, x1: number, y0: number, y1: number, z0: number, z1: number): Matrix3D {
    const [p, q, s] = [1 / (x1 - x0), 1 / (y1 - y0), 1 / (z1 - z0)];
    const translation = [-(x0 + x1) * p, -(y0 + y1) * q, -(z0 + z1) * s];
    return new Matrix3D(VectorNumber.create(2 * p, 0, 0, 0, 0, 2 * q, 0, 0, 0, 0, -2 * s, 0, ...translation, 1));
  }

  private __write(numbers: Numbers): void {
    for (let i = 0; i < 16; i++) this.rawData[i] = numbers[i]!;
  }

  private __append(second: Numbers): void {
    this.__write(multiply(second, this.rawData));
  }

  private __prepend(first: Numbers): void {
    this.__write(multiply(this.rawData, first));
  }

  /** Four numbers from `start` on; a row or column that the matrix doesn't have is left out. */
  private __copyFrom(start: number, step: number, v: Vector3D): void {
    if (start < 0 || start + 3 * step > 15) return;
    [v.x, v.y, v.z, v.w].forEach((value, i) => this.rawData.__set(start + i * step, value));
  }

  private __copyTo(start: number, step: number, v: Vector3D): void {
    if (start < 0 || start + 3 * step > 15) return;
    [v.x, v.y, v.z, v.w] = [0, 1, 2, 3].map(i => this.rawData[start + i * step]!) as [number, number, number, number];
  }
}
