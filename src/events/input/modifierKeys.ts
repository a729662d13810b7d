/** The keys that were held when an input event came about. */
import type { Class } from '../../kernel/class';
import { addAccessors, flag, inherited } from '../defineEvent';
import type { Event } from '../Event';

/** Gives a class the accessors of the named keys, over fields named after them: `_ctrlKey` for `ctrlKey`. */
export function addKeys(cls: Class<Event>, ...names: string[]): void {
  addAccessors(
    cls,
    names.map(name => [name, flag, false, `_${name}`] as const),
  );
}

/** Parameters of events whose base class keeps the keys. */
export const inheritedKeys = [
  ['ctrlKey', flag, false, inherited],
  ['altKey', flag, false, inherited],
  ['shiftKey', flag, false, inherited],
] as const;
