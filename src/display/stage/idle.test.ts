/*
 * Runs a frame loop over a tree that stands still, with a context whose methods are emptied, and
 * checks that its frames neither present anything nor allocate memory.
 */
import { expect, test } from 'vitest';
import { scheduler } from '../../kernel/scheduler';
import { allocated } from '../../testing/bench';
import type { Stage } from '../Stage';
import { forest, makeStage } from '../testing/tree';
import { FrameLoop } from './FrameLoop';
import { exitTimelines } from './timelines';

test('while nothing changes, a frame draws nothing and allocates nothing', () => {
  const { stage: root, ctx } = makeStage();
  let presents = 0;
  const none = (): void => {};
  Object.assign(ctx, { batchStart: none, frameNumber: none, frameRate: none, present: () => presents++ });
  const stage = root as Stage;
  const loop = new FrameLoop(stage);
  Object.assign(stage, { __ctx: ctx, __layout: { update: none }, __hasStage3Ds: () => false });
  Object.assign(stage, { __enterInternal: (flag: int) => loop.enter(flag), __exitInternal: exitTimelines });
  loop.pacer.setRate(60, 0);
  stage.addChild(forest(5, 4));
  stage.addEventListener('enterFrame', none);
  scheduler.manual();

  let now = 0;
  // A step of 17 ms is a little longer than a frame at a rate of 60, which takes 16.7.
  const frame = (): void => loop.run((now += 17));
  for (let i = 0; i < 100; i++) frame();
  // One present for the new tree and one owed after it. The remaining frames are quiet and let
  // pools and lists fill before memory is measured.
  expect(presents).toBe(2);
  // Times are fractions, which take a few bytes each.
  expect(allocated(frame)).toBeLessThan(200);
  expect(presents).toBe(2);
});
