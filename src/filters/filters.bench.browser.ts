/*
 * Measures what glows cost: a hundred small discs are drawn with and without a `GlowFilter`, on
 * both WebGL versions, and a table of passes and milliseconds is printed. `run` builds a fresh
 * stage for a case, draws some frames unmeasured, then times the others and returns the draws of
 * the last one. The first run sets the yardstick for the later ones, so it has to be the one
 * without a filter. Times are just printed; what is asserted is that glows on standing objects add
 * no draws.
 */
import { expect, test } from 'vitest';
import '../display/cache/bitmapCache';
import '../display/cache/contentCache';
import { Bitmap } from '../display/Bitmap';
import { TreePicture } from '../display/stage/TreePicture';
import { makeStage } from '../display/testing/tree';
import { current } from '../kernel/current';
import type { BitmapData } from '../render2d/bitmap/BitmapData';
import { frame } from '../render2d/frame';
import { openDrawing, paint } from '../render2d/testing';
import { GlowFilter } from './GlowFilter';

const COUNT = 100;
const FRAMES = 30;

/**
 * A frame of moving objects, whose glows stay as they are or grow and shrink, and one of objects that stand still below something that
 * doesn't, against the same objects without filter.
 */
test.each([2, 1] as const)('glows on WebGL %i', version => {
  const drawing = openDrawing(version, 700, 470, { batchLevel: 2 });
  const { ctx } = drawing;
  const gl = ctx.context.__gl;
  const disc = (): BitmapData => paint(32, 32, (x, y) => (Math.hypot(x - 16, y - 16) < 15 ? 0xff4080c0 : 0));
  let yardstick = 0;
  const lines = [`WebGL ${version}             passes   ms a frame   × without`];
  const run = (name: string, isMoving: boolean, glowAt: ((time: int) => GlowFilter) | null): number => {
    const { stage } = makeStage();
    // The test's stage brings a context that draws nothing.
    current.context = ctx;
    const objects = Array.from({ length: COUNT }, (_, i) =>
      Object.assign(new Bitmap(disc()), { x: (i % 14) * 48, y: Math.floor(i / 14) * 56 }),
    );
    for (const object of objects) stage.addChild(object);
    const lively = stage.addChild(new Bitmap(disc()));
    const screen = new TreePicture();
    const draws: int[] = [];
    let time = 0;
    const show = (): void => {
      time++;
      ctx.frameNumber(frame.number + 1);
      // One object changes in each frame, so that there is something to draw even where the
      // hundred stand still.
      lively.alpha = time & 1 ? 0.5 : 1;
      for (const object of objects) {
        if (isMoving) object.x += time & 1 ? 1 : -1;
        // Moving objects get a new filter in each frame, standing ones just in the first.
        if (glowAt && (isMoving || time === 1)) object.filters = [glowAt(time)];
      }
      ctx.batchStart();
      screen.update(ctx, stage.__internal, 0xffffffff);
      draws.push(ctx.__render2D.__drawBatchCount + ctx.__render2D.__drawSingleCount);
    };
    for (let i = 0; i < 5; i++) show();
    // Reading a pixel waits until the GPU has done what was queued, so that the clock measures the
    // drawing and not just the calls.
    const finish = (): void => gl.readPixels(0, 0, 1, 1, gl.RGBA, gl.UNSIGNED_BYTE, new Uint8Array(4));
    finish();
    const start = performance.now();
    for (let i = 0; i < FRAMES; i++) show();
    finish();
    const ms = (performance.now() - start) / FRAMES;
    yardstick ||= ms;
    const passes = draws.pop()!;
    lines.push(
      name.padEnd(18) + [passes, ms.toFixed(2), (ms / yardstick).toFixed(1)].map(v => String(v).padStart(12)).join(''),
    );
    return passes;
  };
  run('moving', true, null);
  run('with a glow', true, () => new GlowFilter());
  run('with a new glow', true, time => new GlowFilter(0xff0000, 1, 6 + (time % 5), 6));
  const still = run('standing', false, null);
  expect(run('with a glow', false, () => new GlowFilter())).toBe(still);
  console.log(lines.join('\n'));
});
