/** Unpacks zlib data without the codec module, which comes packed itself. */
export async function inflate(data: Uint8Array<ArrayBuffer>, length: int): Promise<Uint8Array<ArrayBuffer>> {
  if (typeof DecompressionStream === 'undefined') return inflateInScript(data, length);
  const { writable, readable } = new DecompressionStream('deflate');
  const writer = writable.getWriter();
  // Trouble shows on the other side, too.
  writer.write(data).catch(() => {});
  writer.close().catch(() => {});
  const result = new Uint8Array(length);
  const reader = readable.getReader();
  // Twice as fast as gathering the pieces with a `Response`.
  for (let size = 0; ;) {
    const { value } = await reader.read();
    if (!value) return result;
    result.set(value, size);
    size += value.length;
  }
}

/** The order in which a block gives the lengths of the codes for lengths. */
const lengthOrder = [16, 17, 18, 0, 8, 7, 9, 6, 10, 5, 11, 4, 12, 3, 13, 2, 14, 1, 15];

/** The least value that each symbol stands for, and how many bits more tell the rest: steps double every `perStep` symbols. */
function ranges(first: int, count: int, perStep: int): { base: int; extra: int }[] {
  let base = first;
  return Array.from({ length: count }, (_, symbol) => {
    const extra = Math.max(0, Math.floor(symbol / perStep) - 1);
    const range = { base, extra };
    base += 1 << extra;
    return range;
  });
}
const copyLengths = [...ranges(3, 28, 4), { base: 258, extra: 0 }];
const distances = ranges(1, 30, 2);

/** For every possible run of the next `bits` bits: the symbol whose code it begins with, and in the lowest 4 bits the code's length. */
interface Codes {
  bits: int;
  table: Uint16Array;
}

function readCodes(lengths: ArrayLike<int>): Codes {
  const bits = Math.max(1, ...Array.from(lengths));
  const table = new Uint16Array(1 << bits);
  let code = 0;
  for (let length = 1; length <= bits; length++, code <<= 1)
    for (let symbol = 0; symbol < lengths.length; symbol++) {
      if (lengths[symbol] !== length) continue;
      // Codes stand in the data from their highest bit on, everything else from the lowest.
      let reversed = 0;
      for (let bit = 0; bit < length; bit++) reversed |= ((code >> bit) & 1) << (length - 1 - bit);
      for (let at = reversed; at < table.length; at += 1 << length) table[at] = (symbol << 4) | length;
      code++;
    }
  return { bits, table };
}

const fixedLengths = new Uint8Array(288).fill(8).fill(9, 144, 256).fill(7, 256, 280);

/** For browsers that can't do it themselves. The data is known to be sound. */
export function inflateInScript(data: Uint8Array, length: int): Uint8Array<ArrayBuffer> {
  const result = new Uint8Array(length);
  let size = 0;
  // Two bytes say that this is zlib data.
  let next = 2;
  let held = 0;
  let heldBits = 0;
  const peek = (count: int): int => {
    for (; heldBits < count; heldBits += 8) held |= data[next++]! << heldBits;
    return held & ((1 << count) - 1);
  };
  const skip = (count: int): void => {
    held >>>= count;
    heldBits -= count;
  };
  const take = (count: int): int => {
    const value = peek(count);
    skip(count);
    return value;
  };
  const symbol = ({ bits, table }: Codes): int => {
    const entry = table[peek(bits)]!;
    skip(entry & 15);
    return entry >> 4;
  };
  const readLengths = (codes: Codes, count: int): Uint8Array => {
    const lengths = new Uint8Array(count);
    for (let at = 0; at < count;) {
      const value = symbol(codes);
      if (value < 16) lengths[at++] = value;
      else if (value === 16) lengths.fill(lengths[at - 1]!, at, (at += 3 + take(2)));
      else at += value === 17 ? 3 + take(3) : 11 + take(7);
    }
    return lengths;
  };

  for (let isLast = 0; !isLast;) {
    isLast = take(1);
    const kind = take(2);
    if (kind === 0) {
      // Whole bytes that are held already belong to the block.
      next -= heldBits >> 3;
      held = heldBits = 0;
      const end = next + 4 + (data[next]! | (data[next + 1]! << 8));
      result.set(data.subarray(next + 4, end), size);
      size += end - next - 4;
      next = end;
      continue;
    }
    let literals: Codes;
    let places: Codes;
    if (kind === 1) {
      literals = readCodes(fixedLengths);
      places = readCodes(new Uint8Array(30).fill(5));
    } else {
      const literalCount = 257 + take(5);
      const placeCount = 1 + take(5);
      const codeLengths = new Uint8Array(19);
      for (let i = 0, count = 4 + take(4); i < count; i++) codeLengths[lengthOrder[i]!] = take(3);
      const lengths = readLengths(readCodes(codeLengths), literalCount + placeCount);
      literals = readCodes(lengths.subarray(0, literalCount));
      places = readCodes(lengths.subarray(literalCount));
    }
    for (let value = symbol(literals); value !== 256; value = symbol(literals)) {
      if (value < 256) {
        result[size++] = value;
        continue;
      }
      const copied = copyLengths[value - 257]!;
      const end = size + copied.base + take(copied.extra);
      const distance = distances[symbol(places)]!;
      const back = distance.base + take(distance.extra);
      // Byte by byte: a copy may repeat what it has just written.
      for (; size < end; size++) result[size] = result[size - back]!;
    }
  }
  return result;
}
