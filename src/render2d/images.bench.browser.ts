import { expect, test } from 'vitest';
import { cdp } from 'vitest/browser';
import { ColorTransform } from '../core/geom/ColorTransform';
import { openDrawing, paint, type TestContext } from './testing';

/**
 * A frame of moving, turning images, half of them tinted, against a bare loop that computes the same matrices and writes the
 * same vertices into one array. Only the ratio holds on other machines.
 */
const WIDTH = 700;
const HEIGHT = 470;
const SOURCES = 32;
const SIDE = 32;

// Most lie outside the canvas, or a machine without a GPU would fill pixels for minutes.
const x0 = (i: int): number => (i * 7919) % (8 * WIDTH);
const y0 = (i: int): number => (i * 104729) % (8 * HEIGHT);

/**
 * Milliseconds that the script takes for a frame and for the yardstick, in turns: medians. The clock is coarse, so short
 * frames are timed by the dozen. The GPU is waited for outside.
 */
function scriptTimes(frame: () => void, finish: () => void, yardstick: () => void, times: int): [number, number] {
  const time = (run: () => void): number => {
    const start = performance.now();
    for (let i = 0; i < times; i++) run();
    return (performance.now() - start) / times;
  };
  const pairs = Array.from({ length: 81 }, () => {
    const pair = [time(frame), time(yardstick)];
    finish();
    return pair;
  }).slice(20);
  const median = (column: 0 | 1): number => pairs.map(pair => pair[column]!).sort((a, b) => a - b)[30]!;
  return [median(0), median(1)];
}

function bareLoop(count: int): () => void {
  const vertexes = new Float32Array(count * 4 * 13);
  let time = 0;
  return () => {
    time++;
    for (let i = 0, at = 0; i < count; i++) {
      const angle = (i + time) * 0.01;
      const cos = Math.cos(angle);
      const sin = Math.sin(angle);
      const a = (cos * SIDE * 2) / WIDTH;
      const b = (-sin * SIDE * 2) / HEIGHT;
      const c = (-sin * SIDE * 2) / WIDTH;
      const d = (-cos * SIDE * 2) / HEIGHT;
      const tx = (2 * (x0(i) + time)) / WIDTH - 1;
      const ty = 1 - (2 * (y0(i) + time)) / HEIGHT;
      const u = (i % SOURCES) / SOURCES;
      const alpha = i & 1 ? 0.5 : 1;
      for (let corner = 0; corner < 4; corner++) {
        const right = corner === 1 || corner === 2 ? 1 : 0;
        const down = corner >> 1;
        vertexes[at++] = tx + right * a + down * c;
        vertexes[at++] = ty + right * b + down * d;
        vertexes[at++] = u + right / SOURCES;
        vertexes[at++] = down / SOURCES;
        vertexes[at++] = alpha;
        vertexes[at++] = 1;
        vertexes[at++] = 1;
        vertexes[at++] = alpha;
        vertexes[at++] = 0;
        vertexes[at++] = 0;
        vertexes[at++] = 0;
        vertexes[at++] = 0;
        vertexes[at++] = 1;
      }
    }
  };
}

function images({ ctx, draw }: TestContext, count: int): () => void {
  const sources = Array.from({ length: SOURCES }, (_, n) =>
    paint(SIDE, SIDE, () => (0xff000000 | (n * 0x070503)) >>> 0),
  );
  const tint = new ColorTransform(0.5, 1, 1, 0.5);
  let time = 0;
  const scene = (): void => {
    time++;
    for (let i = 0; i < count; i++) {
      const angle = (i + time) * 0.01;
      const cos = Math.cos(angle);
      const sin = Math.sin(angle);
      ctx.save().setTransform(cos, sin, -sin, cos, x0(i) + time, y0(i) + time);
      if (i & 1) ctx.colorTransform(tint);
      ctx.drawImage(sources[i % SOURCES]!, false, true);
      ctx.restore();
    }
  };
  return () => draw(scene);
}

/** Bytes that a frame allocates, counted by the engine's sampling profiler, whether they were collected or not. */
async function allocatedBytes(frame: () => void, frames = 50): Promise<number> {
  const session = cdp() as unknown as { send(method: string, parameters?: object): Promise<any> };
  await session.send('HeapProfiler.startSampling', {
    samplingInterval: 256,
    includeObjectsCollectedByMajorGC: true,
    includeObjectsCollectedByMinorGC: true,
  });
  for (let i = 0; i < frames; i++) frame();
  const { profile } = await session.send('HeapProfiler.stopSampling');
  return profile.samples.reduce((sum: number, { size }: { size: number }) => sum + size, 0) / frames;
}

test.each([2, 1] as const)('images on WebGL %i', async version => {
  const drawing = openDrawing(version, WIDTH, HEIGHT, { batchLevel: 2 });
  const { ctx } = drawing;
  const gl = ctx.context.__gl;
  const finish = (): void => gl.readPixels(0, 0, 1, 1, gl.RGBA, gl.UNSIGNED_BYTE, new Uint8Array(4));
  const lines = [`WebGL ${version}       images  script ms   × bare loop  draw calls  bytes a frame`];
  for (const count of [1000, 10000, 50000]) {
    const frame = images(drawing, count);
    frame();
    const [time, yardstick] = scriptTimes(frame, finish, bareLoop(count), Math.ceil(12000 / count));
    const calls = ctx.__render2D.__drawBatchCount + ctx.__render2D.__drawSingleCount;
    // Frames allocate while the engine compiles them anew, which may fall into one of the two.
    const bytes = Math.min(await allocatedBytes(frame), await allocatedBytes(frame));
    lines.push(
      [count, time.toFixed(2), (time / yardstick).toFixed(1), calls, Math.round(bytes)]
        .map(v => String(v).padStart(12))
        .join(''),
    );
    expect(calls).toBeLessThanOrEqual(Math.ceil(count / 16383));
    // A few numbers on the way to the GPU, however many images there are.
    expect(bytes).toBeLessThan(1000);
  }
  console.log(lines.join('\n'));
});
