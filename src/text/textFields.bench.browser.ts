import { beforeAll, expect, test } from 'vitest';
import '../display/cache/bitmapCache';
import '../display/cache/contentCache';
import { TreePicture } from '../display/stage/TreePicture';
import { makeStage } from '../display/testing/tree';
import { openDrawing } from '../render2d/testing';
import { loadDeviceFonts } from './testing/fonts';
import { TextField } from './TextField';

const [WIDTH, HEIGHT, COUNT] = [700, 470, 200];
const x = (i: int): int => (i % 10) * 70;
const y = (i: int): int => Math.floor(i / 10) * 23;

beforeAll(loadDeviceFonts);

/** Script time of a frame of 200 text fields, against a canvas on which the page's own text engine writes the same numbers. */
test('text fields that change, and that stand still', () => {
  const { stage } = makeStage();
  const { ctx } = openDrawing(2, WIDTH, HEIGHT, { batchLevel: 3 });
  const fields = Array.from({ length: COUNT }, (_, i) =>
    stage.addChild(Object.assign(new TextField(), { x: x(i), y: y(i), width: 68, height: 20 })),
  );
  const canvas = Object.assign(document.createElement('canvas'), { width: WIDTH, height: HEIGHT });
  const page = canvas.getContext('2d')!;
  page.font = '12px sans-serif';
  const screen = new TreePicture();
  let frames = 0;
  const number = (i: int): string => `${10000 + ((frames * 31 + i * 7919) % 90000)}`;
  const draw = (): void => {
    ctx.batchStart();
    ctx.frameNumber(1000 + frames);
    screen.drawsOwed = 1;
    screen.update(ctx, stage.__internal, 0xffffffff);
  };

  const gl = ctx.context.__gl;
  const time = (run: () => void): number => {
    const rounds = Array.from({ length: 12 }, () => {
      const start = performance.now();
      for (let i = 0; i < 20; i++, frames++) run();
      const spent = (performance.now() - start) / 20;
      gl.readPixels(0, 0, 1, 1, gl.RGBA, gl.UNSIGNED_BYTE, new Uint8Array(4));
      return spent;
    });
    return rounds.sort((a, b) => a - b)[6]!;
  };
  const yardstick = time(() => {
    page.clearRect(0, 0, WIDTH, HEIGHT);
    for (let i = 0; i < COUNT; i++) page.fillText(number(i), x(i), y(i) + 14);
  });
  const changing = time(() => {
    fields.forEach((field, i) => (field.text = number(i)));
    draw();
  });
  const calls = ctx.__render2D.__drawBatchCount + ctx.__render2D.__drawSingleCount;
  const standing = time(draw);
  const times = { fillText: yardstick, changing, standing };
  for (const [name, ms] of Object.entries(times))
    console.log(`${name.padEnd(9)} ${ms.toFixed(3)} ms  ${(ms / yardstick).toFixed(2)} ×`);
  expect(changing).toBeLessThan(4 * yardstick);
  expect(standing).toBeLessThan(changing / 10);
  // All glyphs stand in one atlas.
  expect(calls).toBe(1);
});
