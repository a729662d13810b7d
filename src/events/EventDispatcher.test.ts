/*
 * Checks listener order, removal, error handling, phases, retargeting and weak references of the
 * dispatcher. Listeners built with `says` push their names to the shared `log`, and `written`
 * drains it, so each expectation sees only what ran since the last read. Tests that need more
 * control call `__dispatchEvent` with a list taken from `_eventListeners`, or set `current.stage`
 * to receive errors. After each test the log and the stage are reset, because both are shared by
 * the whole module.
 */
import { afterEach, expect, test, vi } from 'vitest';
import { closure, type Closure } from '../kernel/class';
import { current } from '../kernel/current';
import { scheduler } from '../kernel/scheduler';
import { collectUntil } from '../testing/garbage';
import { Event } from './Event';
import { EventDispatcher } from './EventDispatcher';
import { EventPhase } from './EventPhase';

const log: string[] = [];
/** A listener that writes its name. */
const says = (name: string, then?: (event: Event) => void) => (event: Event) => {
  log.push(name);
  then?.(event);
};
/**
 * Empties the log while reading it, so a second call returns only the names pushed in between.
 */
const written = (): string => log.splice(0).join(' ');
afterEach(() => {
  log.length = 0;
  current.stage = null;
});

class Counter {
  count = 0;
  tick(): void {
    this.count++;
  }
}

/** What scripts hand over that bind a method at every read. */
function boundAnew(counter: Counter): () => void {
  // Copies the two marks onto a fresh arrow function. `__indexOfListener` compares these marks
  // when the functions themselves differ, so each result counts as the same listener as
  // `closure(counter, 'tick')`.
  const { BoundThis, BoundTargetFunction } = closure(counter, 'tick') as unknown as Closure;
  return Object.assign(() => counter.tick(), { BoundThis, BoundTargetFunction });
}

test('higher priorities run first, equal ones in their order', () => {
  const dispatcher = new EventDispatcher();
  for (const [name, priority] of [
    ['a', 0],
    ['b', 5],
    ['c', 0],
    ['d', 5],
    ['e', -1],
    ['f', 2.9],
  ] as const)
    dispatcher.addEventListener('x', says(name), false, priority);
  expect(dispatcher.dispatchEvent(new Event('x'))).toBe(true);
  // `priority | 0` cuts 2.9 to 2, so the order is 5, 5, 2, 0, 0, -1. Insertion stops behind
  // records of equal priority, which keeps b before d and a before c.
  expect(written()).toBe('b d f a c e');
});

test('a dispatch calls whom it found at its start', () => {
  const dispatcher = new EventDispatcher();
  const removed = says('removed');
  dispatcher.addEventListener(
    'x',
    says('first', () => {
      // Both changes hit the live list while the dispatch walks its own copy: `removed` still runs
      // this time, and `added` would first run in a later dispatch.
      dispatcher.removeEventListener('x', removed);
      dispatcher.addEventListener('x', says('added'));
    }),
  );
  dispatcher.addEventListener('x', removed);
  dispatcher.dispatchEvent(new Event('x'));
  expect(written()).toBe('first removed');
});

test('the same method of the same object is one listener, whatever its options', () => {
  const dispatcher = new EventDispatcher();
  const counter = new Counter();
  const bound = boundAnew(counter);
  dispatcher.addEventListener('x', closure(counter, 'tick'));
  // Taken as a duplicate of the line above, so neither its capture flag nor its priority 9 is
  // stored. Had it replaced the first record, the count below would stay 0, as capture listeners
  // are skipped at the target.
  dispatcher.addEventListener('x', bound, true, 9);
  // The same method on another object is a separate listener. It survives the removal below, which
  // is why the type still has a listener at the end.
  dispatcher.addEventListener('x', closure(new Counter(), 'tick'));
  dispatcher.dispatchEvent(new Event('x'));
  expect(counter.count).toBe(1);
  dispatcher.removeEventListener('x', bound, true);
  dispatcher.dispatchEvent(new Event('x'));
  expect(counter.count).toBe(1);
  expect(dispatcher.hasEventListener('x')).toBe(true);
});

test('a listener that throws leaves the others running and is reported once', () => {
  const dispatcher = new EventDispatcher();
  const handleError = vi.fn();
  // Error reporting calls nothing but `__handleError` on the stage, so this one method is enough.
  current.stage = { __handleError: handleError } as never;
  const event = new Event('x');
  dispatcher.addEventListener(
    'x',
    says('bad', () => {
      throw 'broken';
    }),
  );
  dispatcher.addEventListener('x', says('good'));
  expect(dispatcher.dispatchEvent(event)).toBe(false);
  expect(written()).toBe('bad good');
  expect(handleError.mock.calls.map(([error]) => error.message)).toEqual(['broken']);
  // With an empty list nothing runs, so the true comes from the failure flag that the throwing
  // listener left on the event. It tells a display tree walk to end.
  expect(dispatcher.__dispatchEvent([], event)).toBe(true);

  // Without a stage the error goes through `reportUncaught` instead, which is expected to reach
  // `console.error` once.
  current.stage = null;
  dispatcher.dispatchEvent(event);
  expect(console.error).toHaveBeenCalledTimes(1);
  // Clears the recorded call so that it isn't counted by later checks.
  vi.mocked(console.error).mockClear();
});

test('an event that has a target is dispatched as a clone, until the target is taken away', () => {
  const dispatcher = new EventDispatcher();
  const seen: Event[] = [];
  dispatcher.addEventListener('x', (event: Event) => void seen.push(event));
  const event = new Event('x');
  dispatcher.dispatchEvent(event);
  event.preventDefault();
  // The first dispatch left a target on the event, so a clone goes out here. The clone starts
  // without the prevented flag and the answer is true, while the original keeps its flag.
  expect(dispatcher.dispatchEvent(event)).toBe(true);
  expect(event.isDefaultPrevented()).toBe(true);
  event.target = null;
  dispatcher.dispatchEvent(event);
  expect(seen.map(one => one === event)).toEqual([true, false, true]);
});

test('each listener sees the target of its own dispatch', () => {
  const owner = new EventDispatcher();
  const dispatcher = new EventDispatcher(owner);
  const other = new EventDispatcher();
  const targets: unknown[] = [];
  dispatcher.addEventListener('x', (event: Event) => {
    // Without a target the event is sent on as itself instead of as a clone, so the inner dispatch
    // overwrites the target that the outer one had set.
    event.target = null;
    other.dispatchEvent(event);
  });
  other.addEventListener('x', (event: Event) => void targets.push(event.target));
  dispatcher.addEventListener('x', (event: Event) => void targets.push(event.target, event.currentTarget));
  dispatcher.dispatchEvent(new Event('x'));
  // The inner dispatch reports `other`. Before the second listener runs, the outer loop puts the
  // saved target and current target back, both of them `owner`.
  expect(targets).toEqual([other, owner, owner]);
});

for (const [stop, calls] of [
  ['stopPropagation', 'a b'],
  ['stopImmediatePropagation', 'a'],
] as const) {
  test(`${stop} ends the walk after: ${calls}`, () => {
    const dispatcher = new EventDispatcher();
    dispatcher.addEventListener(
      'x',
      says('a', event => event[stop]()),
    );
    dispatcher.addEventListener('x', says('b'));
    const event = new Event('x');
    // Called directly because `dispatchEvent` answers only for failures and prevented defaults.
    // Both ways of stopping make this call return true; they differ in whether b still runs.
    expect(dispatcher.__dispatchEvent(dispatcher._eventListeners!.get('x')!, event)).toBe(true);
    expect(written()).toBe(calls);
  });
}

test('capture listeners run in the capture phase only', () => {
  const dispatcher = new EventDispatcher();
  dispatcher.addEventListener('x', says('capture'), true);
  dispatcher.addEventListener('x', says('target'));
  const event = new Event('x');
  dispatcher.dispatchEvent(event);
  // `dispatchEvent` sets the target phase itself, so the capture phase has to be set by hand. The
  // same list then yields only the record whose `useCapture` is true.
  event._eventPhase = EventPhase.CAPTURING_PHASE;
  dispatcher.__dispatchEvent(dispatcher._eventListeners!.get('x')!, event);
  expect(written()).toBe('target capture');
});

test('no type is special, and the empty text drops all', () => {
  const dispatcher = new EventDispatcher();
  // Types are keys of a `Map`, so a name that plain objects inherit isn't found before it is
  // added.
  expect(dispatcher.hasEventListener('constructor')).toBe(false);
  dispatcher.addEventListener('constructor', says('a'));
  dispatcher.addEventListener('y', says('b'));
  dispatcher.removeEventListeners('y');
  expect(['constructor', 'y'].map(type => dispatcher.willTrigger(type))).toEqual([true, false]);
  dispatcher.removeEventListeners('');
  expect(dispatcher.hasEventListener('constructor')).toBe(false);
});

test('what is missing is refused', () => {
  const dispatcher = new EventDispatcher();
  const missing = null as never;
  const refusal = (what: string): object => ({
    name: 'TypeError',
    errorID: 2007,
    message: `Parameter ${what} must be non-null.`,
  });
  expect(() => dispatcher.addEventListener('x', missing)).toThrow(expect.objectContaining(refusal('listener')));
  expect(() => dispatcher.removeEventListener('x', missing)).toThrow(expect.objectContaining(refusal('listener')));
  expect(() => dispatcher.dispatchEvent(missing)).toThrow(expect.objectContaining(refusal('event')));
  // A plain object doesn't implement `IEventDispatcher`, so the constructor's strict conversion
  // refuses it.
  expect(() => new EventDispatcher({} as never)).toThrow(expect.objectContaining({ errorID: 1034 }));
});

test('deferred dispatches wait until the page is back', () => {
  const dispatcher = new EventDispatcher();
  for (const type of ['a', 'b']) dispatcher.addEventListener(type, says(type));
  scheduler.pause();
  dispatcher.dispatchEventAsync(new Event('a'));
  dispatcher.dispatchEventAsync(new Event('b'));
  expect(written()).toBe('');
  scheduler.frame();
  scheduler.resolve();
  // Nothing is written while paused; after the scheduler has run, the events arrive in the order
  // in which they were sent.
  expect(written()).toBe('a b');
});

test('weak listeners live as long as their objects', async () => {
  const dispatcher = new EventDispatcher();
  const kept = new Counter();
  // In a function of its own, so that no variable holds the closures.
  (() => {
    dispatcher.addEventListener('x', boundAnew(new Counter()), false, 0, true);
    // A plain function has no `BoundThis`, so the weak request is ignored and the record holds the
    // function itself. Otherwise it could be collected, since nothing else refers to it.
    dispatcher.addEventListener('x', says('plain'), false, 0, true);
    // One closure for two types: giving up the first must not let go of the second.
    const tick = boundAnew(kept);
    dispatcher.addEventListener('x', tick, false, 0, true);
    dispatcher.addEventListener('y', tick, false, 0, true);
    // The record under `y` still has the same weak key, so `__holds` finds it and the key isn't
    // deleted.
    dispatcher.removeEventListener('x', tick);
  })();
  expect(dispatcher._eventListeners!.get('x')).toHaveLength(2);
  // Once the first counter is collected, `__finalizeToken` takes its record out of the list and
  // only the plain function remains.
  await collectUntil(() => expect(dispatcher._eventListeners!.get('x')).toHaveLength(1));
  dispatcher.dispatchEvent(new Event('x'));
  dispatcher.dispatchEvent(new Event('y'));
  expect([written(), kept.count]).toEqual(['plain', 1]);
});
