/** Each bit is guessed from what has followed the same last bytes before: the last none, one, two … of them. More of them count for more. */
const orders = Int32Array.of(0, 1, 2, 3, 4, 6);
const weights = orders.map(order => (order + 1) ** 2);
const SLOT_BITS = 18;

/** How often a 0 and a 1 have followed the same bytes. */
export type Memory = Uint8Array;
export const newMemory = (): Memory => new Uint8Array(orders.length * (2 << SLOT_BITS));

/**
 * Goes through so many bytes bit by bit, and learns from them. `code` gets the share of ones to expect, and answers the bit. Both ways have to
 * expect the same in all browsers: whoever changes anything here makes what is packed unreadable.
 */
function learn(length: number, seen: Memory, code: (share: number) => number): Uint8Array {
  const bytes = new Uint8Array(length);
  const hashes = new Int32Array(orders.length);
  const slots = new Int32Array(orders.length);
  for (let i = 0; i < length; i++) {
    for (let j = 0; j < orders.length; j++) {
      hashes[j] = 0;
      for (let k = Math.max(i - orders[j]!, 0); k < i; k++)
        hashes[j] = Math.imul(hashes[j]! + bytes[k]! + 1, 0x2f0b4c47);
    }
    // A 1, and the bits of the byte so far.
    let begun = 1;
    while (begun < 256) {
      let zeros = 1;
      let ones = 1;
      for (let j = 0; j < orders.length; j++) {
        const hash = Math.imul(hashes[j]! + begun, 0x9e3779b1) >>> (32 - SLOT_BITS);
        const slot = (slots[j] = 2 * ((j << SLOT_BITS) + hash));
        zeros += seen[slot]! * weights[j]!;
        ones += seen[slot + 1]! * weights[j]!;
      }
      const bit = code(ones / (zeros + ones));
      for (let j = 0; j < orders.length; j++) {
        const same = slots[j]! + bit;
        const other = slots[j]! + 1 - bit;
        if (seen[same]! < 255) seen[same]!++;
        // What no longer holds is soon forgotten.
        if (seen[other]! > 2) seen[other] = (seen[other]! >> 1) + 1;
      }
      begun = begun * 2 + bit;
    }
    bytes[i] = begun;
  }
  return bytes;
}

/** What is packed is a number between 0 and 1. Each bit narrows the range in which it lies, an expected one by little. Its ends have 32 bits. */
class Range {
  private low = 0;
  private high = 0xffffffff;

  /** If the number lies up to here, the next bit is a 1. */
  middle(share: number): number {
    return this.low + Math.floor((this.high - this.low) * share);
  }

  /** Calls back with each byte that both ends have in common by then. */
  narrow(middle: number, bit: number, onByte: (byte: number) => void): void {
    if (bit) this.high = middle;
    else this.low = middle + 1;
    while (this.low >>> 24 === this.high >>> 24) {
      onByte(this.high >>> 24);
      this.low = (this.low << 8) >>> 0;
      this.high = ((this.high << 8) | 255) >>> 0;
    }
  }

  /** Ends a number that lies between the ends. */
  get lastByte(): number {
    return this.high >>> 24;
  }
}

/**
 * Makes a few thousand bytes as short as it can: to about three quarters of what a browser's own packing does, and at once. With a memory of
 * similar bytes they get much shorter. It learns these too, and `unpack` needs it as it was before.
 */
export function pack(bytes: Uint8Array, memory = newMemory()): Uint8Array {
  const packed: number[] = [];
  const range = new Range();
  let at = 0;
  learn(bytes.length, memory, share => {
    const bit = (bytes[at >> 3]! >> (7 - (at & 7))) & 1;
    at++;
    range.narrow(range.middle(share), bit, byte => packed.push(byte));
    return bit;
  });
  return Uint8Array.from([...packed, range.lastByte]);
}

export function unpack(packed: Uint8Array, length: number, memory = newMemory()): Uint8Array {
  const range = new Range();
  let at = 0;
  let place = 0;
  const shift = (): void => void (place = ((place << 8) | (packed[at++] ?? 0)) >>> 0);
  for (let i = 0; i < 4; i++) shift();
  return learn(length, memory, share => {
    const middle = range.middle(share);
    const bit = place <= middle ? 1 : 0;
    range.narrow(middle, bit, shift);
    return bit;
  });
}
