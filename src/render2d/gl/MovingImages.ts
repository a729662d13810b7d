import type { Matrix } from '../../core/geom/Matrix';
import type { Place } from '../../display/internal/Place';
import type { WContext3D } from '../../gpu/WContext3D';
import { align } from './alignment';
import { MAX_QUADS } from './QuadData';
import { AXES, NEWS, ROW, STILL, turn, UNTURNED, X, Y } from './rows';
import { ALIGNED, PAGE_BITS, SIZED, type QuadPage } from './QuadPage';

/** The axes of the object at hand. */
const axes = new Float64Array(4);

/**
 * Objects that move, a row each, and the images that go with them. All that a frame needs of them stands side by side: the objects
 * lie scattered in memory, and fetching them takes longer than all that is computed.
 */
export class MovingImages {
  count: int = 0;
  /**
   * A display object with the ticket `firstTicket` + row writes straight into its row. Moving on by `count` takes all tickets back.
   */
  firstTicket: number = 0;
  readonly places: (Place | null)[] = [];
  /** What has changed since the last picture, in bits of the objects' `_dirty`. */
  news = new Uint8Array(256);
  /** The same, four at a time. */
  private newsOfFour = new Int32Array(this.news.buffer);
  /**
   * The quad of the only image on the object; 0 while there may be others. Negative when the image looks different once the object
   * rests.
   */
  quads = new Int32Array(256);
  /** Where the objects are, each in the space of another. */
  numbers = new Float64Array(ROW * 256);
  readonly above: (Place | null)[] = [];
  /** There are rows without a quad. */
  hasOthers: boolean = false;

  /** Answers the new row. */
  add(place: Place): int {
    const row = this.count++;
    if (row === this.news.length) this.grow();
    this.places[row] = place;
    this.news[row] = 0;
    this.forgetQuad(row);
    return row;
  }

  /** Other images may go with the object. */
  forgetQuad(row: int): void {
    this.quads[row] = 0;
    this.hasOthers = true;
  }

  /** Holds on to none of the objects. */
  clear(): void {
    for (let row = 0; row < this.count; row++) this.places[row] = this.above[row] = null;
    this.firstTicket += this.count;
    this.count = 0;
  }

  private grow(): void {
    const { news, quads, numbers } = this;
    (this.news = new Uint8Array(2 * news.length)).set(news);
    this.newsOfFour = new Int32Array(this.news.buffer);
    (this.quads = new Int32Array(2 * quads.length)).set(quads);
    (this.numbers = new Float64Array(2 * numbers.length)).set(numbers);
  }

  setMatrix(row: int, { a, b, c, d, tx, ty }: Matrix): void {
    const { numbers } = this;
    const at = ROW * row;
    numbers[at + X] = tx;
    numbers[at + Y] = ty;
    numbers[at + AXES] = a;
    numbers[at + AXES + 1] = b;
    numbers[at + AXES + 2] = c;
    numbers[at + AXES + 3] = d;
    this.news[row]! &= ~UNTURNED;
  }

  getMatrix(row: int, out: Matrix): void {
    this.turn(row);
    const { numbers } = this;
    const at = ROW * row;
    out.a = numbers[at + AXES]!;
    out.b = numbers[at + AXES + 1]!;
    out.c = numbers[at + AXES + 2]!;
    out.d = numbers[at + AXES + 3]!;
    out.tx = numbers[at + X]!;
    out.ty = numbers[at + Y]!;
  }

  /** Brings the axes up to date. */
  turn(row: int): void {
    if (!(this.news[row]! & UNTURNED)) return;
    turn(this.numbers, ROW * row, this.numbers, ROW * row + AXES);
    this.news[row]! &= ~UNTURNED;
  }

  /** After a picture of everything as it is. */
  forgetNews(): void {
    const { newsOfFour: words } = this;
    const end = (this.count + 3) >> 2;
    for (let i = 0; i < end; i++) words[i]! &= (UNTURNED | STILL) * 0x01010101;
  }

  /** Moves the images of all objects with news. Answers how many there were; -1 when one of them must look different. */
  move(pages: readonly QuadPage[], gpu: WContext3D): int {
    // Written out, with all lists at hand: calls would take as long as the rest.
    const { count, news, quads, numbers, above } = this;
    const scaleX = 2 / gpu.backBufferWidth;
    const scaleY = -2 / gpu.backBufferHeight;
    let number = -1;
    let page = pages[0]!;
    let { shapes, ways } = page;
    let { values } = page.positions;
    // From the space in which the objects stand to the GPU's, from -1 to 1 and upward. Neighbours mostly stand in the same one.
    let host: Place | null = null;
    let ma = scaleX;
    let mb = 0;
    let mc = 0;
    let md = scaleY;
    let mx = -1;
    let my = 1;
    let moved = 0;
    for (let row = 0; row < count; row++) {
      let quad = quads[row]!;
      if (quad === 0) continue;
      const changes = news[row]!;
      if ((changes & NEWS) === 0) {
        if (quad > 0) continue;
        return -1;
      }
      if (quad < 0) quad = -quad;
      if (quad >> PAGE_BITS !== number) {
        number = quad >> PAGE_BITS;
        page = pages[number]!;
        page.positions.allChanged();
        ({ shapes, ways } = page);
        ({ values } = page.positions);
      }
      if (above[row] !== host) {
        host = above[row]!;
        const { render } = host.update();
        ma = render.a * scaleX;
        mb = render.b * scaleY;
        mc = render.c * scaleX;
        md = render.d * scaleY;
        mx = render.tx * scaleX - 1;
        my = render.ty * scaleY + 1;
      }

      // Where the object is.
      let i = ROW * row;
      const lx = numbers[i + X]!;
      const ly = numbers[i + Y]!;
      let local = numbers;
      i += AXES;
      if (changes & UNTURNED) {
        turn(numbers, i - AXES, axes, 0);
        local = axes;
        i = 0;
      }
      const la = local[i]!;
      const lb = local[i + 1]!;
      const lc = local[i + 2]!;
      const ld = local[i + 3]!;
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
      let left = x * a + y * c + lx * ma + ly * mc + mx;
      let top = x * b + y * d + lx * mb + ly * md + my;
      const way = ways[at]!;
      if (way !== 0) {
        // In pixels.
        const pa = qa / scaleX;
        const pb = qb / scaleY;
        const pc = qc / scaleX;
        const pd = qd / scaleY;
        if (way & SIZED && !page.isOfSize(at, pa, pb, pc, pd)) return -1;
        if (way & ALIGNED) {
          left = align((left + 1) / scaleX, pa, pc) * scaleX - 1;
          top = align((top - 1) / scaleY, pb, pd) * scaleY + 1;
        }
      }

      i = 8 * at;
      values[i] = left;
      values[i + 1] = top;
      values[i + 2] = left + qa;
      values[i + 3] = top + qb;
      values[i + 4] = left + qa + qc;
      values[i + 5] = top + qb + qd;
      values[i + 6] = left + qc;
      values[i + 7] = top + qd;
      moved++;
    }
    return moved;
  }
}
