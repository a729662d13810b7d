import { ByteArray } from '../../core/utils/ByteArray';

const START = 0xd8;
const END = 0xd9;

/** The first and the last byte that lie between the marks of a JPEG stream, of which old movies have some to spare. */
function inside(stream: Uint8Array): Uint8Array {
  const isMark = (at: number): boolean => stream[at] === 0xff && (stream[at + 1] === START || stream[at + 1] === END);
  let start = 0;
  let end = stream.length;
  while (isMark(start)) start += 2;
  while (end - 2 >= start && isMark(end - 2)) end -= 2;
  return stream.subarray(start, end);
}

/** One JPEG file of the tables that a movie's pictures share and what is the picture's own. */
export function joinTables(tables: ByteArray, picture: ByteArray): ByteArray {
  const joined = new ByteArray();
  joined.__write(Uint8Array.of(0xff, START));
  joined.__write(inside(tables.__data()));
  joined.__write(inside(picture.__data()));
  joined.__write(Uint8Array.of(0xff, END));
  return joined;
}
