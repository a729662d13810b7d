import type { Sdk } from '../Sdk';
import type { Merge } from './joinCopies';

/** Who plays, and the text in which the game keeps what the player has reached. */
export interface UserApi {
  getID(): string;
  /**
   * Where on this device the player's things are, for games that keep some themselves: new ones go to the first place, what lies in the
   * others was his before he signed in, and is to be moved. Nobody's place has no name.
   */
  getPlaces(): readonly string[];
  getName(): string;
  getPhoto(): string;
  /** Where the player has gone on in two places, `merge` makes one text of both. Without it one of them counts. */
  getData(merge?: Merge): string;
  /** Answers whether the text will be there at the next start. */
  setData(data: string): boolean;
}

export const makeUserApi = ({ storage }: Sdk): UserApi => ({
  getID: () => storage.getUserId(),
  getPlaces: () => storage.getPlaces(),
  getName: () => storage.getUserName(),
  getPhoto: () => storage.getUserPhoto(),
  getData: merge => storage.getUserData(merge),
  setData: data => storage.setUserData(String(data ?? '')),
});
