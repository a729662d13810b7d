import { definitionOf, gameHash } from '../../kernel/class';
import { Error } from '../../kernel/errors';
import type { SymbolName } from './contract';

/**
 * A new object of a symbol's class. Classes of symbols extend classes of the game, so the game can't import them back: it finds
 * them by name.
 */
export function create<T extends object>(name: SymbolName): T {
  const cls = definitionOf(`${gameHash}::${name}`) as (new () => T) | undefined;
  if (!cls)
    throw new Error(`The symbol ${name} has no class; src/game/symbols/ makes one for each row of the contract.`);
  return new cls();
}
