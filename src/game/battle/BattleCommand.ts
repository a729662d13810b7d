import { gameClass } from '../../kernel/class';
import type { GameFramework } from '../framework/GameFramework';
import type { Any } from '../recordTypes';
import type { BattleSystem } from './BattleSystem';

/** The player's hands in a battle: buttons and keys that send soldiers and spells. */
export class BattleCommand {
  static {
    gameClass(this, 'Game.System.Battle::BattleCommand');
  }

  constructor(mGF: Any<GameFramework>, bSys: Any<BattleSystem>) {}

  destroy() {}

  init() {}

  showCommand() {}

  hideCommand() {}

  showCursorSpell() {}

  removeCursorSpell() {}

  updateCursorSpell() {}

  update() {}
}
