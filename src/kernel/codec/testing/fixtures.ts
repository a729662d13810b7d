/** For tests, fuzzing and benchmarks: both forms of the codec module, and small files that other programs made. */
import wasm from '../../../../codec/built/codec.wasm?bytes';
import fallback from '../../../../codec/built/fallback.js?bytes';
import { seeded } from '../../../testing/seeded';
import { scriptForm, webAssemblyForm } from '../forms';
import type { Form } from '../Instance';

export const forms: Record<string, () => Form | Promise<Form>> = {
  WebAssembly: () => webAssemblyForm(wasm()),
  fallback: () => {
    // oxlint-disable-next-line typescript/no-implied-eval -- the page loads it as a script
    const define = new Function(`${new TextDecoder().decode(fallback())}; return codecFallback;`) as () => any;
    return scriptForm(define());
  },
};

const files = import.meta.glob<() => Uint8Array<ArrayBuffer>>('../../../../codec/fixtures/*', {
  query: '?bytes',
  import: 'default',
  eager: true,
});

export const fixtures = Object.fromEntries(
  Object.entries(files).map(([path, bytes]) => [path.slice(path.lastIndexOf('/') + 1), bytes()]),
);

/** Data as files have it: noise, runs and repeated words. */
export function mixedBytes(length: number, seed = 1): Uint8Array<ArrayBuffer> {
  const random = seeded(seed);
  const bytes = new Uint8Array(length);
  for (let at = 0; at < length;) {
    const end = Math.min(length, at + 1 + Math.floor(random() * 300));
    const kind = random();
    if (kind < 0.3) while (at < end) bytes[at++] = random() * 256;
    else if (kind < 0.6 || at < 5000) bytes.fill(random() * 256, at, (at = end));
    else {
      const from = at - 5000 + Math.floor(random() * 4000);
      bytes.copyWithin(at, from, from + end - at);
      at = end;
    }
  }
  return bytes;
}

/** A VP6 key frame of 2 × 1 macroblocks: a header, and random data that decodes to a picture of many shades. */
export const videoFrame = mixedVideoFrame();
function mixedVideoFrame(): Uint8Array<ArrayBuffer> {
  const random = seeded(7);
  return new Uint8Array(200).map((_, i) => [0x10, 0, 0, 100, 1, 2, 1, 2][i] ?? random() * 256);
}

/** An FLV file that shows the frame three times, 40 ms apart. */
export const videoFile = ((): Uint8Array<ArrayBuffer> => {
  const size = videoFrame.length + 2;
  const header = [0x46, 0x4c, 0x56, 1, 1, 0, 0, 0, 9, 0, 0, 0, 0];
  const tag = (timeMs: number): number[] => [9, 0, 0, size, 0, 0, timeMs, 0, 0, 0, 0, 0x14, 0x42, ...videoFrame];
  return Uint8Array.from([...header, ...[0, 40, 80].flatMap(timeMs => [...tag(timeMs), 0, 0, 0, size + 11])]);
})();
