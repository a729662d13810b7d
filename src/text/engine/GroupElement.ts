import type { Vector } from '../../core/vector/defineVector';
import { VectorContentElement } from '../../core/vector/vectors';
import type { EventDispatcher } from '../../events/EventDispatcher';
import { as3 } from '../../kernel/class';
import { ArgumentError, Error, RangeError } from '../../kernel/errors';
import { native, version } from '../../kernel/metaTags';
import { strict } from '../../kernel/types';
import { ContentElement } from './ContentElement';
import type { ElementFormat } from './ElementFormat';
import type { TextBlock } from './TextBlock';
import { TextElement } from './TextElement';

type Elements = Vector<ContentElement>;

/** Elements one after the other. Edits of the list reach lines only when the block formats its content again. */
export class GroupElement extends ContentElement {
  static {
    as3(this, 'flash.text.engine::GroupElement', {
      final: true,
      meta: [native('GroupElementObject', 'GroupElementClass'), version('10')],
    });
  }

  /** @internal Each edit puts a new list in its place. */
  _elements: Elements = new VectorContentElement();

  constructor(
    elements: Elements | null = null,
    elementFormat: ElementFormat | null = null,
    eventMirror: EventDispatcher | null = null,
    textRotation: string | null = 'rotate0',
  ) {
    super(elementFormat, eventMirror, textRotation);
    const added = strict(elements, VectorContentElement) as Elements | null;
    if (!this.__checkElements(added)) Error.throwError(ArgumentError, 2004);
    this.__setElements(added);
  }

  get elementCount(): int {
    return this._elements.length;
  }

  override get rawText(): string {
    return Array.from(this._elements, element => element.rawText ?? '').join('');
  }

  override get text(): string {
    return Array.from(this._elements, element => element.text ?? '').join('');
  }

  getElementAt(index: int): ContentElement {
    return this._elements[this.__checkIndex(index)]!;
  }

  /** −1 for an element that is no child. */
  getElementIndex(element: ContentElement): int {
    return this._elements.indexOf(strict(element, ContentElement)!);
  }

  /** The child that holds a character of the raw text. */
  getElementAtCharIndex(charIndex: int): ContentElement {
    let rest = charIndex | 0;
    if (rest >= 0)
      for (const element of this._elements) {
        const length = element.rawText?.length ?? 0;
        if (rest < length) return element;
        rest -= length;
      }
    return Error.throwError(RangeError, 2006);
  }

  /** Adds elements behind those that are there. */
  setElements(elements: Elements | null): void {
    const added = strict(elements, VectorContentElement) as Elements | null;
    if (!this.__checkElements(added)) Error.throwError(RangeError, 2004);
    this.__setElements(added);
  }

  /** Moves children into a new group that takes their place. */
  groupElements(beginIndex: int, endIndex: int): GroupElement {
    const [begin, end] = this.__checkRange(beginIndex, endIndex);
    const moved = this._elements.slice(begin, end);
    for (const element of moved) {
      element.__setGroupElement(null);
      element.__setTextBlock(null);
    }
    const group = new GroupElement(moved);
    this.__replace(begin, end, [group]);
    return group;
  }

  /** Puts the children of a group in its place. The group still lists them. */
  ungroupElements(groupIndex: int): void {
    const index = this.__checkIndex(groupIndex);
    const group = this._elements[index]!;
    if (!(group instanceof GroupElement)) Error.throwError(RangeError, 2004);
    group.__setGroupElement(null);
    this.__replace(index, index + 1, group._elements);
  }

  /** Joins neighbouring texts in the first of them. */
  mergeTextElements(beginIndex: int, endIndex: int): TextElement {
    const [begin, end] = this.__checkRange(beginIndex, endIndex);
    const texts = this._elements.slice(begin, Math.max(end, begin + 1));
    if (!texts.every(element => element instanceof TextElement)) Error.throwError(ArgumentError, 2004);
    const [first, ...others] = texts as TextElement[];
    for (const element of others) {
      first!.__merge(element);
      element.__setGroupElement(null);
    }
    this.__replace(begin, begin + texts.length, [first!]);
    return first!;
  }

  /** Cuts a text in two and gives the second, which follows the first. */
  splitTextElement(elementIndex: int, splitIndex: int): TextElement {
    const index = this.__checkIndex(elementIndex);
    const element = this._elements[index]!;
    if (!(element instanceof TextElement)) Error.throwError(ArgumentError, 2004);
    const tail = element.__split(splitIndex);
    this.__replace(index + 1, index + 1, [tail]);
    return tail;
  }

  /** Gives the elements that have left, or null for a group that was empty. */
  replaceElements(beginIndex: int, endIndex: int, newElements: Elements | null): Elements | null {
    const begin = beginIndex | 0;
    const end = endIndex | 0;
    const added = strict(newElements, VectorContentElement) as Elements | null;
    const { length } = this._elements;
    if (begin < 0 || end < begin || end > length) Error.throwError(RangeError, 2006);
    if (!this.__checkElements(added)) Error.throwError(ArgumentError, 2004);
    const removed = this._elements.slice(begin, end);
    for (const element of removed) element.__setGroupElement(null);
    this.__replace(begin, end, added ?? []);
    return length ? removed : null;
  }

  toString(): string {
    return '[object GroupElement]';
  }

  /** @internal Whether the elements can become children. None may hold this group, or walks through the content would not end. */
  __checkElements(elements: Elements | null): boolean {
    const seen = new Set<ContentElement>(this._elements);
    for (const element of elements ?? []) {
      if (!(element instanceof ContentElement) || element._groupElement || element._textBlock || seen.has(element))
        return false;
      if (element instanceof GroupElement && element.__holds(this)) return false;
      seen.add(element);
    }
    return true;
  }

  /** @internal Goes by the lists: a group that was dissolved still lists its children, though they have another parent. */
  __holds(group: GroupElement): boolean {
    return group === this || this._elements.some(element => element instanceof GroupElement && element.__holds(group));
  }

  /** @internal */
  __setElements(elements: Elements | null): void {
    if (elements) this.__replace(this._elements.length, this._elements.length, elements);
  }

  override __setTextBlock(block: TextBlock | null): void {
    super.__setTextBlock(block);
    for (const element of this._elements) element.__setTextBlock(block);
  }

  private __replace(begin: int, end: int, added: readonly ContentElement[]): void {
    const { _elements: before } = this;
    this._elements = VectorContentElement.from([...before.slice(0, begin), ...added, ...before.slice(end)]);
    for (const element of added) element.__setGroupElement(this);
  }

  private __checkIndex(index: int): int {
    const i = index | 0;
    return i >= 0 && i < this._elements.length ? i : Error.throwError(RangeError, 2006);
  }

  /** A run that begins at a child; it may be empty. */
  private __checkRange(beginIndex: int, endIndex: int): [begin: int, end: int] {
    const begin = beginIndex | 0;
    const end = endIndex | 0;
    const { length } = this._elements;
    if (begin < 0 || begin >= length || end < 1 || end > length || end < begin) Error.throwError(RangeError, 2006);
    return [begin, end];
  }
}
