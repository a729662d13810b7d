import { as3 } from '../../kernel/class';
import { TypeError } from '../../kernel/errors';
import { as, strict } from '../../kernel/types';
import { StringUtils } from '../utils/text/StringUtils';
import { nodeAccess } from './access';
import { CDATA_TEXT } from './escape';
import { isXMLName } from './isXMLName';
import { Namespace } from './Namespace';
import { parse, XML_NAMESPACE, type ParsedElement, type ParsedName, type ParsedNode } from './parse';
import { QName } from './QName';
import { defineQueryTexts } from './queryTexts';
import { markupOf, textOf } from './serialize';
import { XMLList } from './XMLList';

export type NodeKind = 'element' | 'text' | 'comment' | 'processing-instruction' | 'attribute';

/** What names a child or an attribute ("@id") in a query; "*" stands for all. */
export type XMLName = string | number | QName;

/** A text that is one comment and nothing else. */
const COMMENT = /^[\xa0 \t\n\r]*<!--((?:(?!-->)[^])+)-->[\xa0 \t\n\r]*$/;

/** Names compare by their local part alone, so documents can be asked without knowing their namespaces. */
const LOCAL_ONLY = true;
const UNNAMED = new QName('#text');

/** 0, "0", 7 or "7": stands for an item of a list. */
export const isIndex = (name: unknown): boolean =>
  (typeof name === 'number' || typeof name === 'string') && String(+name | 0) === String(name);

function nameOf({ uri, localName, prefix }: ParsedName, isAttribute = false): QName {
  const name = new QName(uri, localName);
  name._prefix = prefix;
  name._isAttribute = isAttribute;
  return name;
}

const copyOf = (name: QName): QName =>
  nameOf({ uri: name._uri!, localName: name._localName, prefix: name._prefix ?? null }, name._isAttribute);

/** A namespace with just this prefix, be it one that the constructor would not take. */
function declarationOf(prefix: string | null | undefined, uri: string | null): Namespace {
  const namespace = new Namespace('', uri);
  namespace._prefix = prefix;
  return namespace;
}

/**
 * One node of an XML tree, after E4X. Children and attributes can be read, written and deleted as properties, which is what
 * scripts do; our own code calls `child()` and `attribute()`.
 */
export class XML {
  static {
    as3(this, 'XML', { final: true, dynamic: true });
    defineQueryTexts(this.prototype);
  }

  static ignoreComments: boolean = true;
  static ignoreProcessingInstructions: boolean = true;
  /** Trims texts when parsing, and drops those that are blank. */
  static ignoreWhitespace: boolean = true;
  static prettyPrinting: boolean = true;
  static prettyIndent: int = 2;
  static readonly NAMESPACE_ENABLED: boolean = !LOCAL_ONLY;

  /** @internal */
  _nodeKind: NodeKind;
  /** @internal Null for texts and comments. */
  _name: QName | null;
  /** @internal Null for elements. A CDATA section is a text with its markers. */
  _value: string | null;
  /** @internal */
  _children: XML[];
  /** @internal */
  _attributes: XML[];
  /** @internal What the element declares itself. */
  _namespaces: Namespace[];
  /** @internal */
  _parent: XML | null;
  /** @internal */
  _version: string | null;
  /** @internal */
  _encoding: string | null;

  /** A node from a text: an element, a comment, or just a text. A node is copied, an attribute as the text that it is. */
  constructor(value?: unknown) {
    this._nodeKind = 'text';
    this._name = null;
    this._value = null;
    this._children = [];
    this._attributes = [];
    this._namespaces = [];
    this._parent = null;
    this._version = null;
    this._encoding = null;
    // The tree knows its nodes only as they are handed out, so that each has one identity.
    const self = new Proxy(this, nodeAccess) as this;
    const node = value instanceof XMLList && value._children.length === 1 ? value._children[0] : value;
    if (node instanceof XML) return itemsOf(node)[0]!.copy() as this;
    self.__constructor(node instanceof XMLList ? node.toXMLString() : as(node, String));
    return self;
  }

  /** @internal */
  __constructor(text: string | null): void {
    this._value = text;
    if (!text?.includes('<') || CDATA_TEXT.test(text)) return;
    const comment = COMMENT.exec(text);
    if (comment) {
      if (!XML.ignoreComments) this._nodeKind = 'comment';
      this._value = XML.ignoreComments ? '' : comment[1]!;
      return;
    }
    const { root, version, encoding } = parse(text);
    this.__fill(root);
    this._version = version;
    this._encoding = encoding;
    this.normalize();
  }

  /** @internal A node that is not parsed. */
  static __make(kind: NodeKind, name: QName | null, value: string | null): XML {
    const node = new XML();
    node._nodeKind = kind;
    node._name = name;
    node._value = value;
    return node;
  }

  /** @internal An element that holds a text. */
  static __element(name: QName, text: string): XML {
    const element = XML.__make('element', name, null);
    if (text) element.__addChild(XML.__make('text', null, text));
    return element;
  }

  private __fill(element: ParsedElement): void {
    this._nodeKind = 'element';
    this._name = nameOf(element);
    this._value = null;
    this._namespaces = element.namespaces.map(({ prefix, uri }) => declarationOf(prefix, uri));
    for (const attribute of element.attributes)
      this.__addChild(XML.__make('attribute', nameOf(attribute, true), attribute.value));
    for (const child of element.children) {
      const node = XML.__fromNode(child);
      if (node) this.__addChild(node);
    }
  }

  /** @internal Null for a part that the settings leave out. */
  static __fromNode(node: ParsedNode): XML | null {
    switch (node.kind) {
      case 'element': {
        const element = new XML();
        element.__fill(node);
        return element;
      }
      case 'processing-instruction':
        return XML.ignoreProcessingInstructions ? null : XML.__make(node.kind, new QName(node.target), node.value);
      case 'comment':
        return XML.ignoreComments ? null : XML.__make('comment', null, node.value);
      default: {
        const value = XML.ignoreWhitespace ? StringUtils.trim(node.value) : node.value;
        if (!value) return null;
        return XML.__make('text', null, node.kind === 'cdata' ? `<![CDATA[${value}]]>` : value);
      }
    }
  }

  /** Takes over the settings that the object has. */
  static setSettings(settings?: any): void {
    if (!settings) return;
    for (const name of [
      'ignoreComments',
      'ignoreProcessingInstructions',
      'ignoreWhitespace',
      'prettyPrinting',
    ] as const)
      XML[name] = Boolean(settings[name] ?? XML[name]);
    XML.prettyIndent = (settings.prettyIndent ?? XML.prettyIndent) | 0;
  }

  nodeKind(): string {
    return this._nodeKind;
  }

  /** Null for texts and comments. */
  name(): QName | null {
    return this._name;
  }

  localName(): string | null {
    return this._name && this._name._localName;
  }

  parent(): XML | null {
    return this._parent;
  }

  /** Place among the parent's children, or -1. */
  childIndex(): int {
    return this._parent ? this._parent._children.indexOf(this) : -1;
  }

  /** A node is also a list of one. */
  length(): int {
    return 1;
  }

  valueOf(): this {
    return this;
  }

  hasSimpleContent(): boolean {
    if (this._nodeKind === 'element') return !this.hasComplexContent();
    return this._nodeKind === 'text' || this._nodeKind === 'attribute';
  }

  /** True for an element that holds elements. */
  hasComplexContent(): boolean {
    return this._children.some(child => child._nodeKind === 'element');
  }

  children(): XMLList {
    return XMLList.__of(this._children, this);
  }

  attributes(): XMLList {
    return XMLList.__of(this._attributes, this);
  }

  comments(): XMLList {
    return this.__ofKind('comment');
  }

  text(): XMLList {
    return this.__ofKind('text');
  }

  processingInstructions(name: string = '*'): XMLList {
    return this.__ofKind('processing-instruction').processingInstructions(name);
  }

  private __ofKind(kind: NodeKind): XMLList {
    return XMLList.__of(
      this._children.filter(child => child._nodeKind === kind),
      this,
    );
  }

  private __select(nodes: readonly XML[], name: QName): XMLList {
    return XMLList.__of(
      nodes.filter(node => node.__name().__matches(name, LOCAL_ONLY)),
      this,
      name,
    );
  }

  /** The children of a name, or for "@id" the attributes. Of the numbers only 0 has an answer: the node itself. */
  child(name: string | QName): XMLList;
  child(name: XMLName): XMLList | null;
  child(name: XMLName): XMLList | null {
    if (name === '*') return this.children();
    if (isIndex(name)) return +name === 0 ? XMLList.__of([this], this) : null;
    const wanted = this.__toXMLName(name);
    return this.__select(wanted._isAttribute ? this._attributes : this._children, wanted);
  }

  /** With or without "@". */
  attribute(name: XMLName): XMLList {
    return name === '*' ? this.attributes() : this.__select(this._attributes, this.__toAttributeName(name));
  }

  elements(name: XMLName | null = '*'): XMLList {
    return this.__select(
      this._children.filter(child => child._nodeKind === 'element'),
      this.__toXMLName(name || '*'),
    );
  }

  /** Everything of the name below this node, in the order of the document. An attribute name asks this node alone. */
  descendants(name: XMLName | null = '*'): XMLList {
    const wanted = this.__toXMLName(name || '*');
    if (wanted._isAttribute) return XMLList.__of(this.attribute(wanted)._children);
    const found: XML[] = [];
    const visit = (node: XML): void => {
      for (const child of node._children) {
        if (child._nodeKind !== 'element' && !(child._nodeKind === 'text' && wanted._localName === '*')) continue;
        if (child.__name().__matches(wanted, LOCAL_ONLY)) found.push(child);
        visit(child);
      }
    };
    visit(this);
    return XMLList.__of(found);
  }

  /** @internal */
  __descendants(name: XMLName): XMLList {
    return this.descendants(name);
  }

  /** True for the name of an attribute or of an element child. */
  hasOwnProperty(name: PropertyKey | QName): boolean {
    if (isIndex(name)) return Number(name) === 0;
    const wanted = this.__toXMLName(name as XMLName);
    return (
      this._attributes.some(attribute => attribute.__name().__matches(wanted, LOCAL_ONLY)) ||
      this._children.some(child => child._nodeKind === 'element' && child.__name().__matches(wanted, false))
    );
  }

  propertyIsEnumerable(name: PropertyKey): boolean {
    return String(name) === '0';
  }

  contains(value: unknown): boolean {
    return this.__equals(value);
  }

  /** A deep copy, which stands alone. */
  copy(): XML {
    const copy = XML.__make(this._nodeKind, this._name && copyOf(this._name), this._value);
    copy._namespaces = this._namespaces.map(({ _prefix, _uri }) => declarationOf(_prefix, _uri));
    for (const node of [...this._attributes, ...this._children]) copy.__addChild(node.copy());
    return copy;
  }

  /** Joins texts that stand side by side and drops empty ones, in the whole tree below. */
  normalize(): this {
    this.__normalize(0);
    return this;
  }

  private __normalize(first: number): void {
    const children = this._children;
    for (let i = children.length - 1; i >= first; i--) {
      const child = children[i]!;
      if (child._nodeKind === 'element') child.normalize();
      if (child._nodeKind !== 'text') continue;
      const next = children[i + 1];
      if (next?._nodeKind === 'text' && !CDATA_TEXT.test(next._value ?? '')) {
        child._value = (child._value ?? '') + (next._value ?? '');
        next.__setParent(null);
      }
      const value = child._value ?? '';
      if (!(XML.ignoreWhitespace ? StringUtils.trim(value) : value)) child.__setParent(null);
    }
  }

  toJSON(key?: string): unknown {
    return this.toString();
  }

  /** The text of a node that holds no elements; the markup of one that does. */
  toString(): string {
    return this.hasComplexContent() ? this.toXMLString() : textOf(this);
  }

  /** The markup, with the namespaces that it needs; over several lines while `prettyPrinting` is set. */
  toXMLString(indent: int = 0, namespaces: readonly Namespace[] | null = null): string {
    return markupOf(this, indent, namespaces ?? []);
  }

  /** Appends an XML value, the items of a list, or what a text stands for. A lone text takes the name of the last element. */
  appendChild(value: unknown): this {
    if (this._nodeKind !== 'element') return this;
    const items = itemsOf(value);
    if (items.length === 1 && items[0]!._nodeKind === 'text') {
      const last = this._children
        .slice()
        .reverse()
        .find(child => child._nodeKind === 'element');
      if (last) items[0] = XML.__element(copyOf(last._name!), textOf(items[0]!));
    }
    // What leaves its place among the children may bring texts together there.
    const first = items.some(item => item._parent === this) ? 0 : Math.max(0, this._children.length - 1);
    this.__exchange([], this._children.length, items);
    this.__normalize(first);
    return this;
  }

  prependChild(value: unknown): this {
    if (this._nodeKind !== 'element') return this;
    this.__exchange([], 0, itemsOf(value));
    return this.normalize();
  }

  /** Without a `child1`, in front of all others. */
  insertChildAfter(child1: XML | null, child2: XML | null): this {
    const [before, node] = [strict(child1, XML), strict(child2, XML)];
    const index = before ? this._children.indexOf(before) : -1;
    if (node && (index >= 0 || !before)) this.__insert(node, index + 1);
    return this;
  }

  /** Without a `child1`, behind all others. */
  insertChildBefore(child1: XML | null, child2: XML | null): this {
    const [behind, node] = [strict(child1, XML), strict(child2, XML)];
    const index = behind ? this._children.indexOf(behind) : this._children.length;
    if (node && index >= 0) this.__insert(node, index);
    return this;
  }

  private __insert(node: XML, index: number): void {
    if (this._nodeKind === 'element') this.__exchange([], index, itemsOf(node));
  }

  setChildren(value: unknown): this {
    if (this._nodeKind !== 'element') return this;
    this.__exchange(this._children, 0, itemsOf(value));
    return this.normalize();
  }

  /** Puts the value where the children of the name are, if there are any. A number is the place of one child. */
  replace(propertyName: XMLName, value: unknown): this {
    const old = isIndex(propertyName) ? [this._children[+propertyName]] : this.child(propertyName as string)._children;
    if (old[0] && old[0]._nodeKind !== 'attribute')
      this.__exchange(old as XML[], this._children.indexOf(old[0]), itemsOf(value));
    return this;
  }

  /**
   * All edits of the children end here: some go, others come in at `index`. Nodes that stand elsewhere in a tree, here too,
   * are moved.
   */
  private __exchange(old: readonly XML[], index: number, values: readonly XML[]): void {
    const items = [...new Set(values)];
    for (const item of items) if (this.__isAncestor(item)) throw new TypeError('cannot assign parent xml as child');
    const leaving = [...new Set([...old, ...items])].filter(node => node._parent !== null);
    const before = leaving.filter(node => node._parent === this && this._children.indexOf(node) < index).length;
    for (const node of leaving) node.__setParent(null);
    this._children.splice(index - before, 0, ...items);
    for (const item of items) item._parent = this;
  }

  /** True when the node is this one or holds it. */
  private __isAncestor(node: XML): boolean {
    return node === this || (this._parent?.__isAncestor(node) ?? false);
  }

  /** Takes the node out of its tree. To put it into another one is the caller's part. */
  private __setParent(parent: XML | null): void {
    if (this._parent) {
      const siblings = this._nodeKind === 'attribute' ? this._parent._attributes : this._parent._children;
      const index = siblings.indexOf(this);
      if (index >= 0) siblings.splice(index, 1);
    }
    this._parent = parent;
  }

  /** @internal Appends a new child or attribute as it is. */
  __addChild(node: XML): void {
    node.__setParent(this);
    (node._nodeKind === 'attribute' ? this._attributes : this._children).push(node);
  }

  /**
   * @internal What `node.name = value` does. The value takes the place of the first child of the name, and the others go.
   * Anything but an XML value becomes the text of a new element. A name that no element can have writes nothing.
   */
  __setChild(name: string, value: unknown): void {
    if (this._nodeKind !== 'element') return;
    if (name === '*') {
      this.__exchange(this._children, 0, itemsOf(value));
      return;
    }
    const wanted = this.__toXMLName(name);
    if (!isXMLName(wanted._localName)) return;
    const values = value instanceof XML || value instanceof XMLList ? itemsOf(value) : [String(value)];
    const items = values.map(item =>
      item instanceof XML && item._nodeKind !== 'text' ? item : XML.__element(copyOf(wanted), String(item)),
    );
    const old = this.__select(this._children, wanted)._children;
    this.__exchange(old, old[0] ? this._children.indexOf(old[0]) : this._children.length, items);
  }

  /** @internal What `node.@name = value` does. An attribute node in place of the name is taken over itself. */
  __setAttribute(name: string | XML, value: unknown): void {
    const text = as(value, String);
    if (name instanceof XML) {
      if (name._nodeKind !== 'attribute') return;
      const present = this.__attributeNamed(name._name!);
      if (!present && !text) return;
      if (!present) this.__addChild(name);
      (present ?? name)._value = text;
      return;
    }
    if (/^xmlns(:|$)/.test(name)) {
      if (text !== null) this.addNamespace(declarationOf(name.slice('xmlns:'.length) || undefined, text));
      return;
    }
    const wanted = this.__toAttributeName(name);
    if (this._nodeKind !== 'element' || !isXMLName(wanted._localName)) return;
    const present = this.__attributeNamed(wanted);
    if (present) present._value = text;
    else this.__addChild(XML.__make('attribute', wanted, text));
  }

  private __attributeNamed(name: QName): XML | undefined {
    return this._attributes.find(attribute => attribute.__name().__equals(name, LOCAL_ONLY));
  }

  /** @internal Removes a child, an attribute that equals the given one, or all of a name. True when something went. */
  __removeChild(child: XML | XMLName | null): boolean {
    if (!child) return false;
    if (!(child instanceof XML)) return this.__removeChildByName(child);
    const node =
      child._nodeKind === 'attribute'
        ? this._attributes.find(attribute => attribute.__equals(child))
        : this._children.find(own => own === child);
    node?.__setParent(null);
    return node !== undefined;
  }

  /** @internal */
  __removeChildByName(name: XMLName): boolean {
    const wanted = this.__toXMLName(name);
    const nodes = this.__select(wanted._isAttribute ? this._attributes : this._children, wanted)._children;
    for (const node of nodes) node.__setParent(null);
    return nodes.length > 0;
  }

  /** @internal Puts a node or the items of a list in the place of a child. Other values change nothing. */
  __replaceChildAt(index: number, value: unknown): void {
    if (this._nodeKind !== 'element') return;
    if (!(value instanceof XMLList) && !(value instanceof XML && value._nodeKind !== 'attribute')) return;
    this.__exchange(this._children.slice(index, index + 1), Math.min(index, this._children.length), itemsOf(value));
  }

  /** Declares a namespace; one with the same prefix gives way. */
  addNamespace(value: Namespace | string): this {
    const namespace = value instanceof Namespace ? value : new Namespace(value);
    const prefix = namespace._prefix;
    if (this._nodeKind !== 'element' || prefix === null || (prefix === '' && this._name!._uri === '')) return this;
    const samePrefix = (other: Namespace): boolean => (other._prefix ?? null) === (prefix ?? null);
    const index = this._namespaces.findIndex(samePrefix);
    this._namespaces.splice(index < 0 ? this._namespaces.length : index, 1, namespace);
    // The prefix may mean something else now. Names find their own again by the address.
    for (const { _name } of [this, ...this._attributes])
      if ((_name!._prefix ?? null) === (prefix ?? null)) _name!._prefix = null;
    return this;
  }

  /** Takes back a declaration, here and below, unless it is the very one that a name of the element uses. */
  removeNamespace(value: Namespace | string): this {
    if (this._nodeKind !== 'element') return this;
    const namespace = value instanceof Namespace ? value : new Namespace(value);
    const isUsed = [this, ...this._attributes].some(
      ({ _name }) => _name!.__getNamespace(this._namespaces) === namespace,
    );
    if (!isUsed)
      this._namespaces = this._namespaces.filter(
        ({ _prefix, _uri }) =>
          _uri !== namespace._uri || ((namespace._prefix ?? null) !== null && _prefix !== namespace._prefix),
      );
    for (const child of this._children) child.removeNamespace(namespace);
    return this;
  }

  setNamespace(value: Namespace | string): void {
    if (this._nodeKind !== 'element' && this._nodeKind !== 'attribute') return;
    const namespace = new Namespace(value);
    this._name = new QName(namespace, this._name);
    this._name._isAttribute = this._nodeKind === 'attribute';
    (this._nodeKind === 'attribute' ? this._parent : this)?.addNamespace(namespace);
  }

  /** The namespace of the node's own name, or the one that a prefix stands for here. */
  namespace(prefix: string | null = null): Namespace | null {
    if (prefix)
      return (
        this._namespaces.find(namespace => namespace._prefix === String(prefix)) ??
        this._parent?.namespace(prefix) ??
        null
      );
    if (this._nodeKind !== 'element' && this._nodeKind !== 'attribute') return null;
    return this._name!.__getNamespace(this.namespaceDeclarations());
  }

  /** What the element declares itself. */
  namespaceDeclarations(): Namespace[] {
    return [...this._namespaces];
  }

  /** What is declared here or further up; the nearest declaration of a prefix holds. */
  inScopeNamespaces(): Namespace[] {
    const own = this._namespaces;
    const outer = this._parent?.inScopeNamespaces() ?? [];
    return own.concat(outer.filter(({ _prefix }) => !own.some(hiding => (hiding._prefix ?? '') === (_prefix ?? ''))));
  }

  setName(name: unknown): void {
    if (!this._name) return;
    const renamed = name instanceof QName ? copyOf(name) : this.__qualify(name as XMLName);
    if (!isXMLName(renamed._localName)) throw new TypeError('invalid element name');
    renamed._isAttribute = this._nodeKind === 'attribute';
    this._name = renamed;
  }

  setLocalName(name: unknown): void {
    const localName = name instanceof QName ? name._localName : String(name);
    if (!isXMLName(localName)) throw new TypeError('invalid element name');
    if (this._name) this._name._localName = localName;
  }

  /** @internal A name for every node, also for those that have none. */
  __name(): QName {
    return this._name ?? UNNAMED;
  }

  /** @internal */
  __getValue(): string | null {
    return this._value;
  }

  /** @internal */
  __text(): XMLList {
    return this.text();
  }

  /** @internal True for an attribute of the name, and of the value if one is given. */
  __hasAttribute(name: XMLName | XML, value: string | null = null): boolean {
    const [wanted, text] = name instanceof XML ? [name.__name(), name._value] : [new QName(name), value];
    const attribute = this._attributes.find(node => node.__name().__matches(wanted, LOCAL_ONLY));
    return attribute !== undefined && (!text || attribute._value === text);
  }

  /** @internal Equal kinds, names, values, attributes in any order, and children one by one. */
  __equals(other: unknown): boolean {
    return (
      other instanceof XML &&
      this._nodeKind === other._nodeKind &&
      this.__name().__equals(other.__name(), LOCAL_ONLY) &&
      this._value === other._value &&
      this._attributes.length === other._attributes.length &&
      this._attributes.every(({ _name, _value }) => other.__attributeNamed(_name!)?._value === _value) &&
      this._children.length === other._children.length &&
      this._children.every((child, i) => child.__equals(other._children[i]))
    );
  }

  /** @internal Takes the tree apart, so that nothing keeps it alive as a whole. */
  __dispose(): void {
    for (const child of [...this._children, ...this._attributes]) child.__dispose();
    this.__setParent(null);
  }

  /** @internal The sequence of a loop: a node is a list of itself. */
  __iterator(values: boolean): unknown[] {
    return [values ? this : '0'];
  }

  /** @internal The qualified name that a query asks for. */
  __toXMLName(name: XMLName): QName {
    if (name instanceof QName ? name._isAttribute : String(name).startsWith('@')) return this.__toAttributeName(name);
    if (isIndex(name)) throw new TypeError('invalid element name');
    return this.__qualify(name);
  }

  /** @internal With or without "@". */
  __toAttributeName(name: XMLName): QName {
    const wanted = this.__qualify(name instanceof QName ? name : String(name).replace(/^@/, ''));
    wanted._isAttribute = true;
    return wanted;
  }

  private __qualify(name: XMLName): QName {
    if (name instanceof QName) return new QName(name);
    const text = String(name);
    const colon = text.indexOf(':');
    if (colon < 0) return new QName(text);
    const prefix = text.slice(0, colon);
    const uri = prefix === 'xml' ? XML_NAMESPACE : (this.namespace(prefix)?._uri ?? '');
    return nameOf({
      prefix,
      localName: text.slice(text.lastIndexOf(':') + 1),
      uri,
    });
  }
}

/** The nodes that a value stands for among children: an attribute gives a text, and any other value what it parses to. */
function itemsOf(value: unknown): XML[] {
  const nodes = value instanceof XMLList ? value._children : [value instanceof XML ? value : new XML(value)];
  return nodes.map(node => (node._nodeKind === 'attribute' ? XML.__make('text', null, node._value) : node));
}
