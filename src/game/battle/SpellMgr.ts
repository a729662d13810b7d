import { gameClass } from '../../kernel/class';
import type { GameFramework } from '../framework/GameFramework';
import type { Any } from '../recordTypes';
import type { BattleSystem } from './BattleSystem';

/** Turns the name of a spell into what appears on the battlefield. */
export class SpellMgr {
  static {
    gameClass(this, 'Game.System.Spell::SpellMgr');
  }

  constructor(mGF: Any<GameFramework>, bSys: Any<BattleSystem>) {}

  destroy() {}

  init() {}

  /** The mana that the spell of one of the hero's slots costs. */
  getRequirmentManaSpell(slot: int = 1): int {
    return 0;
  }

  /** Casts for the player. What it costs, or -1 where the mana is short. */
  createPlayerSpell(slot: int = 1, mana: int = 999, x: int = 0): int {
    return -1;
  }

  summonSpell(name = '', side = 'ally', level: int = 1, x: int = 0) {}

  update() {}
}
