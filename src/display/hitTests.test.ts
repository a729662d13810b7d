/*
 * Checks what a point finds in a tree: the chain of mouse targets, the objects under a point, the
 * edges of bitmaps and the overlap of two objects. Each test starts with a new stage, and `box`
 * puts children into a parent, later ones above earlier ones. Targets are compared by name, which
 * makes the expected results short strings. The drag test works differently: it moves a pointer by
 * hand and calls the static update of `Sprite` in place of frames.
 */
import { beforeEach, describe, expect, test } from 'vitest';
import { Point } from '../core/geom/Point';
import { Rectangle } from '../core/geom/Rectangle';
import type { DisplayObject } from './DisplayObject';
import type { DisplayObjectContainer } from './DisplayObjectContainer';
import { Sprite } from './Sprite';
import { box, makeStage, picture } from './testing/tree';

let stage: DisplayObjectContainer;
beforeEach(() => {
  ({ stage } = makeStage());
});

/**
 * `Object.assign` assigns property by property, so setters such as those for masks or hit areas
 * run as they would in ordinary code. The same object comes back with its type kept.
 */
const named = <T extends DisplayObject>(name: string, object: T, more: Partial<T> = {}): T =>
  Object.assign(object, { name }, more);
const pic = (name: string, x = 0, size = 10) => named(name, picture(size, size), { x });

/** The targets that the mouse would find at a point, from the outermost in. */
function targetsAt(x: number, y = 5): string {
  // The call fills `hits` and puts each container before the targets found in it. An object
  // without a name prints as `stage`, so whatever else a scene may hit needs a name.
  const hits: DisplayObject[] = [];
  stage.__internal.__hitTest(x, y, true, hits, true, stage.__internal);
  return hits.map(({ name }) => name ?? 'stage').join(' ');
}

describe('the mouse finds', () => {
  // Each row holds a title, a builder and the expected targets. Builders run inside the test, so
  // no object is shared between scenes. Pictures start at x 0 unless told otherwise and are 10
  // wide, so the tested point (5, 5) lies in them.
  const scenes: [string, () => DisplayObject[], string][] = [
    ['a sprite through its picture', () => [box(named('a', new Sprite()), pic('p'))], 'stage a'],
    [
      'the upper of two',
      () => [box(named('a', new Sprite()), pic('p')), box(named('b', new Sprite()), pic('p'))],
      'stage b',
    ],
    ['a sprite under a mere picture', () => [box(named('a', new Sprite()), pic('p')), pic('cover')], 'stage a'],
    [
      'what lies under one that lets the mouse through',
      () => [
        box(named('a', new Sprite()), pic('p')),
        box(named('b', new Sprite(), { mouseEnabled: false, mouseChildren: false }), pic('p')),
      ],
      'stage a',
    ],
    [
      'the container in place of its children',
      () => [box(named('a', new Sprite(), { mouseChildren: false }), box(named('b', new Sprite()), pic('p')))],
      'stage a',
    ],
    [
      'the children of one that lets the mouse through',
      () => [box(named('a', new Sprite(), { mouseEnabled: false }), box(named('b', new Sprite()), pic('p')))],
      'stage b',
    ],
    ['nothing that is hidden', () => [box(named('a', new Sprite(), { visible: false }), pic('p'))], ''],
    [
      'nothing outside a scroll rectangle',
      () => [box(named('a', new Sprite(), { scrollRect: new Rectangle(0, 0, 4, 4) }), pic('p'))],
      '',
    ],
    [
      'what a mask leaves, and no mask',
      () => {
        const masked = box(named('a', new Sprite()), pic('p', 0, 50));
        // The mask lies above the masked sprite and covers the point as well, yet it must not
        // become a target.
        const mask = box(named('m', new Sprite()), pic('q', 0, 8));
        masked.mask = mask;
        return [masked, mask];
      },
      'stage a',
    ],
    [
      'nothing where a mask covers nothing',
      () => {
        const masked = box(named('a', new Sprite()), pic('p', 0, 50));
        // This mask spans x from 20 to 30 and misses the point at 5, although the masked picture,
        // 50 wide, covers it.
        masked.mask = pic('m', 20);
        return [masked];
      },
      '',
    ],
    [
      'a sprite by its hidden hit area',
      () => {
        // Only the hidden area, 8 wide, covers the point; the visible picture begins at 50. The
        // hit can therefore come from the area alone, and it names the sprite that owns it.
        const area = box(named('h', new Sprite(), { visible: false }), pic('q', 0, 8));
        return [box(named('a', new Sprite(), { hitArea: area }), pic('p', 50), area)];
      },
      'stage a',
    ],
    [
      'no sprite with a hit area by its other children',
      () => {
        // The reverse of the scene before: the picture is under the point and the area is not.
        const area = box(named('h', new Sprite(), { visible: false }), pic('q', 50));
        return [box(named('a', new Sprite(), { hitArea: area }), pic('p'), area)];
      },
      '',
    ],
  ];
  test.each(scenes)('%s', (_, scene, targets) => {
    box(stage, ...scene());
    expect(targetsAt(5)).toBe(targets);
  });
});

test('a sprite is the hit area of one other at most', () => {
  const [a, b, area] = [new Sprite(), new Sprite(), new Sprite()];
  // The second assignment takes the area away from the first sprite, whose `hitArea` falls back to
  // null.
  a!.hitArea = area!;
  b!.hitArea = area!;
  expect([a!.hitArea, b!.hitArea]).toEqual([null, area]);
});

test('objects under a point come from the lowest up, without containers', () => {
  const inner = pic('b');
  box(stage, pic('a'), box(new Sprite(), inner), pic('far', 50));
  expect(stage.getObjectsUnderPoint(new Point(5, 5)).map(({ name }) => name)).toEqual(['a', 'b']);
  expect(inner.hitTestPoint(5, 5)).toBe(true);
  expect(inner.hitTestPoint(50, 5)).toBe(false);
});

// Horizontally a hit needs x above 0 and at most the width: for a width of 10, 0 misses, 0.1 and
// 10 hit, and 10.1 misses.
test('the edges of a bitmap: left and top are outside, right and bottom inside', () => {
  const bitmap = pic('a');
  const hits = [0, 0.1, 10, 10.1].map(x => bitmap.hitTestPoint(x, 5));
  expect(hits).toEqual([false, true, true, false]);
  // The region's size replaces that of the bitmap, but its position does not shift the picture.
  // The point (4, 20) is the inclusive corner of a 4 by 20 area that starts at 0, and lies outside
  // the full 10 by 10 picture.
  bitmap.region = new Rectangle(5, 5, 4, 20);
  expect(bitmap.hitTestPoint(4, 20)).toBe(true);
  expect(bitmap.getBounds(bitmap)).toMatchObject({ width: 4, height: 20 });
});

// At x 0 and 5 the two pictures overlap from the start, so the first `false` is due to the missing
// parents. Later the parents differ, and moving `b` to 11 leaves a gap of 1.
test('overlapping needs a parent on both sides', () => {
  const a = pic('a');
  const b = pic('b', 5);
  expect(a.hitTestObject(b)).toBe(false);
  box(stage, a, box(new Sprite(), b));
  expect(a.hitTestObject(b)).toBe(true);
  b.x = 11;
  expect(a.hitTestObject(b)).toBe(false);
});

test('a sprite follows the pointer and waits at its bounds until the pointer is back', () => {
  const pointer = new Point(500, 0);
  // The test keeps hold of this point, so changing `pointer.x` moves the mouse without events.
  Object.assign(stage, { __canvasMouse: pointer });
  const sprite = Object.assign(new Sprite(), { x: 95 });
  stage.addChild(sprite);
  // The negative width describes the range from 0 to 100. The sprite keeps its distance of -405
  // from the pointer: 510 gives 105 and 506 gives 101, both held at 100, and 496 gives 91. The
  // overshoot is not forgotten, so the sprite does not move back at the first step.
  sprite.startDrag(false, new Rectangle(100, 0, -100, 0));
  const places = [10, -4, -10].map(step => {
    pointer.x += step;
    Sprite.__updateDragObject(0);
    return sprite.x;
  });
  expect(places).toEqual([100, 100, 91]);
  // With `true` the sprite jumps to the pointer at once, and without a rectangle the earlier
  // bounds no longer hold.
  sprite.startDrag(true);
  expect(sprite.x).toBe(496);
  // Leaving the stage ends the drag. Coming back does not resume it, so the sprite stays at 496
  // though the pointer goes to 0.
  stage.removeChild(sprite);
  Sprite.__updateDragObject(0);
  stage.addChild(sprite);
  pointer.x = 0;
  Sprite.__updateDragObject(0);
  expect(sprite.x).toBe(496);
});
