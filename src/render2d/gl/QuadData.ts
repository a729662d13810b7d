import { WContext3DBufferUsage } from '../../gpu/constants';
import type { WContext3D } from '../../gpu/WContext3D';
import type { WVertexBuffer3D } from '../../gpu/WVertexBuffer3D';

/** What 16-bit indices reach. */
export const MAX_QUADS = 16384;
/** Uploads begin and end at multiples of so many quads (2^6), so that few views of the values serve them all. */
export const VIEW_QUADS = 64;

/** Some of the values that the corners of all quads have, here and on the GPU. */
export class QuadData {
  readonly values: Float32Array;
  readonly buffer: WVertexBuffer3D;
  /** By where they begin and how long they are, each made when needed. */
  private readonly views: Float32Array[][] = [];
  // What the GPU has as it is here.
  private sentStart: int = 0;
  private sentEnd: int = 0;

  /** `size`: values a corner. */
  constructor(
    gpu: WContext3D,
    readonly size: int,
  ) {
    this.values = new Float32Array(4 * MAX_QUADS * size);
    this.buffer = gpu.createVertexBuffer(4 * MAX_QUADS, size, WContext3DBufferUsage.DYNAMIC_DRAW);
  }

  /** After the quad's values have been written. */
  changed(quad: int): void {
    if (quad >= this.sentStart && quad < this.sentEnd) this.sentEnd = 0;
  }

  allChanged(): void {
    this.sentEnd = 0;
  }

  /** The GPU need not hear of what is there already: coloured images mostly keep their colours. */
  write(quad: int, news: Float32Array): void {
    const { values } = this;
    const length = 4 * this.size;
    const start = quad * length;
    let i = 0;
    while (i < length && values[start + i] === news[i]) i++;
    if (i === length) return;
    for (; i < length; i++) values[start + i] = news[i]!;
    this.changed(quad);
  }

  copy(from: int, to: int): void {
    const length = 4 * this.size;
    this.values.copyWithin(to * length, from * length, (from + 1) * length);
    this.changed(to);
  }

  /** Makes the quads from `start` to before `end` the first ones on the GPU, unless they are. */
  send(start: int, end: int): void {
    if (start === this.sentStart && end <= this.sentEnd) return;
    // Integers all the way: this runs in every frame.
    const first = start >> 6;
    const last = (end + VIEW_QUADS - 1) >> 6;
    const length = 4 * VIEW_QUADS * this.size;
    const view = ((this.views[first] ??= [])[last] ??= this.values.subarray(first * length, last * length));
    this.buffer.uploadFromTypedArray(view);
    this.sentStart = start;
    this.sentEnd = last * VIEW_QUADS;
  }
}
