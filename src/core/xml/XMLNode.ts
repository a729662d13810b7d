/*
 * Holds a tree as chains of linked siblings, with an array of the children beside the chain once
 * it has been asked for. Changes to the tree run through `link` and `removeNode`, which update
 * both. Lookups of namespaces climb the parents, and writing descends through the children.
 */
import { as3 } from '../../kernel/class';
import { Error } from '../../kernel/errors';
import { as, strict } from '../../kernel/types';
import { escapeAttributeValue, escapeElementValue } from './escape';
import { XMLNodeType } from './XMLNodeType';

/** Attribute name → value, in the order of the tag. */
export type Attributes = Record<string, unknown>;

/** A node of the older document model, which knows its neighbours. */
export class XMLNode {
  static {
    as3(this, 'flash.xml::XMLNode');
  }

  nodeType: uint;
  previousSibling: XMLNode | null;
  nextSibling: XMLNode | null;
  parentNode: XMLNode | null;
  firstChild: XMLNode | null;
  lastChild: XMLNode | null;
  /** Name of an element, with its prefix. */
  nodeName: string | null;
  /** Text of any other node. */
  nodeValue: string | null;
  /** @internal Made when somebody asks for it, and kept in step with the chain from then on. */
  _childNodes: XMLNode[] | null;
  /** @internal */
  _attributes: Attributes | null;

  constructor(type: uint, value: string | null) {
    this.nodeType = 0;
    this.previousSibling = null;
    this.nextSibling = null;
    this.parentNode = null;
    this.firstChild = null;
    this.lastChild = null;
    this.nodeName = null;
    this.nodeValue = null;
    this._childNodes = null;
    this._attributes = null;
    this.init(type, value);
  }

  /**
   * Sets either the name or the value and leaves links and attributes as they are.
   */
  init(type: uint, value: string | null): void {
    this.nodeType = type >>> 0;
    if (this.nodeType === XMLNodeType.ELEMENT_NODE) this.nodeName = value;
    else this.nodeValue = value;
  }

  /**
   * Returns the live array, not a copy, so it changes under a caller who moves children while
   * looping over it. Changing the array itself does not touch the chain.
   */
  get childNodes(): XMLNode[] {
    return (this._childNodes ??= [...this.chain()]);
  }

  /**
   * Reading this creates the object. Methods that only look use `_attributes`, which may be null.
   */
  get attributes(): Attributes {
    return (this._attributes ??= Object.create(null) as Attributes);
  }
  set attributes(value: Attributes) {
    this._attributes = value;
  }

  get localName(): string | null {
    // Without a colon `indexOf` gives -1, so the slice starts at 0 and keeps the whole name; "p:b"
    // is cut at 2 and gives "b".
    return this.nodeName && this.nodeName.slice(this.nodeName.indexOf(':') + 1);
  }

  /** The empty text for a name without prefix. */
  get prefix(): string | null {
    // The lower bound of 0 matters: with -1 the slice would return a name without its last letter.
    return this.nodeName && this.nodeName.slice(0, Math.max(0, this.nodeName.indexOf(':')));
  }

  get namespaceURI(): string | null {
    return this.nodeName === null ? null : this.getNamespaceForPrefix(this.prefix!);
  }

  hasChildNodes(): boolean {
    return this.firstChild !== null;
  }

  /**
   * The copy has no parent and is a plain `XMLNode`, also when a document is cloned. Attributes go
   * into an object of its own.
   */
  cloneNode(deep: boolean): XMLNode {
    const isElement = this.nodeType === XMLNodeType.ELEMENT_NODE;
    const copy = new XMLNode(this.nodeType, isElement ? this.nodeName : this.nodeValue);
    if (this._attributes) Object.assign(copy.attributes, this._attributes);
    if (deep) for (const child of this.chain()) copy.appendChild(child.cloneNode(true));
    return copy;
  }

  /**
   * Joins the neighbours, or moves the parent's ends where there is no neighbour. The node keeps
   * its own children, and one without a parent is left alone.
   */
  removeNode(): void {
    const { parentNode: parent, previousSibling: previous, nextSibling: next } = this;
    if (!parent) return;
    if (previous) previous.nextSibling = next;
    else parent.firstChild = next;
    if (next) next.previousSibling = previous;
    else parent.lastChild = previous;
    parent._childNodes?.splice(parent._childNodes.indexOf(this), 1);
    this.parentNode = this.previousSibling = this.nextSibling = null;
  }

  /** A node that is a child already keeps its place. */
  appendChild(node: XMLNode): void {
    const child = strict(node, XMLNode)!;
    // Checked before anything is unlinked, so a refused node keeps its old place.
    this.refuseHolder(child);
    if (child.parentNode !== this) this.link(child, null);
  }

  /** Without a `before`, at the end. */
  insertBefore(node: XMLNode, before: XMLNode | null): void {
    const [child, next] = [strict(node, XMLNode)!, strict(before, XMLNode)];
    if (!next) {
      this.appendChild(child);
      return;
    }
    // A node that is already a child here is refused as well, so it must be removed first to
    // change its place.
    if (next.parentNode !== this || child.parentNode === this) Error.throwError(Error, 2102);
    this.refuseHolder(child);
    this.link(child, next);
  }

  /**
   * Putting a node below itself would close a circle, and the walks up and down the tree would not
   * end.
   */
  private refuseHolder(node: XMLNode): void {
    for (const holder of this.holders()) if (holder === node) Error.throwError(Error, 2103);
  }

  /**
   * Expects that `next` is null or a child of this node, and that `child` is neither a child nor a
   * holder of it.
   */
  private link(child: XMLNode, next: XMLNode | null): void {
    child.removeNode();
    const previous = next ? next.previousSibling : this.lastChild;
    child.parentNode = this;
    child.previousSibling = previous;
    child.nextSibling = next;
    if (previous) previous.nextSibling = child;
    else this.firstChild = child;
    if (next) next.previousSibling = child;
    else this.lastChild = child;
    const list = this._childNodes;
    // With children a and c, putting b before c finds index 1 and gives a, b, c.
    list?.splice(next ? list.indexOf(next) : list.length, 0, child);
  }

  toString(): string {
    if (this.nodeType !== XMLNodeType.ELEMENT_NODE) return escapeElementValue(this.nodeValue ?? '');
    const attributes = Object.entries(this._attributes ?? {}).map(
      ([name, value]) => ` ${name}="${escapeAttributeValue(String(value))}"`,
    );
    const children = [...this.chain()].join('');
    // A node without a name, such as a cloned document, writes no tag of its own.
    if (this.nodeName === null) return attributes.join('') + children;
    const tag = `<${this.nodeName}${attributes.join('')}`;
    return this.firstChild ? `${tag}>${children}</${this.nodeName}>` : `${tag} />`;
  }

  /** Null for a prefix that is declared neither here nor further up; the empty prefix is that of names without one. */
  getNamespaceForPrefix(prefix: string): string | null {
    const name = prefix ? `xmlns:${prefix}` : 'xmlns';
    // The nearest declaration wins, so an inner one hides an outer one of the same prefix.
    for (const { _attributes } of this.holders())
      if (_attributes && Object.keys(_attributes).includes(name)) return as(_attributes[name], String);
    return null;
  }

  getPrefixForNamespace(uri: string): string | null {
    // Cutting six characters leaves "p" of "xmlns:p" and the empty text of "xmlns", which is the
    // default namespace.
    for (const { _attributes } of this.holders())
      for (const [name, value] of Object.entries(_attributes ?? {}))
        if (/^xmlns(:|$)/.test(name) && value === uri) return name.slice('xmlns:'.length);
    return null;
  }

  private *chain(): Generator<XMLNode> {
    // The next sibling is read only after the caller has used the child, so removing that child
    // ends the walk early.
    for (let child = this.firstChild; child; child = child.nextSibling) yield child;
  }

  /** This node and all that hold it, the nearest first. */
  private *holders(): Generator<XMLNode> {
    yield this;
    for (let node = this.parentNode; node; node = node.parentNode) yield node;
  }
}
