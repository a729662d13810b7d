import type { ColorTransform } from '../../core/geom/ColorTransform';
import type { Matrix } from '../../core/geom/Matrix';
import type { Rectangle } from '../../core/geom/Rectangle';
import type { Place } from '../../display/internal/Place';
import type { WContext3D } from '../../gpu/WContext3D';
import type { DynamicAtlasEntry } from '../atlas/DynamicAtlasEntry';
import { limited } from './quad';
import { MAX_QUADS, QuadData } from './QuadData';

/** 2 to the power of this is MAX_QUADS. */
export const PAGE_BITS = 14;

// What the colour transforms of a batch need.
export const ALPHA = 1;
export const MULTIPLIER = 2;
export const OFFSET = 4;

// Two ways in which whole images mostly look, without any colour transform, and all others.
export const SPECIAL = 0;
export const PLAIN = 1;
export const SMOOTHED = 2;

// How an image moves with its object.
/** It keeps off the centres of pixels. */
export const ALIGNED = 1;
/** It must be drawn anew when its size changes, or changes too much. */
export const SIZED = 2;
/** It is scaled or turned and therefore smoothed, which it would not be at rest and as it was painted. */
const ALTERED = 4;
/** It must also be drawn anew when it turns. */
export const PAINTED = 8 | SIZED;

/** By how much the square of a size may differ from itself, computed another way. */
const SAME_SIZE = 1 + 1e-4;

const isNear = (size: number, other: number, ratio: number): boolean => size <= other * ratio && other <= size * ratio;

/** Whether an image with these sides shows its pixels as they are. */
const isAsPainted = (a: number, b: number, c: number, d: number, width: number, height: number): boolean =>
  isNear(a, width, SAME_SIZE) && isNear(d, height, SAME_SIZE) && b * b + c * c < (SAME_SIZE - 1) * width * height;

/** Of the quad that is being written. */
const looks = new Float32Array(4 * 11);

/** As many quads as indices reach, with all that is known of their images. */
export class QuadPage {
  readonly positions: QuadData;
  readonly looks: QuadData;
  /** The picture for which each quad was written last. */
  readonly writtenIn = new Int32Array(MAX_QUADS);
  /** Where the atlas has its image. */
  readonly entries: (DynamicAtlasEntry | null)[] = Array.from({ length: MAX_QUADS }, () => null);
  /** What the image looks like. */
  readonly styles = new Uint8Array(MAX_QUADS);
  /** The display object with which the image moves. */
  readonly places: (Place | null)[] = Array.from({ length: MAX_QUADS }, () => null);
  /** The matrix that takes the unit square to that object's space. */
  readonly shapes = new Float32Array(6 * MAX_QUADS);
  readonly ways = new Uint8Array(MAX_QUADS);
  /** For those that are SIZED: how long their sides should be, and by which factor they may differ from that. */
  private readonly sizes = new Float32Array(2 * MAX_QUADS);
  private readonly ranges = new Float32Array(MAX_QUADS);

  /** `lookSize`: values a corner for its looks. */
  constructor(gpu: WContext3D, lookSize: int) {
    const positions = (this.positions = new QuadData(gpu, 2));
    const looks = (this.looks = new QuadData(gpu, lookSize));
    // The unit square.
    for (let corner = 0; corner < 4; corner++) {
      const x = corner === 1 || corner === 2 ? 1 : 0;
      const y = corner >> 1;
      positions.values.set([x, y], corner * 2);
      looks.values.set([x, y, 1, 1, 1, 1, 0, 0, 0, 0, 1].slice(0, lookSize), corner * lookSize);
    }
    positions.send(0, 1);
    looks.send(0, 1);
  }

  /** The picture shows nothing there, and the next image can't rely on what was. */
  forget(at: int, picture: int): void {
    this.writtenIn[at] = picture;
    this.entries[at] = null;
    this.places[at] = null;
  }

  /** The matrix takes the unit square to clip space. */
  writePosition(at: int, { a, b, c, d, tx, ty }: Matrix): void {
    const { values } = this.positions;
    const i = 8 * at;
    values[i] = tx;
    values[i + 1] = ty;
    values[i + 2] = tx + a;
    values[i + 3] = ty + b;
    values[i + 4] = tx + a + c;
    values[i + 5] = ty + b + d;
    values[i + 6] = tx + c;
    values[i + 7] = ty + d;
    this.positions.changed(at);
  }

  /** The quad shows nothing: its opposite corners are one. */
  isEmpty(at: int): boolean {
    const { values } = this.positions;
    const i = 8 * at;
    return this.places[at] === null && values[i] === values[i + 4] && values[i + 1] === values[i + 5];
  }

  clear(at: int, picture: int): void {
    this.positions.values.fill(0, 8 * at, 8 * at + 8);
    this.positions.changed(at);
    this.forget(at, picture);
  }

  /** Answers what the colour transform needs. */
  writeLooks(at: int, { a, b, c, d, tx, ty }: Matrix, color: ColorTransform, smoothing: boolean): int {
    const red = limited(color.redMultiplier);
    const green = limited(color.greenMultiplier);
    const blue = limited(color.blueMultiplier);
    const alpha = limited(color.alphaMultiplier);
    const redOffset = color.redOffset / 255;
    const greenOffset = color.greenOffset / 255;
    const blueOffset = color.blueOffset / 255;
    const alphaOffset = color.alphaOffset / 255;

    const { size } = this.looks;
    for (let corner = 0, i = 0; corner < 4; corner++, i += size) {
      const right = corner === 1 || corner === 2 ? 1 : 0;
      const down = corner >> 1;
      looks[i] = tx + right * a + down * c;
      looks[i + 1] = ty + right * b + down * d;
      looks[i + 2] = red;
      looks[i + 3] = green;
      looks[i + 4] = blue;
      looks[i + 5] = alpha;
      looks[i + 6] = redOffset;
      looks[i + 7] = greenOffset;
      looks[i + 8] = blueOffset;
      looks[i + 9] = alphaOffset;
      if (size === 11) looks[i + 10] = smoothing ? 1 : 0;
    }
    this.looks.write(at, looks);

    let needs = alpha !== 1 ? ALPHA : 0;
    if (red !== 1 || green !== 1 || blue !== 1) needs |= MULTIPLIER;
    if (redOffset !== 0 || greenOffset !== 0 || blueOffset !== 0 || alphaOffset !== 0) needs |= OFFSET;
    return needs;
  }

  /**
   * The image, whose pixels `m` places on the screen, moves with the object from now on. False for an object of no size, from which
   * nothing tells how the image lies on it. With a `range` it may be scaled by up to that factor from its own size.
   */
  follow(
    at: int,
    place: Place,
    m: Matrix,
    { width, height }: Rectangle,
    isSmoothed: boolean,
    way: int,
    range: number,
  ): boolean {
    const { a, b, c, d, tx, ty } = place.render;
    const det = a * d - b * c;
    if (!(Math.abs(det) > 1e-9)) return false;
    const { shapes, sizes } = this;
    const i = 6 * at;
    if (m.a === a && m.b === b && m.c === c && m.d === d && m.tx === tx && m.ty === ty) {
      shapes[i] = width;
      shapes[i + 3] = height;
      shapes[i + 1] = shapes[i + 2] = shapes[i + 4] = shapes[i + 5] = 0;
    } else {
      const x = m.tx - tx;
      const y = m.ty - ty;
      shapes[i] = ((m.a * d - m.b * c) / det) * width;
      shapes[i + 1] = ((m.b * a - m.a * b) / det) * width;
      shapes[i + 2] = ((m.c * d - m.d * c) / det) * height;
      shapes[i + 3] = ((m.d * a - m.c * b) / det) * height;
      shapes[i + 4] = (x * d - y * c) / det;
      shapes[i + 5] = (y * a - x * b) / det;
    }
    this.ways[at] = (isSmoothed ? 0 : ALIGNED) | way;
    if (way & SIZED) {
      if (range > 0 && !isAsPainted(m.a, m.b, m.c, m.d, 1, 1)) this.ways[at]! |= ALTERED;
      this.ranges[at] = range || SAME_SIZE;
      sizes[2 * at] = (range ? 1 : Math.hypot(m.a, m.b)) * width;
      sizes[2 * at + 1] = (range ? 1 : Math.hypot(m.c, m.d)) * height;
    }
    this.places[at] = place;
    return true;
  }

  /** The image looks different in motion. */
  changesInMotion(at: int): boolean {
    return (this.ways[at]! & (SIZED | ALTERED)) === SIZED;
  }

  /** Whether the image looks right with these sides, in pixels. */
  isOfSize(at: int, a: number, b: number, c: number, d: number): boolean {
    const width = this.sizes[2 * at]!;
    const height = this.sizes[2 * at + 1]!;
    const range = this.ranges[at]!;
    if ((this.ways[at]! & PAINTED) === PAINTED) return isAsPainted(a, b, c, d, width, height);
    return (
      isNear(a * a + b * b, width * width, range * range) &&
      isNear(c * c + d * d, height * height, range * range) &&
      !(this.ways[at]! & ALTERED && isAsPainted(a, b, c, d, width, height))
    );
  }
}
