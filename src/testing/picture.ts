/**
 * Compares what a browser test drew with a stored picture. A few pixels may differ, since graphics cards smooth edges
 * differently. `VITE_PICTURES=write npx vitest run --project browser FILE` stores new pictures; look at them before
 * committing.
 */
import { expect } from 'vitest';
import { commands } from 'vitest/browser';

interface Tolerance {
  /** How many pixels may differ. */
  mayDiffer?: number;
  /** By how much a channel may differ before its pixel counts. */
  channel?: number;
}

export interface Pixels {
  width: number;
  height: number;
  /** RGBA rows from the top. */
  data: Uint8ClampedArray<ArrayBuffer>;
}

/** What is on a canvas; of a WebGL canvas in the same task in which it was drawn. */
export function pixelsOf(source: HTMLCanvasElement): Pixels {
  const { width, height } = source;
  const context = canvas(width, height).getContext('2d')!;
  context.drawImage(source, 0, 0);
  return { width, height, data: context.getImageData(0, 0, width, height).data as Uint8ClampedArray<ArrayBuffer> };
}

/** `name` is a path from the project's root without its ending: "src/display/pictures/mask". */
export async function expectPicture(
  actual: Pixels | HTMLCanvasElement,
  name: string,
  tolerance?: Tolerance,
): Promise<void> {
  const pixels = actual instanceof HTMLCanvasElement ? pixelsOf(actual) : actual;
  const file = (ending: string): string => `${name}${ending}.png`;
  if (import.meta.env.VITE_PICTURES === 'write') return write(file(''), pixels);
  const expected = await read(file(''));
  if (!expected) {
    await write(file('.actual'), pixels);
    return expect.fail(`${name}.png is missing; what was drawn is in ${name}.actual.png`);
  }
  expect([pixels.width, pixels.height]).toEqual([expected.width, expected.height]);
  const { count, difference } = compare(pixels, expected, tolerance?.channel ?? 8);
  if (count <= (tolerance?.mayDiffer ?? 0)) return;
  await write(file('.actual'), pixels);
  await write(file('.difference'), difference);
  expect.fail(`${count} pixels differ from ${name}.png; see .actual.png and .difference.png beside it`);
}

function compare(a: Pixels, b: Pixels, channel: number): { count: number; difference: Pixels } {
  const data = new Uint8ClampedArray(a.data.length);
  let count = 0;
  for (let i = 0; i < data.length; i += 4) {
    let most = 0;
    for (let c = 0; c < 4; c++) most = Math.max(most, Math.abs(a.data[i + c]! - b.data[i + c]!));
    data.set(most > channel ? [255, 0, 0, 255] : [0, 0, 0, 40], i);
    if (most > channel) count++;
  }
  return { count, difference: { width: a.width, height: a.height, data } };
}

function canvas(width: number, height: number): HTMLCanvasElement {
  return Object.assign(document.createElement('canvas'), { width, height });
}

async function write(file: string, { width, height, data }: Pixels): Promise<void> {
  const picture = canvas(width, height);
  picture.getContext('2d')!.putImageData(new ImageData(data, width, height), 0, 0);
  await commands.writeFile(file, picture.toDataURL('image/png').split(',')[1]!, 'base64');
}

async function read(file: string): Promise<Pixels | null> {
  const content = await commands.readFile(file, 'base64').catch(() => null);
  if (content === null) return null;
  const image = new Image();
  image.src = `data:image/png;base64,${content}`;
  await image.decode();
  const picture = canvas(image.width, image.height);
  picture.getContext('2d')!.drawImage(image, 0, 0);
  return pixelsOf(picture);
}
