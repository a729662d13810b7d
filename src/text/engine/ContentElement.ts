import { EventDispatcher } from '../../events/EventDispatcher';
import { as3 } from '../../kernel/class';
import { ArgumentError } from '../../kernel/errors';
import { native, version } from '../../kernel/metaTags';
import { as, strict } from '../../kernel/types';
import { ElementFormat } from './ElementFormat';
import type { GroupElement } from './GroupElement';
import type { TextBlock } from './TextBlock';

/** A piece of a text block's content: a text, a picture or a group of them. */
export class ContentElement {
  static {
    as3(this, 'flash.text.engine::ContentElement', {
      meta: [native('ContentElementObject', 'ContentElementClass'), version('10')],
    });
  }

  /** The character that stands for a picture in the raw text. */
  static readonly GRAPHIC_ELEMENT: uint = 0xfdef;

  userData: unknown;
  /** @internal */
  _textBlock: TextBlock | null = null;
  /** @internal */
  _groupElement: GroupElement | null = null;
  protected _elementFormat: ElementFormat | null = null;
  protected _eventMirror: EventDispatcher | null = null;
  protected _rawText: string | null = null;
  protected _text: string | null = null;
  protected _textRotation: string | null = null;

  constructor(
    elementFormat: ElementFormat | null = null,
    eventMirror: EventDispatcher | null = null,
    textRotation: string | null = 'rotate0',
  ) {
    if (new.target === ContentElement) throw new ArgumentError('ContentElement class cannot be instantiated', 2012);
    this.elementFormat = elementFormat;
    this.eventMirror = eventMirror;
    this.textRotation = textRotation;
  }

  get textBlock(): TextBlock | null {
    return this._textBlock;
  }

  /** Nobody keeps count of it. */
  get textBlockBeginIndex(): int {
    return 0;
  }

  get groupElement(): GroupElement | null {
    return this._groupElement;
  }

  get elementFormat(): ElementFormat | null {
    return this._elementFormat;
  }
  set elementFormat(value: ElementFormat | null) {
    const format = strict(value, ElementFormat);
    if (format !== this._elementFormat) this._textBlock?.__contentUpdatedFromCharIndex(0);
    this._elementFormat = format;
  }

  /** Hears of the mouse events on the element's part of a line. */
  get eventMirror(): EventDispatcher | null {
    return this._eventMirror;
  }
  set eventMirror(value: EventDispatcher | null) {
    this._eventMirror = strict(value, EventDispatcher);
  }

  get textRotation(): string | null {
    return this._textRotation;
  }
  set textRotation(value: string | null) {
    this._textRotation = as(value, String);
  }

  /** The text as lines count it: a picture is one character. */
  get rawText(): string | null {
    return this._rawText;
  }

  get text(): string | null {
    return this._text;
  }

  /** @internal */
  __setGroupElement(group: GroupElement | null): void {
    this._groupElement = group;
  }

  /** @internal */
  __setTextBlock(block: TextBlock | null): void {
    this._textBlock = block;
  }
}
