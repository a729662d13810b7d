/*
 * Checks what events promise to listeners and to the code that sends them: flags, phases, texts,
 * positions on the stage, checked types, and what a clone or a pooled event keeps. Most tests work
 * on a single event and set its internal fields directly in place of a real page or dispatch. The
 * last one runs whole dispatches with listeners that throw, and for that puts a small object into
 * the shared `current.stage`, which is cleared after each test.
 */
import { afterEach, expect, test, vi } from 'vitest';
import { Point } from '../core/geom/Point';
import { current } from '../kernel/current';
import { Error } from '../kernel/errors';
import { NativeDragEvent, SQLErrorEvent } from './device/desktopEvents';
import { Event } from './Event';
import { EventDispatcher } from './EventDispatcher';
import { EventPhase } from './EventPhase';
import { FocusEvent } from './input/FocusEvent';
import { TransformGestureEvent } from './input/gestureEvents';
import { KeyboardEvent } from './input/KeyboardEvent';
import { MouseEvent } from './input/MouseEvent';
import { TouchEvent } from './input/TouchEvent';
import { HTMLUncaughtScriptExceptionEvent } from './loading/HTMLUncaughtScriptExceptionEvent';
import { HTTPStatusEvent } from './loading/HTTPStatusEvent';
import { SyncEvent } from './loading/networkEvents';
import { UncaughtErrorEvent } from './loading/UncaughtErrorEvent';
import { UncaughtErrorEvents } from './loading/UncaughtErrorEvents';
import { TextEvent } from './TextEvent';

afterEach(() => {
  current.stage = null;
});

test('texts show strings in quotes, and nothing as a blank', () => {
  // Quotes inside the text are not escaped. Without names the blank after the class name remains,
  // as it is written before the empty list.
  const event = new TextEvent('x', false, false, 'say "a"');
  expect([event.formatToString('X'), event.formatToString('X', 'text', 'missing')]).toEqual([
    '[X ]',
    '[X text="say "a"" missing=undefined]',
  ]);
});

test('a phase can be set to target or bubbling', () => {
  const event = new Event('x');
  // An assignment yields the value assigned and not the one stored, so 0 and NaN end the `&&` and
  // appear themselves. The others show the getter: 1 and 4 are refused and leave 2, and 3.7 is cut
  // to 3. The last read gives 3, because NaN becomes 0 and is refused.
  const phases = [1, 0, 4, 3.7, NaN].map(phase => (event.eventPhase = phase) && event.eventPhase);
  expect([...phases, event.eventPhase]).toEqual([2, 0, 2, 3, NaN, 3]);
  expect(() => new EventPhase()).toThrow('Abstract class error');
});

test('the event of the page follows what listeners decide', () => {
  const calls: string[] = [];
  const event = new Event('x');
  event._base = { preventDefault: () => calls.push('prevent'), stopPropagation: () => calls.push('stop') } as never;
  event.preventDefault();
  event.preventDefault();
  event.stopImmediatePropagation();
  // The second `preventDefault` returns early, and `stopImmediatePropagation` sets flags on this
  // event without calling the page's.
  expect(calls).toEqual(['prevent']);
  event.stopPropagation();
  expect(calls).toEqual(['prevent', 'stop']);
  expect([event.isDefaultPrevented(), event.stopsPropagation, event.stopsImmediatePropagation]).toEqual([
    true,
    true,
    true,
  ]);
  // A page event without the method must not make the call throw; there is nothing more to expect
  // here.
  event._base = {} as never;
  event.stopPropagation();
});

test('a pooled event is made new, but forgets its flags only with the next dispatch', () => {
  const event = MouseEvent.__pool.get().__init('x', true, true, 1, 2);
  event._target = event._base = {} as never;
  event._movementX = 5;
  Object.assign(event, { _relatedObject: {} });
  event.preventDefault();
  MouseEvent.__pool.release(event);
  // The pool hands out the very object just released, so the next line shows what the way through
  // it has cleared. localX is still 1, since resetting that is the work of `__init`.
  expect(MouseEvent.__pool.get()).toBe(event);
  expect(event).toMatchObject({ _base: undefined, target: undefined, relatedObject: null, movementX: 0, localX: 1 });
  event.__init('y');
  expect(event).toMatchObject({ type: 'y', bubbles: true, cancelable: false, localX: NaN });
  // `__init` leaves the prevented flag alone. The dispatch below clears it, even without
  // listeners.
  expect(event.isDefaultPrevented()).toBe(true);
  new EventDispatcher().dispatchEvent(event);
  expect(event.isDefaultPrevented()).toBe(false);
  // A pool makes its events without arguments, so they have no type until `__init` gives them one.
  for (const { __pool } of [Event, KeyboardEvent, TextEvent, TouchEvent]) expect(__pool.get().type).toBeNull();
});

test('pointers tell where on the stage they are', () => {
  const event = new TouchEvent('x', true, false, 0, false, 3, 4);
  // Shifts by 10 and 20, so the local point 3, 4 lands at 13, 24.
  event.target = { __localToGlobal: ({ x, y }: Point, out: Point) => out.__setTo(x + 10, y + 20) };
  expect([event.stageX, event.stageY]).toEqual([13, 24]);
  // A dispatcher has no place on the stage, so the answer is 0.
  event.target = new EventDispatcher();
  expect(event.stageX).toBe(0);
  // One coordinate that is NaN is enough to make the other one NaN on the stage as well.
  event.localY = NaN;
  expect(event.stageX).toBeNaN();
});

/**
 * The cast gets a plain object past the compiler, so the check at run time has to refuse it.
 */
const wrong = {} as never;
/**
 * Each entry is a function, so that the error is thrown inside `expect` and not while the list is
 * built.
 */
const refusals: [what: string, make: () => unknown][] = [
  ['related object of a mouse event', () => new MouseEvent('x', true, false, 0, 0, wrong)],
  ['related object set later', () => (new MouseEvent('x').relatedObject = wrong)],
  ['related object of a focus event', () => new FocusEvent('x', true, false, wrong)],
  ['samples', () => new TouchEvent('x').getSamples(wrong)],
  ['list', () => new SyncEvent('x', false, false, wrong)],
  ['list set later', () => (new HTTPStatusEvent('x').responseHeaders = wrong)],
];
for (const [what, make] of refusals)
  test(`refuses a wrong ${what}`, () => expect(make).toThrow(expect.objectContaining({ errorID: 1034 })));

test('what only the sender knows is not copied', () => {
  const mouse = new MouseEvent('x');
  mouse.movementX = 5;
  const gesture = new TransformGestureEvent('x');
  gesture.velocity = 2;
  const focus = new FocusEvent('x');
  focus.isRelatedObjectInaccessible = 1 as never;
  // The flag is kept as given and not turned into true.
  expect(focus.isRelatedObjectInaccessible).toBe(1);
  expect(mouse.clone()).toMatchObject({ movementX: 0 });
  expect(gesture.clone()).toMatchObject({ velocity: NaN });
  expect(focus.clone()).toMatchObject({ isRelatedObjectInaccessible: false });
});

test('answers of servers come with a list of headers each, and copies share it', () => {
  const event = new HTTPStatusEvent('httpStatus');
  expect(event.responseHeaders).not.toBe(new HTTPStatusEvent('httpStatus').responseHeaders);
  event.responseURL = 'a';
  const copy = event.clone() as HTTPStatusEvent;
  expect(copy.responseURL).toBe('a');
  // Both hold the same array, so a header added through the copy also shows in the original.
  expect(copy.responseHeaders).toBe(event.responseHeaders);
});

test('derived values follow the type and the error', () => {
  expect(['nativeDragOver', 'nativeDragDrop'].map(type => new NativeDragEvent(type).buttonDown)).toEqual([true, false]);
  expect(new SQLErrorEvent('error')).toMatchObject({ text: '', errorID: 0 });
});

test('the frames of a script error are copied when somebody looks', () => {
  const frames = [1, 2];
  const event = new HTMLUncaughtScriptExceptionEvent({ stackTrace: frames });
  // Comes after the event is made but before the first read, so 3 is part of the copy. The 4 comes
  // too late, and later reads return the same copy.
  frames.push(3);
  const { stackTrace } = event;
  frames.push(4);
  expect([stackTrace, event.stackTrace]).toEqual([
    [1, 2, 3],
    [1, 2, 3],
  ]);
  expect(event.stackTrace).toBe(stackTrace);
  expect(new HTMLUncaughtScriptExceptionEvent('text').stackTrace).toBeNull();
});

test('an error in the listener for uncaught errors is logged and goes no further', () => {
  const uncaught = new UncaughtErrorEvents();
  const logged: string[] = [];
  const seen: string[] = [];
  current.stage = {
    __handleError(error: Error) {
      logged.push(error.message);
      // Errors thrown by the listeners of this dispatch come back to `__handleError` and are
      // logged, but the dispatch they start must not reach the listeners again, or it would never
      // end.
      return !uncaught.dispatchEvent(new UncaughtErrorEvent('uncaughtError', true, true, error));
    },
  } as never;
  const dispatcher = new EventDispatcher();
  const fails = (message: string) => () => {
    throw new Error(message);
  };
  dispatcher.addEventListener('x', fails('first'));
  dispatcher.addEventListener('y', fails('third'));
  uncaught.addEventListener('uncaughtError', ({ text }: UncaughtErrorEvent) => void seen.push(text!));
  uncaught.addEventListener('uncaughtError', fails('second'));
  // A third error from another dispatcher, raised while the first is still being reported: it too
  // is logged only.
  uncaught.addEventListener('uncaughtError', () => dispatcher.dispatchEvent(new Event('y')));
  const after = vi.fn();
  dispatcher.addEventListener('x', after);
  // The second pass shows that the block on nested reports is lifted once the first is done.
  for (let i = 0; i < 2; i++) dispatcher.dispatchEvent(new Event('x'));
  expect(logged).toEqual(['first', 'second', 'third', 'first', 'second', 'third']);
  expect(seen).toEqual(['first', 'first']);
  // An error in one listener does not keep the next one from running.
  expect(after).toHaveBeenCalledTimes(2);
});
