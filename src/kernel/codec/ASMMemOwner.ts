import { as3 } from '../class';

const names = ['UNKNOWN', 'TMP', 'FONT', 'VIDEO', 'ARCH', 'IMAGE'];

/** Who holds a block of the codec module's memory. */
export class ASMMemOwner {
  static {
    as3(this, 'flash.__native.utils::ASMMemOwner');
  }

  static readonly OWNER_UNREGISTERED: uint = 0;
  static readonly OWNER_TMP: uint = 1;
  static readonly OWNER_FONT: uint = 2;
  static readonly OWNER_VIDEO: uint = 3;
  static readonly OWNER_ARCH: uint = 4;
  static readonly OWNER_IMAGE: uint = 5;

  /** The name of an owner for reports. */
  static toString(owner?: uint): string {
    return names[owner ?? 0] ?? names[0];
  }
}
