/*
 * Checks the class registry together with the type tests, error conversion and movie construction
 * that build on it. Small classes register themselves in static blocks, and the tests then read
 * back names, records, defaults and closures. A second chain, from a root down to a class with
 * fields of its own, follows an object through its birth: definition and placing must arrive
 * before the last constructor's body runs.
 */
import { expect, test } from 'vitest';
import { construct, startBirth, takeBirth } from '../movies/construction';
import { as3, as3interface, closure, definitionOf, recordOf, registrationOf } from './class';
import { Error, TypeError, e2e } from './errors';
import { as, ClassType, int, is, iscl, strict, uint } from './types';

interface Clock {
  ticks: number;
}
const Clock = as3interface<Clock>('test.time::Clock');
interface Watch extends Clock {
  hand: string;
}
const Watch = as3interface<Watch>('test.time::Watch', Clock);

class Base {
  static {
    as3(this, 'test.time::Base');
  }
  read(): unknown {
    return this;
  }
}
class Timer extends Base implements Watch {
  static {
    as3(this, 'test.time::Timer', { implements: [Watch], fields: { hand: 'left' }, lazy: { ONE: () => new Timer() } });
  }
  declare static readonly ONE: Timer;
  ticks = 0;
  /**
   * `declare` emits no field, so reads fall through to the default 'left' on the prototype.
   * `ticks` has an initializer and becomes an own property, which is why it alone shows up in the
   * keys.
   */
  declare hand: string;
}

test('one line registers a class', () => {
  expect(definitionOf('test.time::Timer')).toBe(Timer);
  expect(definitionOf('test.time.Timer')).toBe(Timer);
  expect(String(Timer)).toBe('[class Timer]');
  // The first read replaces the getter with the object it made; a getter that stayed would give
  // two different timers here.
  expect(Timer.ONE).toBe(Timer.ONE);
  const timer = new Timer();
  expect(timer.hand).toBe('left');
  expect(Object.keys(timer)).toEqual(['ticks']);
  // `as3` gets no record above: the build adds it as the last argument. It holds own members only,
  // so `read` from the base is absent.
  expect(recordOf(registrationOf(Timer)!)).toEqual({
    fields: { hand: 'String', ticks: 'Number' },
    static: { fields: { ONE: 'readonly test.time::Timer' } },
  });
});

test('a closure is the same at every reading, and bound', () => {
  const [one, two] = [new Timer(), new Timer()];
  expect(closure(one, 'read')).toBe(closure(one, 'read'));
  expect(closure(one, 'read')).not.toBe(closure(two, 'read'));
  expect(closure(two, 'read').call(null as never)).toBe(two);
});

const timer = new Timer();
// The table is built while the module loads, hence the timer outside any test. Timer names only
// Watch, yet passes for Clock, because marking a prototype also marks the bases of the interface.
test.each([
  [5, int, true],
  [5, uint, true],
  [-1, uint, false],
  [2.5, int, false],
  [NaN, Number, true],
  [null, Object, false],
  ['', Object, true],
  [Timer, ClassType, true],
  [Timer, Function, false],
  [closure(timer, 'read'), Function, true],
  [closure(timer, 'read'), ClassType, false],
  [timer, Base, true],
  [timer, Watch, true],
  [timer, Clock, true],
  [new Base(), Clock, false],
  [() => 0, Clock, false],
])('is(%s, %s) is %s', (value, type, answer) => expect(is(value, type as never)).toBe(answer));

test('coercions', () => {
  expect(as(12, String)).toBe('12');
  expect(as(undefined, String)).toBe(null);
  expect(as(new Base(), Timer)).toBe(null);
  expect(strict(undefined, Timer)).toBe(null);
  expect(strict(timer, Clock)).toBe(timer);
  expect(() => strict(5, Timer)).toThrow(new TypeError('Type Coercion failed: cannot convert 5 to test.time::Timer.'));
  expect(iscl(Timer, Base) && !iscl(Base, Timer) && !iscl(null, Base)).toBe(true);
});

test('whatever was thrown becomes an error of the family', () => {
  const own = new TypeError('x', 1034);
  expect(e2e(own)).toBe(own);
  expect(own.errorID).toBe(1034);
  expect(e2e(undefined).message).toBe('');
  expect(e2e('text')).toMatchObject({ name: 'Error', message: 'text', errorID: 0 });
  const native = new globalThis.TypeError('no such thing');
  expect(e2e(native)).toBeInstanceOf(TypeError);
  expect(e2e(native)).toMatchObject({ message: 'no such thing', stack: native.stack });
  expect(e2e({})).toBeInstanceOf(Error);
  // An object without a prototype has no `toString`, so a plain `String(value)` would throw
  // instead of giving this text.
  expect(e2e(Object.create(null))).toMatchObject({ message: '[object Object]' });
});

test('a stack trace tells the message, whatever the browser leaves out', () => {
  const native = new globalThis.TypeError('no such thing');
  expect(e2e(native).getStackTrace()).toBe(native.stack);
  native.stack = 'play@https://example.org/main.js:1:10938';
  expect(e2e(native).getStackTrace()).toBe(`TypeError: no such thing\n${native.stack}`);
});

class Root {
  static {
    as3(this, 'test.time::Root');
  }
  declare symbol: unknown;
  constructor() {
    const self = startBirth(this);
    // An object returned from a base constructor becomes `this` in the derived ones. That lets the
    // constructors run again on an object that already exists.
    if (self !== this) return self;
  }
}
class Clip extends Root {
  static {
    as3(this, 'test.time::Clip');
  }
  declare child: string;
  constructor() {
    super();
    const birth = takeBirth(this);
    this.symbol = birth?.definition;
    birth?.place?.(this);
  }
}
class Hero extends Clip {
  static {
    as3(this, 'test.time::Hero');
  }
  /**
   * Field initializers run as soon as `super()` returns, so this records whether the child was
   * placed by then.
   */
  seen = this.child;
  /**
   * A real field could be reset to undefined after `super()`, and the count would start at 1 again
   * when the object is reused.
   */
  declare runs: number;
  declare other: Clip;
  constructor() {
    super();
    this.runs = (this.runs ?? 0) + 1;
    // Made in the middle of the hero's birth, this clip must not receive the hero's definition;
    // the test expects its symbol to be undefined.
    this.other = new Clip();
    if (this.symbol === 'bad') throw new Error('constructor');
  }
}

test('an object of a movie is placed before its own constructor runs, also when it comes back', () => {
  const place = (clip: Clip): void => void (clip.child = 'sword');
  const fail = (error: unknown): never => {
    throw error;
  };
  const hero = construct(Hero, { definition: 7, place }, fail)!;
  expect(hero).toMatchObject({ symbol: 7, seen: 'sword', runs: 1 });
  expect(hero.other.symbol).toBe(undefined);
  expect(construct(Hero, { definition: 8, place, reuse: hero }, fail)).toBe(hero);
  expect(hero).toMatchObject({ symbol: 8, runs: 2 });
  const errors: unknown[] = [];
  // This handler returns instead of throwing, so `construct` still hands back the object, placed
  // before its constructor failed.
  expect(construct(Hero, { definition: 'bad', place }, error => errors.push(error))?.child).toBe('sword');
  expect(errors).toHaveLength(1);
  expect(new Hero().symbol).toBe(undefined);
});
