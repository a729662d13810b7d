import { declares, gameClass } from '../../kernel/class';
import { keys, type KeyName } from './keys';

type Flags = Record<KeyName, boolean>;

/** What `KeyFlag` extends: an object with a flag for each key. Reflection counts them as its own. */
const KeyFields = class {
  constructor() {
    for (const name of keys.values()) (this as unknown as Flags)[name] = false;
  }
} as unknown as new () => Flags;

declares(KeyFields, {
  fields: Object.fromEntries([...keys.values()].map(name => [name, 'Boolean'])),
});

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
