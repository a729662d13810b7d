/*
 * Keeps data under format names, in one of two places. The shared instance passes its work on to
 * the kernel's clipboard object; other instances hold two parallel arrays, where one index joins a
 * format to its value. Reading, writing and clearing all branch on isGeneral to choose between the
 * two.
 */
import { as3, type Fn } from '../../kernel/class';
import { clipboard } from '../../kernel/clipboard';
import { as } from '../../kernel/types';

/**
 * Values by the names of their formats. `Clipboard.generalClipboard` is the system's: it shares its texts with the page and
 * takes nothing else. Any other one belongs to whoever made it.
 */
export class Clipboard {
  static {
    as3(this, 'flash.desktop::Clipboard');
  }

  private static _generalClipboard: Clipboard | undefined;

  private readonly _dataFormat: (string | null)[] = [];
  private readonly _data: unknown[] = [];

  static get generalClipboard(): Clipboard {
    return (Clipboard._generalClipboard ??= new Clipboard());
  }

  /**
   * The getter makes the shared instance when first asked, so this works before anybody has read
   * generalClipboard. The constructor must not use isGeneral, or the two would call each other
   * without end.
   */
  private get isGeneral(): boolean {
    return this === Clipboard.generalClipboard;
  }

  get formats(): (string | null)[] {
    return this.isGeneral ? clipboard.getFormatsSync() : this._dataFormat.slice();
  }

  clear(): void {
    if (this.isGeneral) clipboard.clearSync();
    else this._dataFormat.length = this._data.length = 0;
  }

  clearData(format: string): void {
    const name = as(format, String);
    if (this.isGeneral) return clipboard.clearDataSync(name!);
    const index = this._dataFormat.indexOf(name);
    if (index < 0) return;
    // Both arrays lose the same index; cutting one alone would pair later formats with the wrong
    // values.
    this._dataFormat.splice(index, 1);
    this._data.splice(index, 1);
  }

  getData(format: string, transferMode: string = 'originalPreferred'): any {
    const name = as(format, String);
    if (this.isGeneral) return clipboard.getDataSync(name!);
    const index = this._dataFormat.indexOf(name);
    // A stored null looks like a missing format here; hasFormat tells them apart.
    return index < 0 ? null : this._data[index];
  }

  hasFormat(format: string): boolean {
    const name = as(format, String);
    return this.isGeneral ? clipboard.hasFormatSync(name!) : this._dataFormat.includes(name);
  }

  setData(format: string, data: unknown, serializable: boolean = true): void {
    const name = as(format, String);
    if (this.isGeneral) return clipboard.setDataSync(name!, data as string);
    const index = this._dataFormat.indexOf(name);
    // Setting a format again replaces its value in place, so a name occurs once and indexOf is
    // enough to find it.
    if (index >= 0) this._data[index] = data;
    else {
      this._dataFormat.push(name);
      this._data.push(data);
    }
  }

  /** Nothing is ever asked for its data later. */
  setDataHandler(format: string, handler: Fn, serializable: boolean = true): boolean {
    return false;
  }
}
