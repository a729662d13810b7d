/*
 * Pins down how the script-facing classes behave when plain JavaScript syntax is used on them.
 * Store keeps undeclared names in a Map, and the proxy tests reach its overrides through ordinary
 * reads, writes, deletions and iteration. The later tests run a Walker over parsed JSON and call
 * the stream and download classes with nothing behind them.
 */
import { expect, test } from 'vitest';
import { ProductManager } from '../../events/ProductManager';
import { as3 } from '../../kernel/class';
import { keysOf, valuesOf } from '../../kernel/iteration';
import { is } from '../../kernel/types';
import type { QName } from '../xml/QName';
import { ObjectInput } from './amf/ObjectInput';
import { ObjectOutput } from './amf/ObjectOutput';
import { ByteArray } from './ByteArray';
import { IDataInput } from './IDataInput';
import { Proxy } from './Proxy';
import { Walker } from './Walker';

class Store extends Proxy {
  static {
    as3(this, 'test::Store');
  }

  label = 'store';
  /**
   * A declare field creates nothing on the instance, yet assigning it must not put an entry into
   * the map: the test expects a size of 1, for gold alone.
   */
  declare later: string;
  private readonly data = new Map<string, unknown>();

  override getProperty(name: QName): unknown {
    return name._isAttribute ? `attribute ${name.localName}` : this.data.get(name.localName);
  }
  override setProperty(name: QName, value: unknown): void {
    this.data.set(name.localName, value);
  }
  override hasProperty(name: string): boolean {
    return this.data.has(name);
  }
  override deleteProperty(name: string): boolean {
    return this.data.delete(name);
  }
  override nextNameIndex(index: int): int {
    // Indexes count from 1 and 0 ends the iteration. With two entries the steps are 0 to 1, 1 to
    // 2, and 2 to 0, since 3 % 3 is 0.
    return (index + 1) % (this.data.size + 1);
  }
  override nextName(index: int): string {
    return [...this.data.keys()][index - 1]!;
  }
  override nextValue(index: int): unknown {
    return this.data.get(this.nextName(index));
  }
  size(): int {
    return this.data.size;
  }
  set owner(_: unknown) {
    this.data.set('self', this);
  }
}

test('a proxy answers for the names that its class does not declare', () => {
  const store: any = new Store();
  store.gold = 5;
  store.label = 'shop';
  store.later = 'now';
  store.gold++;
  expect([store.gold, store.label, store.later, store['@id'], store.size()]).toEqual([
    6,
    'shop',
    'now',
    'attribute id',
    1,
  ]);
  // Setters see the object that everybody else sees.
  store.owner = 'Ann';
  // The comparison runs before the deletion, which also keeps self out of the iteration checked
  // below.
  expect([store.self === store, delete store.self]).toEqual([true, true]);
  store.wood = 1;
  expect([[...keysOf(store)], valuesOf(store)]).toEqual([
    ['gold', 'wood'],
    [6, 1],
  ]);
  expect(['gold' in store, 'iron' in store, 'label' in store]).toEqual([true, false, true]);
  // What a script's `delete` answers; in strict code, as this is, it throws instead of answering false.
  const remove = (name: string): boolean => Reflect.deleteProperty(store, name);
  // The order matters: the second removal of gold finds nothing in the map and answers false. The
  // declared label can't be removed at all.
  expect([remove('gold'), 'gold' in store, remove('gold'), remove('label')]).toEqual([true, false, false, false]);
  expect([is(store, IDataInput), is(store, Store), `${store}`]).toEqual([false, true, '[object Object]']);
});

test('a proxy without operations says which are missing', () => {
  const bare: any = new Proxy();
  expect(() => bare.name).toThrow(
    'The Proxy class does not implement getProperty. It must be overridden by a subclass.',
  );
  expect(() => (bare.name = 1)).toThrow('setProperty');
  expect(() => bare.__filter()).toThrow('Filter operator not supported on type flash.utils::Proxy.');
});

test('a reviver changes and removes values from the inside out', () => {
  const order: string[] = [];
  const walker = new Walker((key, value) => {
    order.push(key);
    // Returning undefined removes the entry; b and index 1 go, other numbers are doubled, and
    // containers pass through unchanged.
    return key === 'b' || key === '1' ? undefined : typeof value === 'number' ? value * 2 : value;
  });
  // The root needs a holder, here under the empty key. JSON.parse makes __proto__ an ordinary own
  // property, so the walk has to visit it like the rest.
  const root = { '': JSON.parse('{"a": [1, 2, {"b": 3, "c": 4}], "b": null, "__proto__": {"d": 5}}') };
  const result = walker.walk(root, '');
  expect(JSON.stringify(result)).toBe('{"a":[2,null,{"c":8}],"__proto__":{"d":10}}');
  // Removing an element leaves a hole, which JSON prints as null, and the later elements keep
  // their indexes.
  expect([1 in result.a, result.a.length]).toEqual([false, 3]);
  // Children come before their container, so the root's empty key is last and leaves the trailing
  // comma.
  expect(order.join()).toBe('0,1,b,c,2,a,b,d,__proto__,');
});

test('classes without a function behind them answer as if there were nothing', () => {
  const input = new ObjectInput();
  expect([input.readUTF(), input.bytesAvailable, input.readObject()]).toEqual([null, 0, undefined]);
  expect(() => new ObjectOutput().writeBytes({} as ByteArray)).toThrow('Type Coercion failed');

  const products = new ProductManager();
  const paths: unknown[] = [];
  // Records the path and answers false: push returns the new length, which is truthy, so the right
  // side decides.
  products.doDownload = (_, path) => Boolean(paths.push(path)) && false;
  expect(products.download('title', 'setup_1', ['a', 'b'])).toBe(false);
  products.download('title', null, ['.']);
  expect(paths).toEqual(['a/b/setup_1', null]);
  expect(() => products.download('title', 'a.b')).toThrow();
  expect(() => products.download('title', 'a', ['..'])).toThrow();
});
