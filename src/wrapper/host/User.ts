import { as3 } from '../../kernel/class';
import { textOf } from './HostSDK';
import { LibInit } from './LibInit';

/** The player, and a text that the host keeps for him. */
export class User {
  static {
    as3(this, 'com.quillfenlab.__.user::User');
  }

  getID(): string | null {
    return LibInit.lib ? textOf(LibInit.lib.user.getID()) : 'default';
  }

  getName(): string | null {
    return LibInit.lib ? textOf(LibInit.lib.user.getName()) : 'Guest';
  }

  /** The photo's address. */
  getPhoto(): string | null {
    return LibInit.lib ? textOf(LibInit.lib.user.getPhoto()) : '';
  }

  getData(): string | null {
    return LibInit.lib ? textOf(LibInit.lib.user.getData()) : '';
  }

  /** `merge` makes one text of the one that the host has, perhaps from elsewhere, and this one. Answers whether the host keeps it. */
  setData(data: string | null, ...merge: [((standing: string, other: string) => string)?]): boolean {
    return LibInit.lib?.user.setData(textOf(data), ...merge) === true;
  }
}
