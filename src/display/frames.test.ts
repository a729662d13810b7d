/*
 * Builds small trees of sprites and bitmaps, draws them frame by frame and compares what reached
 * the recording canvas with what should be visible. `page.frame()` tells whether anything had to
 * be drawn, and `page.ctx.drawn` holds the images with their positions. Most tests go the same
 * way: draw once so that the tree settles, change something, then expect one drawn frame followed
 * by idle ones. A long random run checks the same promise against a simple model of the tree, and
 * the last test measures memory while nothing moves.
 */
import { beforeEach, describe, expect, test } from 'vitest';
import { Random } from '../core/utils/Random';
import { allocated } from '../testing/bench';
import type { Bitmap } from './Bitmap';
import type { DisplayObjectContainer } from './DisplayObjectContainer';
import { Sprite } from './Sprite';
import { box, forest, makeStage, picture, type TestStage } from './testing/tree';

let page: TestStage;
beforeEach(() => {
  page = makeStage();
});

/** The bitmaps of the last frame by their widths, in order. */
const drawn = (): int[] => page.ctx.drawn.map(({ bitmap }) => bitmap._width);

describe('a frame is drawn when something changes, and only then', () => {
  let bitmap: Bitmap;
  let holder: Sprite;
  // The widths 10 and 20 identify the two pictures in `drawn()`. The second, idle frame matters:
  // it shows that the tree has settled, so a later `true` can only come from the change under
  // test.
  beforeEach(() => {
    bitmap = picture(10, 10, { x: 50, y: 50 });
    holder = box(new Sprite(), bitmap, picture(20, 20));
    page.stage.addChild(box(new Sprite(), holder));
    expect(page.frame()).toBe(true);
    expect(drawn()).toEqual([10, 20]);
    expect(page.frame()).toBe(false);
  });

  // Each row holds a title, the change and the widths expected afterwards in drawing order. The
  // changes must be functions, since the table is built before `beforeEach` has filled `bitmap`
  // and `holder`.
  const changes: [string, () => void, int[]][] = [
    ['moving', () => (bitmap.x = 51), [10, 20]],
    ['moving far out of sight in one step', () => (bitmap.x = 5000), [20]],
    ['moving the parent of everything out of sight', () => (holder.x = -5000), []],
    ['hiding', () => (bitmap.visible = false), [20]],
    ['hiding by alpha', () => (bitmap.alpha = 0.01), [20]],
    ['half transparent', () => (bitmap.alpha = 0.5), [10, 20]],
    ['removing the last thing on the stage', () => page.stage.removeChildren(), []],
    ['another order', () => holder.swapChildrenAt(0, 1), [20, 10]],
    ['no bitmap', () => (bitmap.bitmapData = null), [20]],
    ['changed pixels', () => bitmap.bitmapData!.setPixel(0, 0, 1), [10, 20]],
    ['a disposed bitmap', () => bitmap.bitmapData!.dispose(), [20]],
    ['a blend mode that needs a layer around it', () => (bitmap.blendMode = 'erase'), [20]],
  ];
  // Two idle frames are asked for after the drawn one, so a redraw that comes a frame late fails
  // as well.
  test.each(changes)('%s', (_, change, images) => {
    change();
    expect(page.frame()).toBe(true);
    expect(drawn()).toEqual(images);
    expect(page.frame()).toBe(false);
    expect(page.frame()).toBe(false);
  });

  test('what is changed while hidden shows when it is back', () => {
    holder.visible = false;
    // Uses up the redraw that the hiding itself causes. The `false` below then speaks for the move
    // alone.
    page.frame();
    bitmap.x = 60;
    expect(page.frame()).toBe(false);
    holder.visible = true;
    expect(page.frame()).toBe(true);
    expect(page.ctx.drawn[0]).toMatchObject({ x: 60, y: 50 });
  });
});

// Both bitmaps share one data object but sit at different depths. One frame has to serve both: if
// either noticed the new pixels late, the second frame would be drawn too.
test('two bitmaps that show the same pixels are both drawn when those change', () => {
  const first = picture(10, 10);
  const second = picture(10, 10, { x: 20 });
  second.bitmapData = first.bitmapData;
  page.stage.addChild(first);
  page.stage.addChild(box(new Sprite(), second));
  page.frame();
  first.bitmapData!.setPixel(0, 0, 1);
  expect(page.frame()).toBe(true);
  expect(page.frame()).toBe(false);
});

// The counter goes up by one in a frame with a new matrix, stops at 2, and goes down by one in a
// frame without. Three moves and two still frames therefore give 1, 2, 2, 1, 0. The two frames
// drawn beforehand let the effect of adding the bitmap wear off.
test('an object counts as animated from the second frame in a row in which its matrix changes', () => {
  const bitmap = picture(10, 10);
  page.stage.addChild(bitmap);
  page.frame();
  page.frame();
  const counters = [1, 1, 1, 0, 0].map(step => {
    bitmap.x += step;
    page.frame();
    return bitmap.__internal.__matrixAnim;
  });
  expect(counters).toEqual([1, 2, 2, 1, 0]);
});

test('whatever changes, the canvas shows the tree as it is', () => {
  // A fixed seed repeats the same run, so the step number in a failure message leads back to the
  // same state.
  Random.seed(3);
  const pick = <T>(list: readonly T[]): T => list[Random.value(list.length)]!;
  // Widths run from 10 to 39 without repeats, so a width names the pixels even after bitmaps have
  // swapped their data.
  const pictures = Array.from({ length: 30 }, (_, i) => picture(10 + i, 10));
  const data = pictures.map(({ bitmapData }) => bitmapData!);
  const sprites = Array.from({ length: 15 }, () => new Sprite());
  const objects = [...pictures, ...sprites];
  // Values around the edges of the 700 by 470 view: at 695 five columns remain visible, while at
  // -20 a picture of width 20 is just out and one of width 21 shows a single column.
  const places = [-5000, -20, 0, 50, 300, 695, 5000];
  const changes: (() => void)[] = [
    () => (pick(objects).x = pick(places)),
    () => (pick(objects).y = pick(places) / 2),
    () => (pick(objects).visible = Random.value(3) > 0),
    () => (pick(objects).alpha = Random.value(3) / 2),
    () => (pick(pictures).bitmapData = Random.value(4) ? pick(data) : null),
    () => pick(objects).parent?.removeChildAt(0),
    () => {
      const [parent, child] = [Random.value(3) ? pick(sprites) : page.stage, pick(objects)];
      // A sprite must not be put into itself or its own descendants. Bitmaps have no `contains`,
      // so the optional call gives undefined and they are added without this test.
      if (!(child as Sprite).contains?.(parent)) parent.addChildAt(child, Random.value(3));
    },
  ];

  /** What can be seen below a container, as a fresh look at it tells. */
  function look(parent: DisplayObjectContainer, x: number, y: number): string[] {
    // Adding up positions is enough here because no change in this test scales or rotates.
    return Array.from({ length: parent.numChildren }, (_, i) => parent.getChildAt(i)!).flatMap(child => {
      if (!child.visible || child.alpha === 0) return [];
      const [left, top] = [x + child.x, y + child.y];
      if (child instanceof Sprite) return look(child, left, top);
      const width = (child as Bitmap).bitmapData?.width ?? 0;
      const isSeen = width > 0 && left < 700 && left + width > 0 && top < 470 && top + 10 > 0;
      return isSeen ? [`${width} at ${left}, ${top}`] : [];
    });
  }

  let canvas: string[] = [];
  for (let step = 0; step < 20_000; step++) {
    pick(changes)();
    // Two of three steps go on without a frame, so several changes pile up and must be handled
    // together.
    if (Random.value(3)) continue;
    // When no frame is drawn, the old list stays and must still match the tree. That is how a
    // missed redraw is caught.
    if (page.frame()) canvas = page.ctx.drawn.map(({ bitmap, x, y }) => `${bitmap._width} at ${x}, ${y}`);
    expect(canvas, `step ${step}`).toEqual(look(page.stage, 0, 0));
  }
});

test('a tree that stands still allocates nothing', () => {
  // Recording would itself allocate for each image and spoil the measurement.
  page.ctx.isRecording = false;
  page.stage.addChild(forest(5, 5));
  // Warms up first, so that what is allocated only in early frames is not counted.
  for (let i = 0; i < 300; i++) page.frame();
  // 16 bytes for each object would come to 62,000.
  expect(allocated(() => page.frame(), 20)).toBeLessThan(10_000);
});
