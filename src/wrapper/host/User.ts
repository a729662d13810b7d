import { as3 } from '../../kernel/class';
import { textOf, type Merge } from './HostSDK';
import { LibInit } from './LibInit';

/** The player, and a text that the host keeps for him. */
export class User {
  static {
    as3(this, 'com.quillfenlab.__.user::User');
  }

  getID(): string | null {
    return LibInit.lib ? textOf(LibInit.lib.user.getID()) : 'default';
  }

  /** Where on this device the player's things are: new ones go to the first place, what lies in the others was his before he signed in. */
  getPlaces(): readonly string[] {
    const places = LibInit.lib?.user.getPlaces?.();
    return Array.isArray(places) && places.length ? places.map(String) : [''];
  }

  getName(): string | null {
    return LibInit.lib ? textOf(LibInit.lib.user.getName()) : 'Guest';
  }

  /** The photo's address. */
  getPhoto(): string | null {
    return LibInit.lib ? textOf(LibInit.lib.user.getPhoto()) : '';
  }

  /** Where the player has gone on in two places, `merge` makes one text of both. */
  getData(...merge: [Merge?]): string | null {
    return LibInit.lib ? textOf(LibInit.lib.user.getData(...merge)) : '';
  }

  /** Answers whether the host keeps it. */
  setData(data: string | null): boolean {
    return LibInit.lib?.user.setData(textOf(data)) === true;
  }
}
