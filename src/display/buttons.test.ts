/*
 * Drives a SimpleButton through mouse events, state changes and stage moves, and checks which
 * state is current, what gets drawn and where the button is hit. Mouse events go straight to the
 * button, while hit tests start at the stage's root. Every test gets a stage of its own, and those
 * that look at drawing run a frame first.
 */
import { beforeEach, describe, expect, test, vi } from 'vitest';
import { Event } from '../events/Event';
import { MouseEvent } from '../events/input/MouseEvent';
import type { DisplayObject } from './DisplayObject';
import { MovieClip } from './MovieClip';
import { SimpleButton } from './SimpleButton';
import { Sprite } from './Sprite';
import { box, makeStage, picture, type TestStage } from './testing/tree';

let page: TestStage;
beforeEach(() => {
  page = makeStage();
});

const named = (name: string, size = 10): DisplayObject => Object.assign(picture(size, size), { name });
/**
 * A falsy name becomes null and keeps its place, so the states after it still reach the right
 * constructor argument.
 */
const states = (...names: string[]): (DisplayObject | null)[] => names.map(name => (name ? named(name) : null));
/**
 * Null means that no state is current; the step table below spells it as the word "null".
 */
const shown = (button: SimpleButton): string | null => button.__internal.__currentState?.name ?? null;
const send = (button: SimpleButton, type: string, buttonDown = false): void =>
  void button.__dispatchMouse(new MouseEvent(type, true, false, 0, 0, null, false, false, false, buttonDown));
/**
 * With no hits the last entry is undefined and the answer is false. The default y of 5 lies inside
 * the 10 pixel pictures.
 */
const isHit = (x: number, y = 5): boolean => {
  const hits: DisplayObject[] = [];
  const root = page.stage.__internal;
  root.__hitTest(x, y, true, hits, true, root);
  return hits[hits.length - 1] instanceof SimpleButton;
};

const { MOUSE_OVER: OVER, MOUSE_DOWN: DOWN, MOUSE_UP: UP, MOUSE_OUT: OUT } = MouseEvent;

describe('the pointer picks the state', () => {
  // Each step with what is on show after it; "held" is an event while the mouse button is down.
  test.each<[string, string[], string[]]>([
    [
      'a click',
      ['up', 'over', 'down'],
      [`${OVER} over`, `${DOWN} down`, `${UP} over`, `${MouseEvent.CLICK} over`, `${OUT} up`],
    ],
    ['a tap', ['up', 'over', 'down'], [`${OVER} held up`, `${DOWN} down`, `${UP} over`, `${OUT} up`]],
    ['pressed elsewhere', ['up', 'over', 'down'], [`${OVER} held up`, `${OUT} up`, `${OVER} over`]],
    ['no over state', ['up', '', 'down'], [`${OVER} up`, `${DOWN} down`, `${UP} up`]],
    ['no down state', ['up', 'over', ''], [`${OVER} over`, `${DOWN} null`, `${UP} over`]],
  ])('%s', (_, names, steps) => {
    const button = new SimpleButton(...states(...names));
    // The steps are expected to hold for a disabled button too.
    button.enabled = false;
    expect(shown(button)).toBe('up');
    // The steps share one button, so each result depends on the steps before it.
    const seen = steps.map(step => {
      const [type, held] = step.split(' ');
      send(button, type!, held === 'held');
      // Rebuilds the step's text from the state really shown, so a mismatch appears within its
      // whole sequence.
      return `${type} ${held === 'held' ? 'held ' : ''}${shown(button)}`;
    });
    expect(seen).toEqual(steps);
  });
});

test('only the current state is drawn, where the button is', () => {
  // The widths 11, 12 and 13 tell the states apart in the list of drawn bitmaps. Each state's own
  // x of 1 adds to the button's: 100 + 1 = 101.
  const button = new SimpleButton(...[11, 12, 13].map(size => picture(size, size, { x: 1 })));
  page.stage.addChild(Object.assign(button, { x: 100 }));
  const drawn = (): string[] => {
    page.frame();
    return page.ctx.drawn.map(({ bitmap, x }) => `${bitmap._width} at ${x}`);
  };
  expect(drawn()).toEqual(['11 at 101']);
  send(button, OVER);
  button.x = 50;
  expect(drawn()).toEqual(['12 at 51']);
  // Moves the state and not the button, so the picture lands at 50 + 5 = 55.
  button.__internal.__currentState!.x = 5;
  expect(drawn()).toEqual(['12 at 55']);
  // It comes to rest.
  page.frame();
  expect([button.width, page.frame()]).toEqual([12, false]);
});

test('an object that leaves a state for the stage hears that it is there', () => {
  const icon = new Sprite();
  const heard: string[] = [];
  for (const type of [Event.ADDED_TO_STAGE, Event.REMOVED_FROM_STAGE])
    icon.addEventListener(type, () => heard.push(type));
  page.stage.addChild(new SimpleButton(box(new Sprite(), icon)));
  page.stage.addChild(icon);
  page.stage.removeChild(icon);
  // Exactly two entries: neither putting the button on the stage nor taking the icon out of its
  // state may add another.
  expect(heard).toEqual([Event.ADDED_TO_STAGE, Event.REMOVED_FROM_STAGE]);
});

test('a press on a button without a down state can be released before the next frame', () => {
  const button = new SimpleButton(named('up'));
  page.stage.addChild(button);
  page.frame();
  send(button, DOWN);
  // Nothing is on show, yet the button is still hit, so a release can reach it. The next frame
  // brings the up state back.
  expect([shown(button), isHit(5)]).toEqual([null, true]);
  page.frame();
  expect(shown(button)).toBe('up');
});

describe('the hit-test state', () => {
  test('alone tells where the button is hit, placed under it for that', () => {
    const area = named('hit');
    const home = Object.assign(box(new Sprite(), area), { x: 500, visible: false });
    const button = Object.assign(new SimpleButton(named('up'), null, null, area), { x: 100 });
    area.x = 30;
    box(page.stage, home, button);
    page.frame();
    // The area covers 130 to 140 under the button (100 + 30), so only 135 hits. 105 lies on the up
    // picture, which doesn't count, and 535 is where the area lies under its invisible parent.
    expect([5, 105, 129, 135, 535].map(x => isHit(x))).toEqual([false, false, false, true, false]);
    // Hit testing must leave the area with its own parent, at 500 + 30 = 530.
    expect([area.parent, area.localToGlobal(area.globalToLocal(area.getBounds(page.stage).topLeft)).x]).toEqual([
      home,
      530,
    ]);
    expect(page.frame()).toBe(false);
  });

  test('makes a button that shows nothing', () => {
    page.stage.addChild(new SimpleButton(null, null, null, named('hit')));
    page.frame();
    expect(isHit(5)).toBe(true);
  });
});

test('states set one by one, in any order', () => {
  const button = new SimpleButton();
  const [up, over, later] = states('up', 'over', 'later');
  button.overState = over!;
  // An over state alone shows nothing, because the current state is still the missing up state.
  expect(shown(button)).toBe(null);
  button.upState = up!;
  expect(shown(button)).toBe('up');
  button.overState = null;
  // Replacing the state on show takes effect at once, without a frame.
  button.upState = later!;
  expect(shown(button)).toBe('later');
  // The cast gets a plain object past the type checker, so the setter's check at run time is what
  // throws.
  expect(() => (button.upState = {} as DisplayObject)).toThrow('Type Coercion failed');
});

test('a state belongs to its button while it is on show, and clips in it begin anew', () => {
  const clip = new MovieClip();
  const play = vi.spyOn(clip, 'gotoAndPlay');
  const [up, down] = [named('up'), box(new Sprite(), clip)];
  const home = box(new Sprite(), up, down);
  const button = new SimpleButton(up, null, down);
  box(page.stage, home, button);
  // The state on show has lost its old parent and has a stage without one, while the idle state
  // stays where it was.
  expect([up.parent, up.stage, down.parent, down.stage]).toEqual([null, page.stage, home, page.stage]);
  send(button, DOWN);
  expect([up.stage, down.parent, clip.stage]).toEqual([null, null, page.stage]);
  // One call, to frame 1: the clip restarts when its state comes on show, even though it was
  // already on the stage.
  expect(play.mock.calls).toEqual([[1]]);
});

test('a button cannot stand in its own state', () => {
  const up = new Sprite();
  const button = new SimpleButton(up);
  expect(() => up.addChild(box(new Sprite(), button))).toThrow('added as a child to one of its children');
  const home = box(new Sprite(), button);
  // The same loop from the other side: here the button is already inside the object that is to
  // become its state.
  expect(() => (button.upState = home)).toThrow('added as a child to one of its children');
});

test('buttons come by tab unless told otherwise', () => {
  const button = new SimpleButton();
  expect(button.tabEnabled).toBe(true);
  button.tabEnabled = false;
  expect(button.tabEnabled).toBe(false);
});
