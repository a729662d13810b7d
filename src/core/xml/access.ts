/**
 * E4X expressions: `node.item`, `node['@id']`, `list[0]` and their writes and deletes. The members of a class come first, so
 * `node.copy` is the method and never a child of that name. Only "text" and "name", which are common names of elements, can
 * be both.
 */
import { Error, TypeError } from '../../kernel/errors';
import type { XML } from './XML';
import { XMLList } from './XMLList';

const isField = (target: object, key: PropertyKey): boolean => Object.prototype.hasOwnProperty.call(target, key);
/** `__proto__` is a name like any other here. */
const isMember = (target: object, key: string): boolean => key in target && key !== '__proto__';

/** `node.name` before anybody knows whether it will be called or read: a method and the list of those elements in one. */
function methodOrElements(owner: XML | XMLList, key: 'text' | 'name'): unknown {
  let list: XMLList | undefined;
  const elements = (): XMLList => (list ??= owner.elements(key));
  const method = Object.getPrototypeOf(owner)[key] as (...values: unknown[]) => unknown;
  return new Proxy(() => {}, {
    apply: (_, __, values) => Reflect.apply(method, owner, values),
    // What tells functions from classes asks for a prototype.
    get: (_, name) => (name === 'prototype' ? undefined : Reflect.get(elements(), name)),
    set: (_, name, value) => Reflect.set(elements(), name, value),
    has: (_, name) => Reflect.has(elements(), name),
    deleteProperty: (_, name) => Reflect.deleteProperty(elements(), name),
    getPrototypeOf: () => XMLList.prototype,
  });
}

export const nodeAccess: ProxyHandler<XML> = {
  get(node, key, self) {
    if (typeof key === 'symbol') return Reflect.get(node, key);
    if (key === 'text' || key === 'name') return methodOrElements(self, key);
    if (isMember(node, key)) return node[key as keyof XML];
    if (!Number.isNaN(+key)) return +key === 0 ? self : undefined;
    return self[key.startsWith('@') ? 'attribute' : key === '*' ? 'child' : 'elements'](key);
  },

  set(node, key, value, self) {
    if (typeof key === 'symbol' || isField(node, key)) return Reflect.set(node, key, value);
    if (!Number.isNaN(+key)) Error.throwError(TypeError, 1087);
    if (key === '@*') {
      for (const attribute of node._attributes.slice(1)) self.__removeChild(attribute);
      if (node._attributes[0]) self.__setAttribute(node._attributes[0], value);
    } else if (key.startsWith('@')) self.__setAttribute(key.slice(1), value);
    else self.__setChild(key, value);
    return true;
  },

  has: (node, key) => (typeof key === 'symbol' || isMember(node, key) ? key in node : node.hasOwnProperty(key)),

  deleteProperty(node, key) {
    if (typeof key === 'symbol' || isField(node, key) || !Number.isNaN(+key)) return false;
    // A name that selects nothing is no failure: `delete` would throw.
    node.__removeChildByName(key);
    return true;
  },
};

/** The number that a key stands for in a list, or -1. The empty text is 0 here. */
const indexOf = (key: string): number => (+key === (+key | 0) ? +key : -1);

export const listAccess: ProxyHandler<XMLList> = {
  get(list, key, self) {
    if (typeof key === 'symbol') return Reflect.get(list, key);
    if (key === 'text' || key === 'name') return methodOrElements(self, key);
    if (isMember(list, key)) return list[key as keyof XMLList];
    if (!Number.isNaN(+key)) return list._children[indexOf(key)];
    return self[key.startsWith('@') ? 'attribute' : key === '*' ? 'child' : 'elements'](key);
  },

  set(list, key, value, self) {
    if (typeof key === 'symbol' || isField(list, key)) return Reflect.set(list, key, value);
    if (!Number.isNaN(+key)) {
      if (+key < list._children.length) self.__replaceChildAt(Math.max(0, indexOf(key)), value);
      else self.__append(value);
      return true;
    }
    if (list._children.length > 1) Error.throwError(TypeError, 1089);
    if (list._children.length === 0 && !self.__connect()) return true;
    const [item] = list._children as [XML];
    return item._nodeKind === 'attribute' || Reflect.set(item, key, value);
  },

  has: (list, key) => (typeof key === 'symbol' || isMember(list, key) ? key in list : list.hasOwnProperty(key)),

  deleteProperty(list, key) {
    if (typeof key === 'symbol' || isField(list, key)) return false;
    if (!Number.isNaN(+key)) list.__removeChildAt(indexOf(key));
    else for (const item of list._children) Reflect.deleteProperty(item, key);
    return true;
  },
};
