/*
 * Checks the helpers that translated scripts call, using classes built by hand in the shape a
 * translator gives them. `translated` sets up inheritance, a method and a static block that
 * records its name, so the tests can see when and in which order blocks run. Packages appear as
 * properties of the global object, which is why they are cleared after each test.
 */
import { afterEach, expect, test } from 'vitest';
import { as3, type Fn } from '../kernel/class';
import { ClassType, is, iscl } from '../kernel/types';
import * as asc from './compat';

const page = globalThis as Record<string, any>;
// Completing the start-up state here keeps a test that stopped halfway from affecting the next.
afterEach(() => {
  for (const name of ['alpha', 'beta']) delete page[name];
  asc.init.complete();
});

/** A class as the translator writes it. */
function translated(name: string, base: Fn | null, order: string[]): Fn {
  const cls = function (this: any) {
    // An object returned by the base constructor takes the place of `this`; without a base, `this`
    // is returned.
    return base?.call(this) || this;
  } as Fn;
  asc.__extends(cls, base ?? Object);
  // Gives back both the name and the receiver, so a test can tell which version ran and on what.
  cls.prototype.bound__hit = function (this: any) {
    return [name, this];
  };
  asc.stb(cls, () => order.push(name));
  return cls;
}

test('a block of definitions: placeholders, then classes whose static blocks run at the first read, bases first', () => {
  const order: string[] = [];
  const record = asc.provide(['alpha.A', 'alpha.B', 'beta.C', 'beta.Never'])!;
  asc.init.state = 'initialize_load';
  expect(page.alpha.A.__provide__).toBe('alpha.A');
  // Copies the placeholder before the class exists. Further down, this second name must lead to
  // the finished class as well.
  page.beta.B = page.alpha.B;
  page.alpha.A = translated('A', null, order);
  page.alpha.B = translated('B', page.alpha.A, order);
  page.beta.C = translated('C', page.alpha.B, order);
  asc.init.complete();
  asc.initialize(record);
  expect(order).toEqual([]);
  // This read is what starts the static blocks. `C` needs `B`, and `B` needs `A`, so they run as
  // A, B, C.
  const { C } = page.beta;
  expect(order).toEqual(['A', 'B', 'C']);
  expect([page.beta.B, page.alpha.B, page.beta.C]).toEqual([C.__extends, C.__extends, C]);
  expect(order).toHaveLength(3);
  expect([String(C), asc.definition('beta::C'), asc.scope('beta.C').value]).toEqual(['[class C]', C, C]);
  expect(is(C, ClassType)).toBe(true);
  // A name that was announced but never defined keeps its placeholder, except inside `sync`, where
  // it reads as undefined.
  expect(page.beta.Never.__provide__).toBe('beta.Never');
  // The name of the function matters: it is the state that is expected while it runs.
  asc.init.sync(function step() {
    expect([asc.init.state, page.beta.Never]).toEqual(['step', undefined]);
  });
});

test('the first name of a class stays; defaults and methods are not listed', () => {
  const cls = translated('A', null, []);
  asc.cl$(cls, 'AMF.as$52::AMF3ReferenceTables');
  // The second name has no effect on how the class prints, which is the part after the colons of
  // the first.
  asc.cl$(cls, 'alpha::Other');
  asc.clp$(cls, { time: NaN, stack: null });
  expect(String(cls)).toBe('[class AMF3ReferenceTables]');
  const object = new (cls as any)();
  expect([object.time, object.stack]).toEqual([NaN, null]);
  // Set on the object itself, `stack` is now listed, whereas the default `time` from the class
  // still isn't.
  asc.clpi$(object, { stack: 'x' });
  expect(asc.In(object)).toEqual(['stack']);
});

test('translated classes can extend ours, and reach the base with `super`', () => {
  class Base {
    static {
      as3(this, 'alpha::Base');
    }
    life = 3;
    _name = '';
    hit(): unknown {
      return ['Base', this];
    }
    get name(): string {
      return this._name;
    }
    set name(value) {
      this._name = value;
    }
  }
  asc.publishPackages();
  expect(page.alpha.Base).toBe(Base);
  const cls = translated('Sub', Base as unknown as Fn, []);
  asc.cl$(cls, 'alpha::Sub');
  // A native class can't be called without `new`, yet the translated constructor uses
  // `base.call(this)`. That `life` is 3 shows that the field initialisers of `Base` have run all
  // the same.
  const object = new (cls as any)();
  expect([object.life, object instanceof Base, object.constructor]).toEqual([3, true, cls]);
  expect(iscl(cls, Base)).toBe(true);
  const accessor = (Base as any).super.bind(Base);
  // `Sub` has a `bound__hit` of its own, so the answer "Base" proves that it was passed over,
  // while the receiver is still the object.
  expect(accessor(object, 'bound__hit')()).toEqual(['Base', object]);
  // With a third argument the accessor writes and returns the value; with two it reads.
  expect([accessor(object, 'name', 'Arn'), accessor(object, 'name')]).toEqual(['Arn', 'Arn']);
});

test('closures keep their first receiver, and live as long as it does', () => {
  const [one, two]: any[] = [{ id: 1 }, { id: 2 }];
  const read = function (this: any, more = 0): number {
    return this.id + more;
  };
  const bound = asc.__bind(read, one, 5);
  // The bound argument 5 and the id 1 give 6. Binding again to `two` returns the same function
  // instead of a new one.
  expect([bound(), asc.__bind(bound, two)]).toEqual([6, bound]);
  expect([asc.__registerBound(bound), one.__boundSet.has(bound), asc.__registerBound(read)]).toEqual([
    true,
    true,
    false,
  ]);
  expect([asc.__unregisterBound(bound), one.__boundSet.size]).toEqual([true, 0]);
  // Taken out of its object, `push` still knows its array and returns the new length, 2.
  const { push } = asc.bindArray([1]);
  expect(push(2)).toBe(2);
});

test('a for-in over a growing array is walked by index', () => {
  const list = [1, 2, 3];
  const keys = asc.In(list);
  const seen = [];
  // `keys.length` is read in each round, so the element pushed in the first round is visited too.
  for (let i = 0; i < keys.length; i++) {
    seen.push(keys[i]);
    if (i === 0) list.push(4);
  }
  expect(seen).toEqual(['0', '1', '2', '3']);
  expect([...asc.In(list)]).toHaveLength(4);
});

test('mapping merges packages and keeps what is announced', () => {
  const holder: any = { old: { A: 1, B: { __provide__: 'x.B' } }, now: { C: 3 } };
  // Keeps hold of the old package object, which `mapping` replaces in the holder. Writing `B` to
  // it afterwards has to arrive in the merged package.
  const { old } = holder;
  asc.mapping(holder, 'old', 'now');
  expect(holder.old).toBe(holder.now);
  old.B = 2;
  expect(holder.now).toEqual({ A: 1, B: 2, C: 3 });
});

test('an object made from another has a weak key of its own', () => {
  // The parent's token must not show through: the child has null in its place, and the property
  // isn't enumerable.
  const child = asc.create({ __weakToken: {} }) as any;
  expect([child.__weakToken, Object.keys(child)]).toEqual([null, []]);
});
