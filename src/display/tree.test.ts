/*
 * Checks how the display tree behaves for code that uses it: the order of children and the errors
 * that guard it, the events that tell of a new parent or stage, and the conversion of positions,
 * sizes and bounds. In the cases on order the sprites have one-letter names, so the list of
 * children reads as a string. Where events matter, `listen` writes them into a log that is
 * compared as a whole, so a missing, doubled or misplaced event fails the test. A new stage for
 * each test keeps children and matrices from carrying over.
 */
import { beforeEach, describe, expect, test } from 'vitest';
import { Point } from '../core/geom/Point';
import { Rectangle } from '../core/geom/Rectangle';
import { Event } from '../events/Event';
import { BitmapData } from '../render2d/bitmap/BitmapData';
import { Bitmap } from './Bitmap';
import { DisplayObject } from './DisplayObject';
import { DisplayObjectContainer } from './DisplayObjectContainer';
import { DIRTY_TRANSFORM } from './internal/bits';
import { Sprite } from './Sprite';
import { box, makeStage, type TestStage } from './testing/tree';

let page: TestStage;
beforeEach(() => {
  page = makeStage();
});

const stageEvents = [Event.ADDED, Event.REMOVED, Event.ADDED_TO_STAGE, Event.REMOVED_FROM_STAGE];

/** Writes down the events that reach an object as their target. */
function listen(object: DisplayObject, log: string[], name = ''): void {
  // Some of these events also pass an object's ancestors, so without the comparison of targets a
  // parent would log what happens to its children.
  for (const type of stageEvents)
    object.addEventListener(type, (event: Event) => event.target === object && log.push(`${name}${type}`));
}

const named = (name: string): Sprite => Object.assign(new Sprite(), { name });
const names = (parent: DisplayObjectContainer): string =>
  Array.from({ length: parent.numChildren }, (_, i) => parent.getChildAt(i)!.name).join('');

describe('children', () => {
  // Each case starts from the children a, b and c; the string is their order afterwards, from
  // index 0 up. For `addChildAt(c, 1)`, c leaves index 2 and goes in before b, which gives acb.
  // The end 3 in `removeChildren(1, 3)` equals the number of children and is still accepted.
  const cases: [string, (p: Sprite, [a, b, c]: Sprite[]) => void, string][] = [
    ['addChild moves a child to the top', (p, [a]) => p.addChild(a!), 'bca'],
    ['addChildAt puts one down between others', (p, [, , c]) => p.addChildAt(c!, 1), 'acb'],
    ['an index beyond the end counts as the end', p => p.addChildAt(named('x'), 99), 'abcx'],
    ['a negative index counts as 0', p => p.addChildAt(named('x'), -5), 'xabc'],
    ['setChildIndex shifts the others', (p, [, , c]) => p.setChildIndex(c!, 0), 'cab'],
    ['swapChildren', (p, [a, , c]) => p.swapChildren(a!, c!), 'cba'],
    ['swapping with a stranger does nothing', (p, [a]) => p.swapChildren(a!, named('x')), 'abc'],
    ['removeChildren takes a range', p => p.removeChildren(1, 3), 'a'],
    ['removeChildren from beyond the end', p => p.removeChildren(5), 'abc'],
    ['removing a stranger', p => p.removeChild(named('x')), 'abc'],
  ];
  test.each(cases)('%s', (_, edit, order) => {
    const children = ['a', 'b', 'c'].map(named);
    const parent = box(new Sprite(), ...children);
    edit(parent, children);
    expect(names(parent)).toBe(order);
  });

  test('refuses what would make the tree endless, before any change', () => {
    const inner = named('inner');
    const outer = box(named('outer'), box(named('middle'), inner));
    // `middle` lies between the two, so a look at the direct parent would not find the circle: the
    // check has to climb further up.
    expect(() => inner.addChild(outer)).toThrow(expect.objectContaining({ errorID: 2150 }));
    expect(() => inner.addChild(inner)).toThrow(expect.objectContaining({ errorID: 2024 }));
    expect(names(outer)).toBe('middle');
    expect(() => outer.removeChildren(0, 5)).toThrow(expect.objectContaining({ errorID: 2006 }));
    expect(() => outer.addChild(null as never)).toThrow('Parameter child must be non-null.');
  });

  test('events tell of each change of parent and stage once', () => {
    const log: string[] = [];
    const child = named('c');
    const parent = box(named('p'), child);
    listen(parent, log, 'p ');
    listen(child, log, 'c ');
    page.stage.addChild(parent);
    // `splice(0)` empties the log as it reads it, so the next step sees its own events. The child
    // hears no `added`, because its parent stays the same and just the stage is new.
    expect(log.splice(0)).toEqual(['p added', 'p addedToStage', 'c addedToStage']);
    // `parent` already sits at index 0 of the stage, so the new sprite is at index 1. Moving the
    // child there keeps it on the same stage, hence no stage events.
    const other = box(page.stage, named('q')).getChildAt(1) as Sprite;
    other.addChild(child);
    expect(log.splice(0)).toEqual(['c removed', 'c added']);
    // This parent is not on the stage, and word of the lost stage comes last, after `added`.
    new Sprite().addChild(child);
    expect(log).toEqual(['c removed', 'c added', 'c removedFromStage']);
    expect(child.stage).toBeNull();
  });

  test('an event of removal still passes the former ancestors', () => {
    const child = new Sprite();
    const parent = box(new Sprite(), child);
    page.stage.addChild(parent);
    const seen: unknown[] = [];
    // Reads the parent while the event runs: it is null by then, yet the event still arrives at
    // the stage.
    page.stage.addEventListener(Event.REMOVED, (event: Event) => seen.push(event.target, child.parent));
    parent.removeChild(child);
    expect(seen).toEqual([child, null]);
  });

  test('a listener that adds objects itself leaves the event alone', () => {
    const child = new Sprite();
    const targets: unknown[] = [];
    // Sends further events while the child's own is under way. If they overwrote it, the next
    // listener would read a wrong target or phase.
    child.addEventListener(Event.ADDED_TO_STAGE, () => child.addChild(new Sprite()));
    child.addEventListener(Event.ADDED_TO_STAGE, (event: Event) => targets.push(event.target, event.eventPhase));
    page.stage.addChild(child);
    expect(targets).toEqual([child, 2]);
  });

  test('an object that was placed silently hears of its stage at the first call that is not', () => {
    const log: string[] = [];
    const child = new Sprite();
    listen(child, log);
    // The second round shows that a removal also resets what the child has been told.
    for (let round = 0; round < 2; round++) {
      page.stage.__addChildAt(child, 0, true, false);
      expect(child.stage).toBe(page.stage);
      // The first call brings the owed `addedToStage`; the second finds nothing new and must stay
      // silent.
      child.__broadcastSetStage(page.stage as never, false, false);
      child.__broadcastSetStage(page.stage as never, false, false);
      page.stage.removeChild(child);
    }
    const round = ['addedToStage', 'removed', 'removedFromStage'];
    expect(log).toEqual([...round, ...round]);
  });
});

describe('placement', () => {
  // One full turn at most is added or taken off: 190 - 360 = -170, but 900 - 360 = 540, which is
  // left as it is.
  test.each([
    [190, -170],
    [-190, 170],
    [900, 540],
    [NaN, 0],
  ])('rotation %d reads %d', (set, read) => {
    expect(Object.assign(new Sprite(), { rotation: set }).rotation).toBe(read);
  });

  test('what is not finite never reaches the matrix', () => {
    const sprite = new Sprite();
    for (const value of [NaN, Infinity, -Infinity]) {
      // Finite values come first, so the zeros for scale and rotation must stem from the next line
      // and not from the round before.
      Object.assign(sprite, { scaleX: 2, scaleY: 2, rotation: 3 });
      Object.assign(sprite, { scaleX: value, scaleY: value, rotation: value, x: value, y: value, width: value });
      expect(sprite.transform.matrix).toMatchObject({ a: 0, b: 0, d: 0, tx: 0, ty: 0 });
    }
  });

  test('width and height scale the object and keep the other size', () => {
    const bitmap = new Bitmap(new BitmapData(50, 20));
    const sprite = box(new Sprite(), bitmap);
    sprite.width = 40;
    expect([sprite.width, sprite.height]).toEqual([40, 20]);
    sprite.height = 10;
    expect([sprite.width, sprite.height]).toEqual([40, 10]);
    // On a turned object the horizontal scale still follows the width, as movies expect it.
    Object.assign(sprite, { scaleX: 1, scaleY: 1, rotation: 90, width: 40 });
    // Turned by 90 degrees, the 50 by 20 bitmap is 20 wide, so a width of 40 asks for the factor
    // 40 / 20 = 2. It goes into scaleX, although that now stretches the visible height.
    expect(sprite.scaleX).toBeCloseTo(2);
    expect(sprite.scaleY).toBeCloseTo(1);
    const empty = new Sprite();
    empty.width = 100;
    // An empty sprite is 0 wide, and 100 / 0 would be an infinite scale, so the scale stays.
    expect(empty.scaleX).toBe(1);
  });

  test('an object that the timeline placed upside down stays so when code scales it', () => {
    const sprite = new Sprite();
    sprite.__internal.transform._matrix.__setTo(1, 0, 0, -1, 0, 0);
    sprite.__internal.__applyTransform(1);
    // Each `*=` reads the scale and writes it back, so the flip must survive two round trips: -1 ×
    // 2 × 1.5 = -3.
    sprite.scaleY *= 2;
    sprite.scaleY *= 1.5;
    expect(sprite.__internal.transform._matrix.d).toBe(-3);
  });

  test('points go to the stage and back', () => {
    const inner = Object.assign(new Sprite(), { x: 10, y: 20, rotation: 90 });
    const outer = Object.assign(box(new Sprite(), inner), { x: 100, scaleX: 2, scaleY: 2 });
    page.stage.__internal.transform._matrix.__setTo(3, 0, 0, 3, 50, 0);
    // The matrix was written directly and not through a property, so the change has to be marked
    // by hand.
    page.stage.__setDirty(DIRTY_TRANSFORM);
    page.stage.addChild(outer);
    // The turn makes (5, 0) into (0, 5), the inner position (10, 25), the outer scale (20, 50) and
    // the outer x (120, 50). The stage's own scale of 3 and offset of 50 must not show.
    expect(inner.localToGlobal(new Point(5, 0))).toMatchObject({ x: 120, y: 50 });
    expect(inner.globalToLocal(new Point(120, 50))).toMatchObject({ x: 5, y: 0 });
    outer.x = 0;
    // The earlier conversion must not leave a stale result behind: without the offset of 100, x is
    // 20.
    expect(inner.localToGlobal(new Point(5, 0)).x).toBe(20);
  });

  test('bounds in other spaces, with a scroll rectangle', () => {
    const bitmap = new Bitmap(new BitmapData(400, 400));
    const sprite = Object.assign(box(new Sprite(), bitmap), { x: 10, y: 20 });
    page.stage.addChild(sprite);
    expect(sprite.getBounds(page.stage)).toMatchObject({ x: 10, y: 20, width: 400, height: 400 });
    sprite.scrollRect = new Rectangle(5, 5, 100, 50);
    // The corner of the scroll rectangle appears at the sprite's position, so its 5, 5 shows up
    // just in the sprite's own space, below.
    expect(sprite.getBounds(page.stage)).toMatchObject({ x: 10, y: 20, width: 100, height: 50 });
    expect(sprite.getBounds(sprite)).toMatchObject({ x: 5, y: 5, width: 100, height: 50 });
  });
});
