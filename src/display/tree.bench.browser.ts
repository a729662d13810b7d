import { expect, test } from 'vitest';
import { openDrawing, paint } from '../render2d/testing';
import './cache/bitmapCache';
import { Bitmap } from './Bitmap';
import './cache/contentCache';
import type { DisplayObject } from './DisplayObject';
import { Sprite } from './Sprite';
import { TreePicture } from './stage/TreePicture';
import { makeStage } from './testing/tree';

/**
 * The same with everything that a frame takes but the GPU, on 4,800 pictures in 400 sprites, five levels deep: made by code, or
 * as movies make them, where sprites that nothing has changed are drawn as one picture.
 */
test.each(['code', 'movies'])('a whole frame of %s costs what moves', maker => {
  function scene(): { root: Sprite; objects: DisplayObject[]; pictures: DisplayObject[] } {
    const objects: DisplayObject[] = [];
    const pictures: DisplayObject[] = [];
    const grow = (counts: readonly int[]): Sprite => {
      const sprite = new Sprite();
      const [count, ...rest] = counts;
      for (let i = 0; i < count!; i++) {
        const source = sources[(objects.length + i) % 16]!;
        const child = rest.length ? grow(rest) : new Bitmap(source);
        Object.assign(child, { x: i * (rest.length + 4), y: i * 3 });
        if (!rest.length) pictures.push(child);
        objects.push(child);
        sprite.addChild(child);
        child.__internal.__static = 1;
      }
      const type = pictures.length % 16;
      if (!rest.length && maker === 'movies')
        Object.assign(sprite.__internal, { __swfUID: 1, __swfTagUID: type, __static: 1, __staticContent: 1 });
      return sprite;
    };
    return { root: grow([4, 5, 5, 4, 12]), objects, pictures };
  }

  const { stage } = makeStage();
  const { ctx } = openDrawing(2, 700, 470, { batchLevel: 3 });
  // They belong to the context in which they are made.
  const sources = Array.from({ length: 16 }, (_, i) => paint(16, 16, (x, y) => 0xff000000 | (i << 20) | (x << 8) | y));
  const screen = new TreePicture();
  const gl = ctx.context.__gl;
  const pixel = new Uint8Array(4);
  let frames = 0;
  function frame(): void {
    ctx.batchStart();
    ctx.frameNumber(1000 + ++frames);
    screen.drawsOwed = 1;
    screen.update(ctx, stage.__internal, 0xffffffff);
  }

  /** Milliseconds of a frame in which the objects move. */
  function time(pick: (made: ReturnType<typeof scene>) => DisplayObject[]): number {
    stage.removeChildren();
    const made = scene();
    stage.addChild(made.root);
    const moved = pick(made);
    frame();
    expect(ctx.__render2D.__drawImageCount).toBeGreaterThanOrEqual(maker === 'code' ? 4800 : 400);
    // Clocks of browsers are coarse, and once a second more is done: so whole seconds, and the median of them.
    const seconds = Array.from({ length: 15 }, () => {
      let spent = 0;
      for (let i = 0; i < 60; i++) {
        const start = performance.now();
        for (const object of moved) object.y += i & 1 ? 1 : -1;
        frame();
        spent += performance.now() - start;
        // Now and then, or frames would come to wait for the GPU.
        if (i % 6 === 5) gl.readPixels(0, 0, 1, 1, gl.RGBA, gl.UNSIGNED_BYTE, pixel);
      }
      return spent / 60;
    });
    return seconds.sort((a, b) => a - b)[7]!;
  }
  const all = time(({ objects }) => objects);
  const few = time(({ pictures }) => pictures.filter((_, i) => i % 48 === 0));
  const together = time(({ pictures }) => pictures.slice(0, 100));
  console.log(
    `${maker}: all move ${all.toFixed(2)} ms, 100 scattered ${(few / all).toFixed(3)} ×, 100 together ${(together / all).toFixed(3)} ×`,
  );
  // About 0.08 and 0.05; the rest is for what else the machine does.
  expect(few / all).toBeLessThan(0.15);
  expect(together / all).toBeLessThan(0.1);
});
