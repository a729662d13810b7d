import type { Matrix } from '../../core/geom/Matrix';
import type { Place } from '../../display/internal/Place';
import type { WContext3D } from '../../gpu/WContext3D';
import { align } from './alignment';
import { MAX_QUADS } from './QuadData';
import { ALIGNED, PAGE_BITS, SIZED, type QuadPage } from './QuadPage';

/**
 * Objects that move, a row each, and the images that go with them. All that a frame needs of them stands side by side: the objects
 * lie scattered in memory, and fetching them takes longer than all that is computed.
 */
export class MovingImages {
  count: int = 0;
  readonly places: (Place | null)[] = [];
  /** What has changed since the last picture, in bits of the objects' `_dirty`. */
  news = new Uint8Array(256);
  /**
   * The quad of the only image on the object; 0 while there may be others. Negative when the image looks different once the object
   * rests.
   */
  quads = new Int32Array(256);
  // Of those with a quad: six numbers that place the object in the space of another.
  matrices = new Float64Array(6 * 256);
  readonly above: (Place | null)[] = [];

  /** Answers the new row. */
  add(place: Place): int {
    const row = this.count++;
    if (row === this.news.length) this.grow();
    this.places[row] = place;
    this.news[row] = this.quads[row] = 0;
    return row;
  }

  /** Holds on to none of the objects. */
  clear(): void {
    for (let row = 0; row < this.count; row++) this.places[row] = this.above[row] = null;
    this.count = 0;
  }

  private grow(): void {
    const { news, quads, matrices } = this;
    (this.news = new Uint8Array(2 * news.length)).set(news);
    (this.quads = new Int32Array(2 * quads.length)).set(quads);
    (this.matrices = new Float64Array(2 * matrices.length)).set(matrices);
  }

  setMatrix(row: int, { a, b, c, d, tx, ty }: Matrix): void {
    const { matrices } = this;
    const i = 6 * row;
    matrices[i] = a;
    matrices[i + 1] = b;
    matrices[i + 2] = c;
    matrices[i + 3] = d;
    matrices[i + 4] = tx;
    matrices[i + 5] = ty;
  }

  /** Moves the images of all objects with news. Answers how many there were; -1 when one of them must look different. */
  move(pages: readonly QuadPage[], gpu: WContext3D): int {
    // Written out, with all lists at hand: calls would take as long as the rest.
    const { count, news, quads, matrices, above } = this;
    const scaleX = 2 / gpu.backBufferWidth;
    const scaleY = -2 / gpu.backBufferHeight;
    let number = 0;
    let page = pages[0]!;
    let { shapes, ways, positions } = page;
    let { values } = positions;
    let host: Place | null = null;
    let ma = 1;
    let mb = 0;
    let mc = 0;
    let md = 1;
    let mx = 0;
    let my = 0;
    let moved = 0;
    for (let row = 0; row < count; row++) {
      let quad = quads[row]!;
      if (quad === 0) continue;
      if (news[row] === 0) {
        if (quad > 0) continue;
        return -1;
      }
      if (quad < 0) quad = -quad;
      if (quad >> PAGE_BITS !== number) {
        number = quad >> PAGE_BITS;
        page = pages[number]!;
        ({ shapes, ways, positions } = page);
        ({ values } = positions);
      }

      // Where the object is. Neighbours mostly stand in the same one.
      if (above[row] !== host) {
        host = above[row]!;
        const { render } = host.update();
        ma = render.a;
        mb = render.b;
        mc = render.c;
        md = render.d;
        mx = render.tx;
        my = render.ty;
      }
      let i = 6 * row;
      const la = matrices[i]!;
      const lb = matrices[i + 1]!;
      const lc = matrices[i + 2]!;
      const ld = matrices[i + 3]!;
      const lx = matrices[i + 4]!;
      const ly = matrices[i + 5]!;
      const a = la * ma + lb * mc;
      const b = la * mb + lb * md;
      const c = lc * ma + ld * mc;
      const d = lc * mb + ld * md;

      // The sides of the image on it, and its corner.
      const at = quad & (MAX_QUADS - 1);
      i = 6 * at;
      const right = shapes[i]!;
      const rightY = shapes[i + 1]!;
      const downX = shapes[i + 2]!;
      const down = shapes[i + 3]!;
      const qa = right * a + rightY * c;
      const qb = right * b + rightY * d;
      const qc = downX * a + down * c;
      const qd = downX * b + down * d;
      const x = shapes[i + 4]!;
      const y = shapes[i + 5]!;
      let qx = x * a + y * c + lx * ma + ly * mc + mx;
      let qy = x * b + y * d + lx * mb + ly * md + my;
      const way = ways[at]!;
      if (way !== 0) {
        if (way & SIZED && !page.isOfSize(at, qa * qa + qb * qb, qc * qc + qd * qd)) return -1;
        if (way & ALIGNED) {
          qx = align(qx, qa, qc);
          qy = align(qy, qb, qd);
        }
      }

      const left = qx * scaleX - 1;
      const top = qy * scaleY + 1;
      i = 8 * at;
      values[i] = left;
      values[i + 1] = top;
      values[i + 2] = left + qa * scaleX;
      values[i + 3] = top + qb * scaleY;
      values[i + 4] = left + (qa + qc) * scaleX;
      values[i + 5] = top + (qb + qd) * scaleY;
      values[i + 6] = left + qc * scaleX;
      values[i + 7] = top + qd * scaleY;
      positions.changed(at);
      moved++;
    }
    return moved;
  }
}
