import { expect, test } from 'vitest';
import '../../display/cache/bitmapCache';
import '../../display/cache/contentCache';
import { clearUnused } from '../../display/cache/clearUnused';
import { TreePicture } from '../../display/stage/TreePicture';
import { codecReady } from '../../kernel/codec/start';
import { current } from '../../kernel/current';
import { frame } from '../../render2d/frame';
import { openDrawing } from '../../render2d/testing';
import type { MovieClip } from '../../swf/instance/MovieClip';
import { create } from '../symbols/create';
import { openGame } from '../testing/openGame';

const names = [
  'cover_mc',
  'save_mc',
  'select_mc',
  'worldmap_mc',
  'guild_mc',
  'battle_mc',
  'result_mc',
  'shop_mc',
  'formation_mc',
  'formation2_mc',
  'achievement_mc',
  'hero1_start_12',
  'hero2_story_opening_mc',
] as const;

/** Screens as phones show them first, when all their drawings are made, and from then on. */
test('screens', async () => {
  await codecReady();
  const drawing = openDrawing(2, 1400, 940, { batchLevel: 3 });
  const { ctx } = drawing;
  const gl = ctx.context.__gl;
  const { mGF } = openGame();
  current.stage!.scaleX = current.stage!.scaleY = 2;
  const screen = new TreePicture();
  /** With all that the GPU does. */
  const draw = (): number => {
    const start = performance.now();
    ctx.frameNumber(++frame.number);
    screen.drawsOwed = 1;
    ctx.batchStart();
    clearUnused();
    screen.update(ctx, current.stage!.__internal, 0xff000000);
    gl.readPixels(0, 0, 1, 1, gl.RGBA, gl.UNSIGNED_BYTE, new Uint8Array(4));
    return performance.now() - start;
  };
  draw();
  const lines = ['screen                  first ms  later ms  draw calls'];
  for (const name of names) {
    const shown = mGF.contMENU.addChild(create<MovieClip>(name));
    const first = draw();
    // What stands still for some frames becomes one picture.
    for (let i = 0; i < 5; i++) draw();
    const next = draw();
    const { __drawBatchCount: batches, __drawSingleCount: singles } = ctx.__render2D;
    lines.push(name.padEnd(22) + [first, next, batches + singles].map(n => n.toFixed(0).padStart(10)).join(''));
    expect.soft(batches + singles, name).toBeLessThan(15);
    mGF.contMENU.removeChild(shown);
  }
  console.log(lines.join('\n'));
});
