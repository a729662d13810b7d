/* oxlint-disable typescript/no-unsafe-declaration-merging -- the class makes the interface's members from tables */
import { as3 } from '../../kernel/class';
import { Error, TypeError } from '../../kernel/errors';
import { native } from '../../kernel/metaTags';
import { as } from '../../kernel/types';
import { listAccess } from './access';
import { QName } from './QName';
import { defineQueryTexts } from './queryTexts';
import { isIndex, XML, type XMLName } from './XML';

/** What a list does through its only item. */
const ITEM_METHODS = [
  'addNamespace',
  'appendChild',
  'childIndex',
  'insertChildAfter',
  'insertChildBefore',
  'localName',
  'name',
  'namespace',
  'namespaceDeclarations',
  'nodeKind',
  'prependChild',
  'removeNamespace',
  'replace',
  'setChildren',
  'setLocalName',
  'setName',
  'setNamespace',
] as const;

/** What a list does as the text or number that it stands for. */
const TEXT_METHODS =
  'anchor charAt charCodeAt codePointAt indexOf lastIndexOf localeCompare match search slice split substr substring toLocaleLowerCase toLocaleUpperCase toLowerCase toUpperCase trim';
const NUMBER_METHODS = 'toExponential toFixed toPrecision';

export interface XMLList extends Pick<XML, (typeof ITEM_METHODS)[number]> {
  readonly [index: number]: XML | undefined;
}

/**
 * The nodes that a query has found, in order. A list remembers what it was asked of, so that writing into it writes into the
 * tree.
 */
export class XMLList {
  static {
    as3(this, 'XMLList', {
      final: true,
      dynamic: true,
      meta: [native('XMLListObject', 'XMLListClass', { construct: 'override', gc: 'exact' })],
    });
    defineQueryTexts(this.prototype);
    const define = (name: string, value: (this: XMLList, ...values: any[]) => unknown): void => {
      Object.defineProperty(this.prototype, name, { value, writable: true, configurable: true });
    };
    for (const name of ITEM_METHODS)
      define(name, function (...values) {
        const [item] = this._children;
        if (!item || this._children.length > 1) Error.throwError(TypeError, 1086, name);
        return (XML.prototype[name] as (...values: unknown[]) => unknown).apply(item, values);
      });
    for (const name of TEXT_METHODS.split(' '))
      define(name, function (...values) {
        return (String(this) as any)[name](...values);
      });
    for (const name of NUMBER_METHODS.split(' '))
      define(name, function (...values) {
        return (Number(String(this)) as any)[name](...values);
      });
  }

  /** @internal */
  _children: XML[];
  /** @internal What the query was put to: writes go there. */
  _targetObject: XML | XMLList | null;
  /** @internal The name that it asked for. */
  _targetProperty: QName | null;

  /** The nodes that a text holds side by side. */
  constructor(value?: unknown) {
    this._children = [];
    this._targetObject = null;
    this._targetProperty = null;
    const text = value instanceof XML || value instanceof XMLList ? value.toXMLString() : as(value, String);
    if (text) return new XML(`<root>${text}</root>`).children() as this;
    return new Proxy(this, listAccess) as this;
  }

  /** @internal */
  static __of(
    items: readonly XML[],
    targetObject: XML | XMLList | null = null,
    targetProperty: QName | null = null,
  ): XMLList {
    const list = new XMLList();
    list._children = [...items];
    list._targetObject = targetObject;
    list._targetProperty = targetProperty;
    return list;
  }

  /** What all items answer, in one list. */
  private __join(query: (item: XML) => XMLList | null, property: QName | null = null): XMLList {
    const found = this._children.flatMap(item => query(item)?._children ?? []);
    // Only where it is clear in which element something new would have its place can the result be written to.
    if (property && this._children.length < 2) return XMLList.__of(found, this._children[0] ?? this, property);
    return XMLList.__of(found);
  }

  attribute(name: XMLName): XMLList {
    return this.__join(item => item.attribute(name));
  }

  attributes(): XMLList {
    return this.__join(item => item.attributes());
  }

  /** Of a number the item at that place, as a list; else what the items' `child` gives. */
  child(name: XMLName): XMLList {
    if (!isIndex(name)) return this.__join(item => item.child(name));
    const item = this._children[+name];
    return item ? XMLList.__of([item], item) : XMLList.__of([]);
  }

  children(): XMLList {
    return this.__join(item => item.children());
  }

  comments(): XMLList {
    return this.__join(item => item.comments());
  }

  descendants(name: XMLName | null = '*'): XMLList {
    return this.__join(item => item.descendants(name));
  }

  elements(name: XMLName | null = '*'): XMLList {
    return this.__join(item => item.elements(name), name && name !== '*' ? this.__named(name) : null);
  }

  text(): XMLList {
    return this.__join(item => item.text());
  }

  /** @internal */
  __descendants(name: XMLName): XMLList {
    return this.descendants(name);
  }

  /** @internal */
  __text(): XMLList {
    return this.text();
  }

  private __named(name: XMLName): QName {
    return (this._children[0] ?? new XML()).__toXMLName(name);
  }

  /** Of the items themselves, the instructions for a target; "*" stands for all. */
  processingInstructions(name: string | null = '*'): XMLList {
    return XMLList.__of(
      this._children.filter(
        item => item._nodeKind === 'processing-instruction' && (name === '*' || item.localName() === name),
      ),
    );
  }

  /** @internal What `list.(@id == 7)` gives: the items for which the function answers true. */
  __filter(isWanted: (item: XML) => unknown): XMLList {
    return XMLList.__of(this._children.filter(item => isWanted(item)));
  }

  contains(value: unknown): boolean {
    return this._children.some(item => item.__equals(value));
  }

  copy(): XMLList {
    return XMLList.__of(this._children.map(item => item.copy()));
  }

  hasComplexContent(): boolean {
    return this._children.length === 1
      ? this._children[0]!.hasComplexContent()
      : this._children.some(item => item._nodeKind === 'element');
  }

  hasSimpleContent(): boolean {
    return !this.hasComplexContent();
  }

  hasOwnProperty(name: PropertyKey | QName): boolean {
    return isIndex(name)
      ? this._children[+String(name)] !== undefined
      : this._children.some(i => i.hasOwnProperty(name));
  }

  propertyIsEnumerable(name: PropertyKey): boolean {
    return isIndex(name) && this.hasOwnProperty(name);
  }

  length(): int {
    return this._children.length;
  }

  normalize(): this {
    for (const item of this._children) item.normalize();
    return this;
  }

  /** The parent that all items share, or null. */
  parent(): XML | null {
    const parent = this._children[0]?._parent ?? null;
    return this._children.every(item => item._parent === parent) ? parent : null;
  }

  toJSON(key?: string): unknown {
    return this.toString();
  }

  /** The text of simple content; else the markup. */
  toString(): string {
    return this.hasComplexContent() ? this.toXMLString() : this._children.join('');
  }

  toXMLString(): string {
    return this._children.map(item => item.toXMLString()).join(XML.prettyPrinting ? '\n' : '');
  }

  valueOf(): this {
    return this;
  }

  [Symbol.iterator](): IterableIterator<XML> {
    return this._children[Symbol.iterator]();
  }

  /** @internal Places or items, for loops. */
  __iterator(values: boolean): unknown[] {
    return values ? [...this._children] : this._children.map((_, i) => String(i));
  }

  /** @internal What `list + value` gives. */
  __plus(value: unknown): unknown {
    if (value instanceof XML || value instanceof XMLList) {
      const isNode = value instanceof XML;
      const items = this._children.concat(isNode ? value : value._children);
      return isNode ? XMLList.__of(items, value) : XMLList.__of(items, value._targetObject, value._targetProperty);
    }
    const text = this.toString();
    if (typeof value === 'number' && Number.isNaN(value)) return NaN;
    const isSum = typeof value !== 'string' && !Number.isNaN(+text) && !Number.isNaN(Number(value));
    return isSum ? +text + Number(value) : text + String(value);
  }

  /** @internal Adds at the end of the list and, in the tree, behind the items that the query has found there. */
  __append(value: unknown): void {
    const [target, property] = [this._targetObject, this._targetProperty];
    const nodes = value instanceof XMLList ? [...value._children] : [this.__itemFrom(value)];
    for (const node of nodes) {
      const last = property && target?.child(property)?._children.pop();
      if (last) last._parent?.insertChildAfter(last, node);
      else target?.appendChild(node);
      this._children.push(node);
    }
  }

  private __itemFrom(value: unknown): XML {
    if (value instanceof XML) return value;
    return this._targetProperty ? XML.__element(new QName(this._targetProperty), String(value)) : new XML(value);
  }

  /** @internal Puts a node or the items of a list in the place of an item. Any other value becomes the item's content. */
  __replaceChildAt(index: number, value: unknown): void {
    const item = this._children[index]!;
    if (value instanceof XML || value instanceof XMLList) {
      const nodes = value instanceof XML ? [value] : [...value._children];
      item._parent?.__replaceChildAt(item.childIndex(), value);
      this._children.splice(index, 1, ...nodes);
    } else if (item._nodeKind === 'element') item.setChildren(XML.__make('text', null, String(value)));
    else item._value = String(value);
  }

  /** @internal Takes an item out of the list and out of its tree. */
  __removeChildAt(index: number): void {
    const [item] = this._children.splice(index, 1);
    item?._parent?.__removeChild(item);
  }

  /** @internal Removes by place, by name from the only item, or the given nodes. */
  __removeChild(value: unknown): void {
    if (value instanceof XMLList) for (const item of value._children.slice()) this.__removeChild(item);
    else if (value instanceof XML) {
      for (let i = this._children.length - 1; i >= 0; i--) if (this._children[i] === value) this.__removeChildAt(i);
    } else if (isIndex(value)) this.__removeChildAt(Number(value));
    else if (this._children.length === 1) this._children[0]!.__removeChild(value as XMLName);
  }

  /**
   * @internal Gives an empty list the element that it asked for, so that `a.b.c = 1` works without a `b`. False when it is
   * not clear where that element would stand.
   */
  __connect(): boolean {
    const [target, property] = [this._targetObject, this._targetProperty];
    if (!target || !property || property._isAttribute || property._localName === '*') return false;
    if (target instanceof XMLList && target._children.length !== 1 && !target.__connect()) return false;
    const holder = target instanceof XMLList ? target._children[0]! : target;
    if (holder._nodeKind !== 'element') return false;
    const element = XML.__element(new QName(property), '');
    holder.appendChild(element);
    this._children.push(element);
    return true;
  }
}
