import { gameClass, hidden } from '../../kernel/class';
import type { MemberRecord } from '../../kernel/record';
import { keys, type KeyName } from './keys';

/** An object with a flag for each key: `KEY_Q`. */
const KeyFields = class {
  constructor() {
    for (const [name] of keys) (this as unknown as Record<KeyName, boolean>)[name] = false;
  }
} as unknown as new () => Record<KeyName, boolean>;

hidden(KeyFields, '__declares', {
  fields: Object.fromEntries(keys.map(([name]) => [name, 'Boolean'])),
} satisfies MemberRecord);

/** A set of keys. */
export class KeyFlag extends KeyFields {
  static {
    gameClass(this, 'Game.Manager.KeyControl::KeyFlag');
  }

  refreshKey(): void {}
  setKeyFlag(keyCode: any, value: any): void {}
  getKeyFlag(keyCode: any): boolean {
    return false;
  }
}
