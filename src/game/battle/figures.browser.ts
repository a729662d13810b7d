import { expect, test } from 'vitest';
import '../../display/cache/bitmapCache';
import '../../display/cache/contentCache';
import { TreePicture } from '../../display/stage/TreePicture';
import { current } from '../../kernel/current';
import { frame } from '../../render2d/frame';
import { openDrawing, watchScreen } from '../../render2d/testing';
import { pixelsOf } from '../../testing/picture';
import { startBattle } from '../testing/startBattle';

/** What a fight looks like now and then. With `isWoken` every frame is prepared as if things had done more than move. */
function watch(webGL: 1 | 2, isWoken: boolean): Uint8ClampedArray[] {
  const { ctx, canvas, close } = openDrawing(webGL, 700, 470, { batchLevel: 3 });
  const battle = startBattle(0, { isSeen: !isWoken });
  battle.bSys.bgMgr.createBackground(2, 1);
  for (let i = 0; i < 24; i++)
    battle.unit(i % 2 ? 'ally' : 'enemy', 80 + 24 * i, 1 + ((i >> 1) % 8)).setHealthAdjust(1000);
  const picture = new TreePicture();
  const screen = watchScreen(ctx.context.__gl);
  const pictures = Array.from({ length: 8 }, () => {
    for (let i = 1; i <= 37; i++) {
      screen.isWatched = i === 37;
      battle.pass();
      ctx.frameNumber(++frame.number);
      ctx.batchStart();
      picture.update(ctx, current.stage!.__internal, 0xffebdbf5);
    }
    return pixelsOf(canvas).data;
  });
  // Those who fight on would use up chances of the next battle.
  battle.mGF.isPaused = true;
  close();
  return pictures;
}

test.for([1, 2] as const)('figures that only move look as if they were drawn anew: WebGL %i', webGL => {
  const expected = watch(webGL, true);
  const seen = watch(webGL, false);
  const wrong = seen.map((picture, i) => picture.filter((value, j) => Math.abs(value - expected[i]![j]!) > 8).length);
  expect(Math.max(...wrong)).toBeLessThan(100);
});
