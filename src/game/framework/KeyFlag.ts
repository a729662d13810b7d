import { gameClass, hidden } from '../../kernel/class';
import type { MemberRecord } from '../../kernel/record';
import { keys, type KeyName } from './keys';

type Flags = Record<KeyName, boolean>;

/** What `KeyFlag` extends: an object with a flag for each key. Reflection counts them as its own. */
const KeyFields = class {
  constructor() {
    for (const name of keys.values()) (this as unknown as Flags)[name] = false;
  }
} as unknown as new () => Flags;

hidden(KeyFields, '__declares', {
  fields: Object.fromEntries([...keys.values()].map(name => [name, 'Boolean'])),
} satisfies MemberRecord);

/** A set of keys: `flags.KEY_Q`. */
export class KeyFlag extends KeyFields {
  static {
    gameClass(this, 'Game.Manager.KeyControl::KeyFlag');
  }

  refreshKey(): void {
    for (const name of keys.values()) this[name] = false;
  }

  setKeyFlag(keyCode: any, value: any): void {
    const name = keys.get(keyCode);
    if (name) this[name] = !!value;
  }

  /** False for keys that the game doesn't know. */
  getKeyFlag(keyCode: any): boolean {
    const name = keys.get(keyCode);
    return name !== undefined && this[name];
  }
}
