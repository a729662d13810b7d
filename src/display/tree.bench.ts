import { expect, test } from 'vitest';
import { compare } from '../testing/bench';
import type { DisplayObject } from './DisplayObject';
import { DisplayObjectContainer } from './DisplayObjectContainer';
import { forest, makeStage } from './testing/tree';

// What the tree itself costs: finding changes, placing objects and deciding what can be seen. tree.bench.browser.ts measures whole
// frames, in which the renderer also keeps the images of what stands still.
test('a frame costs what moves', () => {
  const page = makeStage();
  page.stage.__internal.__draw = () => {};
  const objects: DisplayObject[] = [];
  const collect = (parent: DisplayObjectContainer): void => {
    for (let i = 0; i < parent.numChildren; i++) {
      const child = parent.getChildAt(i)!;
      objects.push(child);
      if (child instanceof DisplayObjectContainer) collect(child);
    }
  };
  page.stage.addChild(forest(5, 5));
  page.stage.addChild(forest(4, 5));
  collect(page.stage);
  expect(objects.length).toBeGreaterThan(5000);
  const pictures = objects.filter(object => !(object instanceof DisplayObjectContainer));
  const few = Array.from({ length: 100 }, (_, i) => pictures[i * 41]!);

  let place = 0;
  const move = (moved: DisplayObject[]): void => {
    place = 1 - place;
    for (let i = 0; i < moved.length; i++) moved[i]!.y = place;
  };
  const ratios = compare('first pass over 5,270 objects', {
    'all move': () => (move(objects), page.frame()),
    '100 move': () => (move(few), page.frame()),
    'none moves': () => page.frame(),
  });
  expect(ratios['100 move']).toBeLessThan(0.1);
});
