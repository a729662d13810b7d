/*
 * Times the runtime's type tests, bound methods, object pool and key loops against the plain
 * language forms. The two small classes register while the module loads, so the interface marker
 * is on their prototypes before a test asks for it. Each test then hands `compare` a table of
 * named contenders that do the same job.
 */
import { test } from 'vitest';
import { ObjectPool } from '../core/utils/pools/ObjectPool';
import { compare } from '../testing/bench';
import { as3, as3interface, closure } from './class';
import { keysOf } from './iteration';
import * as types from './types';

// Local names: the test runner reads imports through accessors, which cost more than the calls. Bundles don't.
const { as, int, is, strict } = types;
const closureOf = closure;

interface Armed {
  sword: string;
}
const Armed = as3interface<Armed>('bench::Armed');
class Unit {
  static {
    as3(this, 'bench::Unit', { implements: [Armed] });
  }
  sword = 'long';
  hit(): string {
    return this.sword;
  }
}
class Hero extends Unit {
  static {
    as3(this, 'bench::Hero');
  }
}

const hero: unknown = new Hero();
const unit = new Unit();

test('type tests', () => {
  compare('Type tests, against the language itself', {
    instanceof: () => hero instanceof Unit,
    'is, a class': () => is(hero, Unit),
    'is, an interface': () => is(hero, Armed),
    'is, int': () => is(5, int),
    'as, a text': () => as('text', String),
    strict: () => strict(hero, Unit),
  });
});

test('closures', () => {
  compare('A method as a listener, against bind', {
    bind: () => unit.hit.bind(unit),
    // The bound method is made at the first call and then found by receiver and method, whereas
    // `bind` makes a new function every time.
    closure: () => closureOf(unit, 'hit'),
  });
});

test('pools', () => {
  class Point {
    constructor(
      public x = 0,
      public y = 0,
    ) {}
  }
  const pool = new ObjectPool(() => new Point());
  compare('A short-lived object, against a new one', {
    new: () => new Point(3, 4),
    pool: () => {
      const point = pool.get();
      // The factory makes points at 0, 0, so both values must be written to match the new point's
      // 3, 4.
      point.x = 3;
      point.y = 4;
      pool.release(point);
    },
  });
});

test('loops', () => {
  // Each element equals its index, so a full pass adds up to 4950.
  const list = Array.from({ length: 100 }, (_, i) => i);
  compare('A loop over the keys of an array of 100', {
    'for-in': () => {
      let sum = 0;
      // oxlint-disable-next-line typescript/no-for-in-array -- the yardstick
      for (const key in list) sum += list[key as unknown as number]!;
      return sum;
    },
    keysOf: () => {
      let sum = 0;
      for (const key of keysOf(list)) sum += list[key]!;
      return sum;
    },
  });
});
