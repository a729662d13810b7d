/*
 * Puts the tables of key codes and key names on one static class and turns key events of the page
 * into character codes. A key of one character gives its own code; others are looked up by name,
 * once the silent ones are sorted out by code.
 */
import { as3, type Class } from '../../kernel/class';
import { client, touchPoints } from '../../kernel/client';
import type { DomKeyboardEvent } from '../../kernel/dom';
import { keyCodes, keyNames, keyTexts } from './keyConstants';

const constants = { ...keyCodes, ...keyNames };

const codesByName = new Map<string, uint>(Object.entries(keyCodes));

/** Keys that write nothing, though their names are those of constants. */
const silent = new Set<uint>(
  [
    keyCodes.PAGE_UP,
    keyCodes.PAGE_DOWN,
    keyCodes.CONTROL,
    keyCodes.ALTERNATE,
    keyCodes.SHIFT,
    keyCodes.CAPS_LOCK,
  ].concat(
    [keyCodes.UP, keyCodes.DOWN, keyCodes.LEFT, keyCodes.RIGHT, keyCodes.HOME, keyCodes.END, keyCodes.INSERT],
    [keyCodes.PAUSE, ...Array.from({ length: 15 }, (_, i) => keyCodes.F1 + i)],
  ),
);

/** The static side has the tables' constants; `as3` adds them. */
const Constants = Object as unknown as Class<object> & Readonly<typeof constants>;

export class Keyboard extends Constants {
  static {
    as3(this, 'flash.ui::Keyboard', { constants });
  }

  /**
   * The same array as keyTexts, not a copy.
   */
  static readonly CharCodeStrings: string[] = keyTexts;

  static get capsLock(): boolean {
    return false;
  }

  static get numLock(): boolean {
    return false;
  }

  /**
   * A touch screen alone is not enough: a desktop client with touch points still gives false.
   */
  static get hasVirtualKeyboard(): boolean {
    return client.mobile && touchPoints() > 0;
  }

  static get physicalKeyboardType(): string | null {
    return null;
  }

  static isAccessible(): boolean {
    return false;
  }

  /** @internal The character that a page's key event stands for, 0 for none. */
  static __getCharCode(event: Pick<DomKeyboardEvent, 'key' | 'keyCode'> | null): uint {
    const key = event?.key || '';
    // The length counts UTF-16 units, so an emoji of two units goes on to the lookup by name and
    // gives 0.
    if (key.length === 1) return key.charCodeAt(0);
    // This must come before the lookup, which would find Shift and give its key code 16.
    if (!event || silent.has(event.keyCode)) return 0;
    // Delete's key code 46 would be a full stop as a character. Upper case matches the table's
    // names: Enter finds ENTER and gives 13.
    return event.keyCode === keyCodes.DELETE ? 127 : (codesByName.get(key.toUpperCase()) ?? 0);
  }
}
