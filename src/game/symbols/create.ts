import { definitionOf, gameHash } from '../../kernel/class';
import { Error } from '../../kernel/errors';
import type { SymbolName } from './contract';

const classes = new Map<SymbolName, new () => object>();

/**
 * A new object of a symbol's class. Classes of symbols extend classes of the game, so the game can't import them back: it finds
 * them by name.
 */
export function create<T extends object>(name: SymbolName): T {
  let cls = classes.get(name);
  if (!cls) {
    cls = definitionOf<new () => object>(`${gameHash}::${name}`);
    if (!cls)
      throw new Error(`The symbol ${name} has no class; src/game/symbols/ makes one for each row of the contract.`);
    classes.set(name, cls);
  }
  return new cls() as T;
}
