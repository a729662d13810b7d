import { ArgumentError, RangeError } from '../../kernel/errors';
import { as } from '../../kernel/types';

/** Bytes as two hex digits each. */
export const hex = (bytes: ArrayLike<number>): string =>
  Array.from(bytes, byte => (byte & 255).toString(16).padStart(2, '0')).join('');

const pair = (value: number): string => hex([value >> 8, value]);

const QUAD = String.raw`(\d+)\.(\d+)\.(\d+)\.(\d+)`;

/** "1.2.3.4:80" as the hex digits of its bytes and of its port. A port that is given holds over one in the text. */
export function inet_ptohex4(address: string, port: unknown = null): string {
  const text = as(address, String) ?? '';
  const end = port === null ? String.raw`:(\d+)` : '';
  const match = new RegExp(String.raw`\[${QUAD}\]${end}`).exec(text) ?? new RegExp(QUAD + end).exec(text);
  if (!match) throw new ArgumentError('Invalid address');
  return hex(match.slice(1, 5).map(Number)) + pair((port === null ? Number(match[5]) : (port as number)) | 0);
}

/** "[::1]:80" as the hex digits of its bytes and of its port, which must not be given twice. */
export function inet_ptohex6(address: string, port: unknown = null): string {
  const tokens = (as(address, String) ?? '').match(/::|:|[[\]]|\d+\.\d+\.\d+\.\d+|[\da-f]+/gi);
  if (!tokens) throw new ArgumentError();
  let givenPort = port;
  let head = '';
  let tail = '';
  let isClosed = false;
  let hasGap = false;
  let hasColon = false;
  for (const token of tokens) {
    if (token === ']') isClosed = true;
    else if (token === '[') continue;
    else if (token === '::') {
      if (hasGap) throw new RangeError();
      hasGap = hasColon = true;
    } else if (token === ':') hasColon = true;
    else if (isClosed) {
      if (givenPort) throw new ArgumentError();
      givenPort = token;
    } else if (token.includes('.')) {
      if (!hasColon || (!hasGap && head.length !== 24)) throw new ArgumentError();
      tail += hex(token.split('.').map(Number));
      isClosed = true;
    } else {
      const group = parseInt(token, 16);
      if (group > 0xffff) throw new RangeError();
      if (hasGap) tail += pair(group);
      else head += pair(group);
    }
  }
  if (!hasColon) throw new ArgumentError();
  if (head.length + tail.length > 32) throw new RangeError();
  if (givenPort === null) throw new ArgumentError();
  const number = (givenPort as number) | 0;
  if (number < 0 || number > 0xffff) throw new RangeError();
  return head.padEnd(32 - tail.length, '0') + tail + pair(number);
}
