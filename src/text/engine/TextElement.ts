/*
 * Holds a string that can be set, partly replaced, joined or split. Changes through the `text`
 * setter reach the owning block, which drops its measured content and marks its lines invalid;
 * `__merge` writes the fields directly and tells no block.
 */
import type { EventDispatcher } from '../../events/EventDispatcher';
import { as3 } from '../../kernel/class';
import { native, version } from '../../kernel/metaTags';
import { as } from '../../kernel/types';
import { ContentElement } from './ContentElement';
import type { ElementFormat } from './ElementFormat';

/** A text of one format. */
export class TextElement extends ContentElement {
  static {
    as3(this, 'flash.text.engine::TextElement', {
      final: true,
      meta: [native('TextElementObject', 'TextElementClass'), version('10')],
    });
  }

  constructor(
    text: string | null = null,
    elementFormat: ElementFormat | null = null,
    eventMirror: EventDispatcher | null = null,
    textRotation: string | null = 'rotate0',
  ) {
    super(elementFormat, eventMirror, textRotation);
    this.text = text;
  }

  override get text(): string | null {
    return this._text;
  }
  override set text(value: string | null) {
    const text = as(value, String);
    // Setting the same text again leaves the block's lines valid.
    if (text !== this._rawText) this._textBlock?.__contentUpdatedFromCharIndex(0);
    this._rawText = this._text = text;
  }

  /** Puts a text in place of the characters from `beginIndex` to before `endIndex`. */
  replaceText(beginIndex: int, endIndex: int, newText: string | null): void {
    const text = this._text ?? '';
    const begin = clamp(beginIndex, 0, text.length);
    // The end is never before `begin`: 4 and 2 on a text of six characters become 4 and 4, a plain
    // insertion.
    const end = clamp(endIndex, begin, text.length);
    this._textBlock?.__contentUpdatedFromCharIndex(begin);
    // Null as the new text just removes the range.
    this.text = text.slice(0, begin) + (as(newText, String) ?? '') + text.slice(end);
  }

  toString(): string {
    return '[object TextElement]';
  }

  /** @internal */
  __merge(other: TextElement): void {
    this._rawText = this._text = (this._text ?? '') + (other._text ?? '');
  }

  /** @internal Keeps what stands before the index, and gives the rest in an element of its own. */
  __split(charIndex: int): TextElement {
    const text = this._text ?? '';
    const index = clamp(charIndex, 0, text.length);
    this.text = text.slice(0, index);
    // The rest shares this element's format, mirror and rotation. Splitting 'abcd' at 1 keeps 'a'
    // here and returns 'bcd'; placing the new element is left to the caller.
    return new TextElement(text.slice(index), this._elementFormat, this._eventMirror, this._textRotation);
  }
}

/**
 * `| 0` drops fractions and turns NaN into 0 before the limits apply.
 */
const clamp = (value: int, low: int, high: int): int => Math.min(Math.max(value | 0, low), high);
