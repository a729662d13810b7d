/**
 * Computes SHA-256 digests synchronously. The tables are derived from the first 64 primes once,
 * when the module loads, and are only read afterwards. A call pads a copy of its input to whole
 * blocks of 64 bytes, mixes one block after another into eight numbers and writes these out as 32
 * bytes.
 */
const primes: number[] = [];
for (let n = 2; primes.length < 64; n++) if (primes.every(prime => n % prime)) primes.push(n);

/** The first 32 bits behind the point. */
const fraction = (value: number): number => ((value % 1) * 2 ** 32) | 0;
const constants = primes.map(prime => fraction(Math.cbrt(prime)));
const initial = primes.slice(0, 8).map(prime => fraction(Math.sqrt(prime)));

const turn = (value: number, bits: number): number => (value >>> bits) | (value << (32 - bits));

/** The SHA-256 digest (FIPS 180-4). The browser's own comes later than its callers can wait. */
export function sha256(bytes: Uint8Array): Uint8Array {
  // Room for the input, the end mark of one byte and the length of eight, rounded up to 64: 55
  // bytes fit into one block, 56 need two.
  const blocks = new DataView(new ArrayBuffer(((bytes.length + 72) >> 6) << 6));
  new Uint8Array(blocks.buffer).set(bytes);
  blocks.setUint8(bytes.length, 0x80);
  // The length counts bits and takes 64 of them, high half first. Dividing the bytes by 2 ** 29
  // equals dividing the bits by 2 ** 32.
  blocks.setUint32(blocks.byteLength - 8, Math.floor(bytes.length / 2 ** 29));
  blocks.setUint32(blocks.byteLength - 4, bytes.length << 3);
  // A copy, because the rounds add to it and the next call needs the initial values again.
  const state = Int32Array.from(initial);
  const words = new Int32Array(64);
  for (let block = 0; block < blocks.byteLength; block += 64) {
    let [a, b, c, d, e, f, g, h] = state as unknown as [number, number, number, number, number, number, number, number];
    for (let i = 0; i < 64; i++) {
      if (i < 16) words[i] = blocks.getInt32(block + 4 * i);
      else {
        const [near, far] = [words[i - 2]!, words[i - 15]!];
        // The sum may exceed 32 bits, and storing it in an Int32Array wraps it as the algorithm
        // asks.
        words[i] =
          (turn(near, 17) ^ turn(near, 19) ^ (near >>> 10)) +
          words[i - 7]! +
          (turn(far, 7) ^ turn(far, 18) ^ (far >>> 3)) +
          words[i - 16]!;
      }
      const first = h + (turn(e, 6) ^ turn(e, 11) ^ turn(e, 25)) + ((e & f) ^ (~e & g)) + constants[i]! + words[i]!;
      const second = (turn(a, 2) ^ turn(a, 13) ^ turn(a, 22)) + ((a & b) ^ (a & c) ^ (b & c));
      [a, b, c, d, e, f, g, h] = [(first + second) | 0, a, b, c, (d + first) | 0, e, f, g];
    }
    [a, b, c, d, e, f, g, h].forEach((value, i) => (state[i]! += value));
  }
  const digest = new DataView(new ArrayBuffer(32));
  state.forEach((value, i) => digest.setInt32(4 * i, value));
  return new Uint8Array(digest.buffer);
}
