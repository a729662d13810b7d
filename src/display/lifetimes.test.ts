/*
 * Checks how long display objects hold on to things and when they let go: caches, the use counts
 * of movies, places in the broadcast lists, mask links and the states of a morph shape; a last
 * test covers clips without a timeline. Each test gets a new stage, but the frame clock, the use
 * counts and the broadcast lists are shared and outlast a test, so entries left behind can show up
 * in a later one.
 */
import { afterEach, beforeEach, describe, expect, test } from 'vitest';
import { Event } from '../events/Event';
import { closure } from '../kernel/class';
import { SystemBitmapData } from '../render2d/bitmap/SystemBitmapData';
import { frame } from '../render2d/frame';
import { collectUntil } from '../testing/garbage';
import { clearUnused } from './cache/clearUnused';
import { DisplayObject } from './DisplayObject';
import { DisplayObjectInternal } from './internal/DisplayObjectInternal';
import { MorphShape } from './MorphShape';
import { MovieClip } from './MovieClip';
import { Shape } from './Shape';
import { Sprite } from './Sprite';
import { box, makeStage, type TestStage } from './testing/tree';

let page: TestStage;
beforeEach(() => {
  page = makeStage();
});
// `lifetime` changes both values, which would otherwise carry over into the next test.
afterEach(() => void Object.assign(frame, { number: 0, rate: 60 }));

/** In how many frames after its last use a cache is freed. */
function lifetime(object: DisplayObject): int {
  // This rate makes the limits recognisable in the results: 42 is 2 × 21 frames, and 210 is 10 ×
  // 21.
  frame.rate = 21;
  const cache = (object.__internal._cache = new SystemBitmapData(SystemBitmapData.DISPLAY, 4, 4));
  DisplayObject.__addCachedObject(object);
  cache._usedInFrame = frame.number;
  // The loop ends only when the cache is freed. An age of 1 means that the first clearing after
  // the last use took it.
  for (let age = 1; ; age++) {
    frame.number++;
    clearUnused();
    if (!object.__internal._cache) return age;
  }
}

test('caches outlive their last use by the length of their animation, within limits', () => {
  const sprite = new Sprite();
  expect(lifetime(sprite)).toBe(1);
  page.stage.addChild(sprite);
  // On the stage, the length of the animation counts between two and ten seconds' worth of frames:
  // 100 stands as it is, while 1000 is cut to 210. Off the stage the cache went after a single
  // frame.
  expect(lifetime(sprite)).toBe(42);
  sprite.__internal._concatenatedTotalFrames = 100;
  expect(lifetime(sprite)).toBe(100);
  sprite.__internal._concatenatedTotalFrames = 1000;
  expect(lifetime(sprite)).toBe(210);
  expect(DisplayObject.sCachedObjects.has(sprite)).toBe(false);
});

test('each object keeps its movie in use once, until it is unloaded', () => {
  const usage = DisplayObjectInternal.sSWFUidUsage;
  const child = new Sprite();
  const parent = box(new Sprite(), child);
  for (const { __internal } of [child, parent]) {
    __internal.__swfUID = 7;
    __internal.__updateReferenceCount();
    // The second call must not count the object again: the two objects give 2, not 4.
    __internal.__updateReferenceCount();
  }
  expect(usage[7]).toBe(2);
  child.addEventListener(Event.ENTER_FRAME, () => {});
  // Stopping on behalf of movie 8 leaves the count of movie 7 alone, yet the child's broadcast
  // listener goes all the same.
  parent.__stopAllMovieClips(true, 8);
  expect(usage[7]).toBe(2);
  expect(DisplayObject.sBroadcastEvents.get(Event.ENTER_FRAME)).toEqual([]);
  parent.__stopAllMovieClips(true, 7);
  expect(usage[7]).toBe(0);
  // A count that is already 0 does not become negative.
  DisplayObjectInternal.__countUsage(7, -1);
  expect(usage[7]).toBe(0);
});

test('an object hears a broadcast as long as it has listeners for it, ahead of those with a lower priority', () => {
  const heard = (): unknown[] =>
    DisplayObject.sBroadcastEvents.get(Event.ENTER_FRAME)!.map(record => record.getListener());
  const [a, b] = [new Sprite(), new Sprite()];
  const listeners = [() => {}, () => {}];
  // The list holds objects, not their single listeners: `a` appears once for its two, and `b`
  // stands first through its priority of 5 although it was added later.
  for (const listener of listeners) a!.addEventListener(Event.ENTER_FRAME, listener);
  b!.addEventListener(Event.ENTER_FRAME, listeners[0]!, false, 5);
  expect(heard()).toEqual([b, a]);
  a!.removeEventListener(Event.ENTER_FRAME, listeners[0]!);
  expect(heard()).toEqual([b, a]);
  a!.removeEventListener(Event.ENTER_FRAME, listeners[1]!);
  b!.removeEventListeners();
  expect(heard()).toEqual([]);
});

test('an object hears no broadcast any more when all that listened to it weakly are gone', async () => {
  const level = new Sprite();
  // Nothing else here refers to the sprite behind this listener, so it can be collected.
  level.addEventListener(Event.ENTER_FRAME, closure(new Sprite(), 'toString'), false, 0, true);
  // The list is fetched once and then watched, so it has to be emptied in place; a new list in the
  // map would go unnoticed.
  const heard = DisplayObject.sBroadcastEvents.get(Event.ENTER_FRAME)!;
  expect(heard).toHaveLength(1);
  await collectUntil(() => expect(heard).toEqual([]));
  expect(level.hasEventListener(Event.ENTER_FRAME)).toBe(false);
});

describe('masks', () => {
  // Each pair holds the object's own mask first, then the object that it masks.
  const links = (...objects: Sprite[]): unknown[] =>
    objects.map(({ __internal }) => [__internal.__mask, __internal.__maskedObject]);

  test('an object masks one other at most, and none while it has a mask itself', () => {
    const [a, b, mask] = [new Sprite(), new Sprite(), new Sprite()] as [Sprite, Sprite, Sprite];
    a.mask = mask;
    // This takes the mask away from `a`, whose own link must be cleared along with it.
    b.mask = mask;
    expect(links(a, b, mask)).toEqual([
      [null, null],
      [mask, null],
      [null, b],
    ]);
    // On getting a mask itself, `mask` stops masking `b`, so both ends of that link become null.
    mask.mask = a;
    expect(links(a, b, mask)).toEqual([
      [null, mask],
      [null, null],
      [a, null],
    ]);
    a.mask = a;
    a.mask = null;
    expect(links(a)).toEqual([[null, null]]);
  });

  test('code that puts an object on top of masked ones gets it masked too, unless it has a mask of its own', () => {
    const layer = new Sprite();
    layer.__internal.__maskingLayer = 1;
    const masked = new Sprite();
    const parent = box(new Sprite(), layer, masked);
    expect(masked.__internal.__mask).toBe(layer);
    const own = new Sprite();
    own.mask = new Sprite();
    parent.addChild(own);
    expect(own.__internal.__mask).toBe(own.mask);
    // Taken by code, the layer masks nothing else any more.
    own.mask = layer;
    expect(masked.__internal.__mask).toBeNull();
    // Even when asked for directly, the layer does not return to the masked object while `own`
    // uses it.
    masked.__internal.__setMaskInternal(layer);
    expect(masked.__internal.__mask).toBeNull();
  });

  test('a mask above what it masks does not draw for ever', () => {
    const child = new Sprite();
    const parent = box(new Sprite(), child);
    page.stage.addChild(parent);
    // The child lies inside its own mask, so drawing the mask leads back to the child. That
    // `page.frame()` returns at all is the whole check.
    child.mask = parent;
    child.__internal._cacheNeed = false;
    page.frame();
  });
});

test('a morph shape shows one state at a time', () => {
  const morph = new MorphShape();
  page.stage.addChild(morph);
  const [a, b] = [new Shape(), new Shape()] as [Shape, Shape];
  for (const { graphics } of [a, b]) expect(graphics).toBeDefined();
  morph.__internal.__shapeStates = new Map([
    [0, a],
    [0.5, b],
  ]);
  // The total is set before any state shows, so it has to reach `a` when that comes in; the
  // lifetime measured below depends on it.
  morph.__concatTotalFrames(60);
  morph.__setRatio(0);
  expect([a.stage, a.__internal.__renderParent]).toEqual([page.stage, morph]);
  morph.__setRatio(0.5);
  // No state belongs to 0.7, so the one for 0.5 stays, and the current ratio with it.
  morph.__setRatio(0.7);
  expect(morph.__internal.__currentRatio).toBe(0.5);
  expect([a.stage, a.__internal.__renderParent, b.stage]).toEqual([null, null, page.stage]);
  // When the animation comes round again, what was drawn for the ratio is still there.
  expect(lifetime(a)).toBeGreaterThan(60);
  page.stage.removeChild(morph);
  expect(b.stage).toBeNull();
});

test('a clip without a timeline has one frame and no labels', () => {
  const clip = new MovieClip();
  // Frame 3 and the string '2' both lie beyond the single frame, and neither throws. A text that
  // is no number, or a fraction such as 2.5, is looked up as a label and fails.
  clip.gotoAndPlay(3);
  clip.gotoAndStop('2');
  for (const label of ['intro', 2.5]) expect(() => clip.gotoAndStop(label)).toThrow(`Frame label ${label} not found.`);
  expect(clip.scenes[0]).toMatchObject({ name: null, numFrames: 1, labels: [] });
});
