/*
 * Holds the names of the transfer modes, handed to as3 as a table, in a class that throws when
 * constructed.
 */
import { as3 } from '../../kernel/class';
import { Error } from '../../kernel/errors';

const constants = {
  CLONE_ONLY: 'cloneOnly',
  CLONE_PREFERRED: 'clonePreferred',
  ORIGINAL_ONLY: 'originalOnly',
  ORIGINAL_PREFERRED: 'originalPreferred',
} as const;

/** Unlike its neighbours, this class of constants refuses to be constructed. */
export class ClipboardTransferMode {
  static {
    as3(this, 'flash.desktop::ClipboardTransferMode', { constants });
  }

  /**
   * Declared without a value: a real static field would be initialised after the static block and
   * could overwrite what was set there.
   */
  declare static readonly CLONE_ONLY: 'cloneOnly';
  declare static readonly CLONE_PREFERRED: 'clonePreferred';
  declare static readonly ORIGINAL_ONLY: 'originalOnly';
  declare static readonly ORIGINAL_PREFERRED: 'originalPreferred';

  constructor() {
    throw new Error('Abstract class Error');
  }
}
