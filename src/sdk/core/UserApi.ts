import type { Sdk } from '../Sdk';
import type { Merge } from './Storage';

/** Who plays, and the text in which the game keeps what the player has reached. */
export interface UserApi {
  getID(): string;
  getName(): string;
  getPhoto(): string;
  getData(): string;
  /**
   * Where the player has got further elsewhere, `merge` makes one text of both: what stands stays, unless the other one is newer.
   * Answers whether the text will be there at the next start.
   */
  setData(data: string, merge?: Merge): boolean;
}

export const makeUserApi = ({ storage }: Sdk): UserApi => ({
  getID: () => storage.getUserId(),
  getName: () => storage.getUserName(),
  getPhoto: () => storage.getUserPhoto(),
  getData: () => storage.getUserData(),
  setData: (data, merge) => storage.setUserData(String(data ?? ''), merge),
});
