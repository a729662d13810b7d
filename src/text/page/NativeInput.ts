import type { DomEvent, DomKeyboardEvent } from '../../kernel/dom';
import { listen } from '../../kernel/element';
import { NativeText } from './NativeText';
import { forbiddenCharacters } from '../../core/utils/text/restriction';

const UNLIMITED = 0x7fffffff;

/** A text of the page that the player can edit. On phones it brings up the keyboard. */
export class NativeInput extends NativeText {
  private readonly area: HTMLTextAreaElement;
  private forbidden: RegExp | null = null;
  private maxChars: int = 0;
  private keyboardHandler: ((event: DomKeyboardEvent) => void) | null = null;
  private changeHandler: ((event: DomEvent) => void) | null = null;

  constructor() {
    const area = document.createElement('textarea');
    area.setAttribute('autocapitalize', 'off');
    // Whoever has it on the page says when it is written into. The tab key passes it by.
    area.tabIndex = -1;
    Object.assign(area.style, { border: 'none', background: 'none', outline: 'none', resize: 'none' });
    super(area);
    this.area = area;
    listen(area, 'keydown keyup', (event: DomKeyboardEvent) => this.keyboardHandler?.(event));
    area.addEventListener('input', event => {
      this.applyLimits();
      this.updateSize();
      this.changeHandler?.(event);
    });
  }

  getText(): string {
    return this.area.value;
  }

  override setText(text: string | null): void {
    this.area.value = this.limit((text ?? '').replace(/\r\n/g, '\n'));
  }

  override setSelectable(enabled: boolean): void {
    this.area.readOnly = !enabled;
  }

  setKeyboardHandler(handler: ((event: DomKeyboardEvent) => void) | null): void {
    this.keyboardHandler = handler;
  }

  setChangeHandler(handler: ((event: DomEvent) => void) | null): void {
    this.changeHandler = handler;
  }

  /** 0 for as many as the player likes. */
  override setMaxChars(count: int): void {
    this.maxChars = count | 0;
    this.area.maxLength = this.maxChars > 0 ? this.maxChars : UNLIMITED;
    this.applyLimits();
  }

  /** Lists what may be entered, as `restrict` of a text field does. */
  override setRestrict(restrict: string | null): void {
    this.forbidden = forbiddenCharacters(restrict);
    this.applyLimits();
  }

  override setSelection(begin: int, end: int): void {
    this.area.setSelectionRange(begin, end);
  }

  override getSelectionBegin(): int {
    return this.area.selectionStart;
  }

  override getSelectionEnd(): int {
    return this.area.selectionEnd;
  }

  private limit(text: string): string {
    const allowed = this.forbidden ? text.replace(this.forbidden, '') : text;
    return this.maxChars > 0 ? allowed.slice(0, this.maxChars) : allowed;
  }

  /** The area is touched only when something has to go: a new value ends the composing of a character. */
  private applyLimits(): void {
    const { value, selectionStart } = this.area;
    const text = this.limit(value);
    if (text === value) return;
    const caret = this.limit(value.slice(0, selectionStart)).length;
    this.area.value = text;
    this.area.setSelectionRange(caret, caret);
  }
}
