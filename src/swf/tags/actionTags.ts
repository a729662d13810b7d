/** Code of the old scripting machine, and blocks of bytecode. Nothing of it is run. */
import type { ByteArray } from '../../core/utils/ByteArray';
import { actionList, printActions } from '../avm1/actionList';
import type { IAction } from '../avm1/IAction';
import { text, ui16 } from '../codecs';
import { byte, copyBytes, reserved, rest } from '../parts';
import { tag, tagClass } from './Tag';

export class TagDoAction extends tag([actionList]) {
  static {
    tagClass(this, 'DoAction', { code: 12, version: 3 });
  }

  get actions(): IAction[] {
    // `_actions` comes from the `actionList` part. The array itself is returned, not a copy, so
    // changes to it change the tag.
    return this._actions;
  }

  __text(indent: uint, flags: uint): string {
    // The indentation grows from the caller's: an indent of 2 prints with 4 and ends with 6.
    const actions = printActions(this, flags, { indent: indent + 2, end: indent + 4 });
    return `Records: ${this._actions.length}${actions}`;
  }
}

/**
 * The layout is repeated in full, because the sprite's id stands before the actions.
 */
export class TagDoInitAction extends tag([ui16('spriteId'), actionList], TagDoAction) {
  static {
    tagClass(this, 'DoInitAction', { code: 59, version: 6 });
  }

  __text(indent: uint, flags: uint): string {
    return `SpriteID: ${this.spriteId}, ${super.__text(indent, flags)}`;
  }
}

// The classes of a movie come translated, so its bytecode is passed over as an unknown tag when a file is read.

export class TagDoABC extends tag([
  byte({ lazyInitializeFlag: 0x01 }),
  reserved(0, 0, 0),
  text('abcName'),
  rest('bytes'),
]) {
  static {
    // The flag and the three reserved bytes before the name fill four bytes together. With
    // `isRead` false the class serves for making and writing such tags.
    tagClass(this, 'DoABC', { code: 82, version: 9, isRead: false, initial: { abcName: '' } });
  }

  static create(bytes: ByteArray | null = null, name: string = '', lazy: boolean = true): TagDoABC {
    const created = new TagDoABC();
    // Takes a copy, so that the caller can go on using its array. Given null, the tag keeps the
    // `bytes` it was created with.
    if (bytes) created.bytes = copyBytes(bytes);
    created.abcName = name;
    created.lazyInitializeFlag = lazy;
    return created;
  }

  __text(indent: uint, flags: uint): string {
    const name = this.abcName ? `Name: ${this.abcName}, ` : '';
    return `Lazy: ${this.lazyInitializeFlag}, ${name}Length: ${this.bytes.length}`;
  }
}

/**
 * This form has neither flags nor a name; the whole body is bytecode.
 */
export class TagDoABCDeprecated extends tag([rest('bytes')]) {
  static {
    tagClass(this, 'DoABCDeprecated', { code: 72, version: 9, isRead: false });
  }

  static create(bytes: ByteArray | null = null): TagDoABCDeprecated {
    const created = new TagDoABCDeprecated();
    // Copied for the same reason as in `TagDoABC.create`.
    if (bytes) created.bytes = copyBytes(bytes);
    return created;
  }

  __text(indent: uint, flags: uint): string {
    return `Length: ${this.bytes.length}`;
  }
}
