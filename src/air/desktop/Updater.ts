import { IllegalOperationError } from '../../core/errors/IllegalOperationError';
import { as3 } from '../../kernel/class';
import { surface } from '../../kernel/surface';
import { as, strict } from '../../kernel/types';
import { File } from '../filesystem/File';
import { NativeApplication } from './NativeApplication';

/** Puts another version in the place of the application. Pages are always up to date. */
export class Updater extends surface(Object, {
  empty: { _isADL: 'readonly Boolean', _thisApplication: 'readonly String' },
  hidden: ['_isADL', '_thisApplication'],
  hooks: { _launch: ['Boolean', 'Array'] },
  static: { hooks: { _checkSupported: ['Boolean'] } },
}) {
  static {
    as3(this, 'flash.desktop::Updater');
  }

  static get isSupported(): boolean {
    return Updater._checkSupported();
  }

  update(airFile: File, version: string): void {
    const file = strict(airFile, File);
    const text = as(version, String);
    if (this._isADL)
      throw new IllegalOperationError('This method is not supported if the application is launched from ADL.');
    // As a list, so that nothing in a name or version can become another argument.
    if (!this._launch(['-update', this._thisApplication, file?.nativePath, text]))
      throw new IllegalOperationError('This method is not supported if Adobe AIR is not installed.');
    NativeApplication.nativeApplication.exit();
  }
}
