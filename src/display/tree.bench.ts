import { expect, test } from 'vitest';
import { compare } from '../testing/bench';
import type { Bitmap } from './Bitmap';
import { forest, makeStage } from './testing/tree';

// 4,920 objects, nested five deep: 3,125 … pictures in sprites.
test('a frame costs what moves', () => {
  const page = makeStage();
  page.ctx.isRecording = false;
  const pictures: Bitmap[] = [];
  page.stage.addChild(forest(5, 5, pictures));
  const few = pictures.filter((_, i) => i % 31 === 0).slice(0, 100);
  let step = 0;
  const move = (objects: Bitmap[]): void => {
    step = 1 - step;
    for (let i = 0; i < objects.length; i++) objects[i]!.y = step;
  };
  const ratios = compare('a frame of 5,000 objects', {
    'all move': () => (move(pictures), page.frame()),
    '100 move': () => (move(few), page.frame()),
    'none moves': () => page.frame(),
  });
  expect(ratios['100 move']).toBeLessThan(0.1);
});
