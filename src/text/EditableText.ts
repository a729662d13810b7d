import { Event } from '../events/Event';
import { KeyboardEvent } from '../events/input/KeyboardEvent';
import { MouseEvent } from '../events/input/MouseEvent';
import { TextEvent } from '../events/TextEvent';
import { Keyboard } from '../events/ui/Keyboard';
import { closure } from '../kernel/class';
import { clipboard } from '../kernel/clipboard';
import { current } from '../kernel/current';
import { navigateToURL } from '../net/navigateToURL';
import { URLRequest } from '../net/URLRequest';
import { CaretText } from './CaretText';
import { fitting, nextCharacter, previousCharacter, wordAt } from './editing/characters';
import { FontManager } from './FontManager';
import { NativeKeyboard } from './NativeKeyboard';

/** Before what a listener of `TextEvent.LINK` is told. */
const EVENT_LINK = /^event:/;

// What the pointer shows over a field.
const TEXT_BEAM = 1;
const BUTTON = 2;

/** What text fields do with keys, typed texts, commands and the pointer. */
export abstract class EditableText extends CaretText {
  // What editing needs of the text field.
  abstract get length(): int;
  abstract get selectedText(): string;
  abstract setSelection(beginIndex: int, endIndex: int): void;
  abstract getCharIndexAtPoint(x: number, y: number): int;

  /** Where the last input begins. The next one takes its place while the player is still composing a character. */
  private _inputBegin: int = 0;

  // --- Focus ---------------------------------------------------------------------------------------------------------

  override __focusChanged(hasFocus: boolean): void {
    this._focus = hasFocus;
    // What is being composed stays where it was begun.
    NativeKeyboard._instance?.__clear();
    if (!hasFocus) {
      this.__stopTextInput();
      this.__changeSelection(this._caretIndex, this._caretIndex);
    } else this.__startTextInput();
  }

  /** @internal An input field that has the focus is written into. */
  __startTextInput(): void {
    if (!this._focus || this._type !== 'input' || this._isTextInput) return;
    this._isTextInput = true;
    this.__updateCaretPos();
    this.__caretRestartBlinking();
  }

  /** @internal */
  __stopTextInput(): void {
    if (!this._isTextInput) return;
    this._isTextInput = false;
    this.__caretRestartBlinking();
  }

  // --- Keys, texts and commands --------------------------------------------------------------------------------------

  override __dispatchInteractive(event: Event): boolean {
    switch (event._type) {
      case Event.COPY:
        this.__copy();
        return true;
      case Event.CUT:
        if (this.__copy()) this.__onKeyDown(Keyboard.DELETE, false);
        return true;
      case Event.PASTE:
        this.__onTextInput(clipboard.getDataSync(clipboard.TEXT_FORMAT) ?? '');
        return true;
      case Event.SELECT_ALL:
        this.setSelection(0, this.length);
        return true;
      case Event.CLEAR:
        return true;
      case TextEvent.TEXT_INPUT:
        // Listeners hear of the text as they do of pasted ones.
        return this.__onTextInput((event as TextEvent).text ?? '', NativeKeyboard._instance?._isCorrecting);
      case KeyboardEvent.KEY_DOWN:
        this.__onKeyDown((event as KeyboardEvent).keyCode, (event as KeyboardEvent).shiftKey);
    }
    return super.__dispatchInteractive(event);
  }

  /** False when there is nothing to copy. A password is nobody's business. */
  private __copy(): boolean {
    const text = this._displayAsPassword ? '' : this.selectedText;
    if (text) clipboard.setDataSync(clipboard.TEXT_FORMAT, text);
    return text !== '';
  }

  /** @internal */
  __onKeyDown(keyCode: uint, shift: boolean): void {
    const { _text: text, _caretIndex: caret, _selectionBeginIndex: begin, _selectionEndIndex: end } = this;
    const isSelecting = shift && this._selectable;
    switch (keyCode) {
      case Keyboard.LEFT:
        if (isSelecting) this.__selectTo(previousCharacter(text, end > caret ? end : begin));
        else this.__changeCarretIndex(begin < end ? begin : previousCharacter(text, caret));
        break;
      case Keyboard.RIGHT:
        if (isSelecting) this.__selectTo(nextCharacter(text, begin < caret ? begin : end));
        else this.__changeCarretIndex(begin < end ? end : nextCharacter(text, caret));
        break;
      case Keyboard.HOME:
        this.__changeCarretIndex(0);
        break;
      case Keyboard.END:
        this.__changeCarretIndex(text.length);
        break;
      case Keyboard.BACKSPACE:
        if (begin < end) this.__replaceByPlayer(begin, end, '');
        else this.__replaceByPlayer(previousCharacter(text, caret), caret, '');
        break;
      case Keyboard.DELETE:
        if (begin < end) this.__replaceByPlayer(begin, end, '');
        else this.__replaceByPlayer(caret, nextCharacter(text, caret), '');
        break;
      case Keyboard.ENTER:
        if (this._multiline) this.__replaceByPlayer(caret, caret, '\n');
    }
  }

  /** Only input fields are the player's to change. Listeners hear of it last, since they may change text and selection themselves. */
  private __replaceByPlayer(begin: int, end: int, text: string): void {
    if (this._type !== 'input') return;
    const { _text: before } = this;
    this.__setText(before.slice(0, begin) + text + before.slice(end), 1);
    this.__changeCarretIndex(begin + text.length);
    if (this._text !== before) this.__dispatch(new Event(Event.CHANGE, true));
  }

  /**
   * @internal Puts a typed or pasted text in place of the selection, or of the last input when it corrects that. Listeners may
   * prevent it: the answer is then false.
   */
  __onTextInput(text: string, isCorrection: boolean = false): boolean {
    if (this._type !== 'input' || (text === '' && !isCorrection)) return true;
    const event = new TextEvent(TextEvent.TEXT_INPUT, false, false, text);
    this.__dispatch(event);
    if (event.isDefaultPrevented()) return false;
    const begin = isCorrection ? Math.min(this._inputBegin, this._caretIndex) : this._selectionBeginIndex;
    const end = isCorrection ? this._caretIndex : this._selectionEndIndex;
    let input = this.__applyGlyphCheck(this.__applyRestrict(text.replace(/\r\n?/g, '\n')));
    if (!this._multiline) input = input.replace(/\n/g, '');
    if (this._maxChars > 0) input = fitting(input, this._maxChars - (this._text.length - (end - begin)));
    this._inputBegin = begin;
    this.__replaceByPlayer(begin, end, input);
    return true;
  }

  /** @internal What may be written of a text. Letters are taken in the case that is allowed. */
  __applyRestrict(text: string): string {
    const forbidden = this._restrictReg;
    if (!forbidden) return text;
    const isAllowed = (form: string): boolean => form.replace(forbidden, '') === form;
    return Array.from(text, c => [c, c.toUpperCase(), c.toLowerCase()].find(isAllowed) ?? '').join('');
  }

  /** @internal What can be seen of a text in the format that it will take over. */
  __applyGlyphCheck(text: string): string {
    return FontManager.drawableText(this.__getTextFormatOfChar(Math.max(0, this._selectionBeginIndex - 1)), text);
  }

  // --- Pointer -------------------------------------------------------------------------------------------------------

  override __dispatchMouse(event: MouseEvent): boolean {
    switch (event._type) {
      case MouseEvent.MOUSE_WHEEL:
        this.__onMouseWheel(event);
        break;
      case MouseEvent.MOUSE_DOWN:
        this.__onMouseDown(event);
        break;
      case MouseEvent.MOUSE_MOVE:
        this.__onMouseMove(event);
        break;
      case MouseEvent.MOUSE_UP:
        this.__onMouseUp();
        break;
      case MouseEvent.RELEASE_OUTSIDE:
        this.__endSelecting();
        break;
      case MouseEvent.CLICK:
        this.__onMouseClick(event);
    }
    return super.__dispatchMouse(event);
  }

  /** @internal */
  __onMouseWheel({ delta }: MouseEvent): void {
    if (this._mouseWheelEnabled) this.__scrollV(this._scrollV - delta);
  }

  /** @internal The second press selects a word, the third one everything. */
  __onMouseDown({ localX, localY, shiftKey, clickCount }: MouseEvent): void {
    if (!this._selectable) return;
    // What is being composed ends where the caret was.
    NativeKeyboard._instance?.__clear();
    const index = this.__getCaretIndexAtPoint(localX, localY);
    if (clickCount > 2) this.setSelection(0, this.length);
    else if (clickCount === 2) this.setSelection(...wordAt(this._text, index));
    else {
      if (shiftKey) this.__selectTo(index);
      else this.__changeCarretIndex(index);
      this._isSelection = true;
      // The pointer may leave the field while it selects.
      this.stage?.addEventListener(MouseEvent.MOUSE_MOVE, closure(this, '__selectToPointer'));
    }
  }

  /** @internal */
  __selectToPointer(): void {
    if (this._isSelection) this.__selectTo(this.__getCaretIndexAtPoint(this.mouseX, this.mouseY));
  }

  /** @internal */
  __onMouseUp(): void {
    this.__endSelecting();
    // Phones bring up their keyboard only while they handle a touch.
    if (this._isTextInput) NativeKeyboard._instance?.show();
  }

  private __endSelecting(): void {
    if (!this._isSelection) return;
    this._isSelection = false;
    current.stage?.removeEventListener(MouseEvent.MOUSE_MOVE, closure(this, '__selectToPointer'));
  }

  /** @internal */
  __onMouseMove({ localX, localY }: MouseEvent): void {
    this._cursorType = this.__linkAt(localX, localY) ? BUTTON : this._selectable ? TEXT_BEAM : 0;
  }

  /** @internal Follows a link. */
  __onMouseClick({ localX, localY }: MouseEvent): void {
    const format = this.__linkAt(localX, localY);
    if (!format) return;
    const url = format._url!;
    if (EVENT_LINK.test(url)) {
      this.__dispatch(new TextEvent(TextEvent.LINK, true, false, url.replace(EVENT_LINK, '')));
      return;
    }
    navigateToURL(new URLRequest(url), format._target || '_blank');
  }

  private __linkAt(x: number, y: number) {
    const index = this.getCharIndexAtPoint(x, y);
    const format = index < 0 ? null : this.__getTextFormatOfChar(index);
    return format?._url ? format : null;
  }
}
