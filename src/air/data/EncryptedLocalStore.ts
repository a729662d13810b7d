import { IllegalOperationError } from '../../core/errors/IllegalOperationError';
import { IOError } from '../../core/errors/IOError';
import { MemoryError } from '../../core/errors/MemoryError';
import { ByteArray } from '../../core/utils/ByteArray';
import { as3 } from '../../kernel/class';
import { ArgumentError, Error, type ErrorClass } from '../../kernel/errors';
import { api, native, version } from '../../kernel/metaTags';
import { surface } from '../../kernel/surface';
import { as, strict } from '../../kernel/types';

/** What a store answers with, from 1 on. */
const failures: readonly (readonly [type: ErrorClass, message: string])[] = [
  [IOError, 'EncryptedLocalStore database access error'],
  [IOError, 'EncryptedLocalStore internal error'],
  [MemoryError, 'EncryptedLocalStore is out of memory'],
  [IllegalOperationError, ''],
  [Error, 'EncryptedLocalStore may not use publisher IDs passed in from ADL'],
  [IllegalOperationError, "An error was encountered while computing the application's digest."],
  [IllegalOperationError, 'The EncryptedLocalStore item belongs to an app with a different digest.'],
  [IOError, 'EncryptedLocalStore is not supported on the current platform'],
  [IOError, 'EncryptedLocalStore version mismatch'],
];

/** Keeps secrets in the safe of the system, which is out of a page's reach. */
export class EncryptedLocalStore extends surface(Object, {
  static: {
    empty: { isSupported: 'readonly Boolean' },
    hooks: {
      setItemNative: ['uint', 'String', 'flash.utils::ByteArray', 'Boolean'],
      getItemNative: ['uint', 'String', 'flash.utils::ByteArray'],
      removeItemNative: ['uint', 'String'],
      resetNative: ['uint'],
    },
  },
}) {
  static {
    as3(this, 'flash.data::EncryptedLocalStore', {
      meta: [api('661'), native('EncryptedLocalStoreObject', 'EncryptedLocalStoreClass', { construct: 'native' })],
      memberMeta: { isSupported: [version('air2.0')] },
    });
  }

  static setItem(name: string, data: ByteArray, stronglyBound: boolean = false): void {
    const bytes = strict(data, ByteArray);
    const key = this.checkName(name);
    if (!bytes) Error.throwError(ArgumentError, 2007, 'data');
    this.processErrorCode(this.setItemNative(key, bytes, !!stronglyBound));
  }

  static getItem(name: string): ByteArray | null {
    const key = this.checkName(name);
    const bytes = new ByteArray();
    this.processErrorCode(this.getItemNative(key, bytes));
    return bytes.length ? bytes : null;
  }

  static removeItem(name: string): void {
    this.processErrorCode(this.removeItemNative(this.checkName(name)));
  }

  static reset(): void {
    this.processErrorCode(this.resetNative());
  }

  private static checkName(name: string): string {
    const text = as(name, String) ?? Error.throwError(ArgumentError, 2007, 'name');
    return text || Error.throwError(ArgumentError, 2085, 'name');
  }

  private static processErrorCode(status: uint): void {
    if (!status) return;
    const [type, message] = failures[status - 1] ?? [Error, 'general internal error'];
    throw new type(message);
  }
}
