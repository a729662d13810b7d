import { as3, registeredClassOf } from '../../kernel/class';
import { memberTypes } from '../../kernel/classInfo';
import { Error, TypeError } from '../../kernel/errors';
import { QName } from '../xml/QName';

const missing = (id: int, operation: string): never => {
  throw new Error(`The Proxy class does not implement ${operation}. It must be overridden by a subclass.`, id);
};

/** What the platform and the kernel ask of any object: symbols, and which interfaces it has. */
const isMarker = (name: PropertyKey): boolean => typeof name === 'symbol' || String(name).startsWith('implements_');

const isDeclared = (target: Proxy, name: PropertyKey): boolean =>
  name in target || isMarker(name) || memberTypes(registeredClassOf(target)).has(String(name));

const routes: ProxyHandler<Proxy> = {
  get: (target, name, self) =>
    isDeclared(target, name) ? Reflect.get(target, name, self) : self.getProperty(Proxy.__convertName(name)),
  set(target, name, value, self) {
    if (isDeclared(target, name)) return Reflect.set(target, name, value, self);
    self.setProperty(Proxy.__convertName(name), value);
    return true;
  },
  has: (target, name) => (isMarker(name) ? name in target : isDeclared(target, name) || target.hasProperty(name)),
  // False is what a script's `delete` answers then. In strict code it throws, whatever we do: `Reflect.deleteProperty` doesn't.
  deleteProperty: (target, name) => !isDeclared(target, name) && target.deleteProperty(name),
};

/**
 * Base of classes that answer for members which they do not declare: reads, writes, tests and deletes of other names go
 * to the operations below, and so do loops.
 */
export class Proxy {
  static {
    as3(this, 'flash.utils::Proxy', { fields: { __weakKeys: false } });
  }

  /** @internal */
  declare readonly __weakKeys: boolean;

  constructor() {
    return new globalThis.Proxy(this, routes);
  }

  getProperty(name: any): any {
    missing(2088, 'getProperty');
  }

  setProperty(name: any, value: any): void {
    missing(2089, 'setProperty');
  }

  callProperty(name: any, ...values: any[]): any {
    missing(2090, 'callProperty');
  }

  hasProperty(name: any): boolean {
    return missing(2091, 'hasProperty');
  }

  deleteProperty(name: any): boolean {
    return missing(2092, 'deleteProperty');
  }

  getDescendants(name: any): any {
    missing(2093, 'getDescendants');
  }

  /** The number that follows in a loop, from 0 on; 0 ends it. */
  nextNameIndex(index: int): int {
    return missing(2105, 'nextNameIndex');
  }

  nextName(index: int): string {
    return missing(2106, 'nextName');
  }

  nextValue(index: int): any {
    missing(2107, 'nextValue');
  }

  isAttribute(name: any): boolean {
    return false;
  }

  /** @internal */
  __iterator(values: boolean): unknown[] {
    const list: unknown[] = [];
    for (let index = this.nextNameIndex(0); index > 0; index = this.nextNameIndex(index))
      list.push(values ? this.nextValue(index) : this.nextName(index));
    return list;
  }

  /** @internal */
  __descendants(name: unknown): any {
    return this.getDescendants(Proxy.__convertName(name));
  }

  /** @internal */
  __filter(): never {
    const { __className } = registeredClassOf(this) as unknown as { __className: string };
    throw new TypeError(`Filter operator not supported on type ${__className}.`, 1123);
  }

  /** @internal "@id" names an attribute. */
  static __convertName(name: unknown): QName {
    const text = String(name);
    const isAttribute = text.startsWith('@');
    const result = new QName('', isAttribute ? text.slice(1) : text);
    result._isAttribute = isAttribute;
    return result;
  }
}
