import type { Sdk } from '../Sdk';

/** Who plays, and the text in which the game keeps what the player has reached. */
export interface UserApi {
  getID(): string;
  getName(): string;
  getPhoto(): string;
  getData(): string;
  setData(data: string): void;
}

export const makeUserApi = ({ storage }: Sdk): UserApi => ({
  getID: () => storage.getUserId(),
  getName: () => storage.getUserName(),
  getPhoto: () => storage.getUserPhoto(),
  getData: () => storage.getUserData(),
  setData: data => storage.setUserData(String(data ?? '')),
});
