import { gameClass } from '../../kernel/class';
import type { GameFramework } from '../framework/GameFramework';
import type { Any, Obj } from '../recordTypes';
import type { BattleSystem } from './BattleSystem';
import type { Character } from './Character';

/** Makes all that stands on a battlefield. */
export class CharacterMgr {
  static {
    gameClass(this, 'Game.System.Character::CharacterMgr');
  }

  constructor(mGF: Any<GameFramework>, bSys: Any<BattleSystem>) {}

  destroy() {}

  init() {}

  /** Null where no symbol shows the class. */
  createUnit(
    side = 'static',
    x: int = 0,
    classId: int = 1,
    skinId: int = 1,
    weaponId: int = 1,
    scale = 0.25,
    mayWalk = true,
  ): Obj<Character> | null {
    return null;
  }

  createUnitZombie(side = 'enemy', x: int = 0, scale = 0.25, mayWalk = true) {}

  createUnitSkeleton(side = 'enemy', x: int = 0, scale = 0.25, mayWalk = true) {}

  createUnitGhost(side = 'enemy', x: int = 0, scale = 0.25, mayWalk = true) {}

  createTowerBird(side = 'enemy', x: int = 0) {}

  createTowerSnake(side = 'enemy', x: int = 0) {}

  createTowerMonkey(side = 'enemy', x: int = 0) {}

  createPortalZombie(side = 'enemy', x: int = 0) {}

  createPortalSkeleton(side = 'enemy', x: int = 0) {}

  createPortalGhost(side = 'enemy', x: int = 0) {}

  /** The mana that a soldier of one of the army's slots costs. */
  getRequirmentManaUnit(slot: int = 1): int {
    return 0;
  }

  /** What the soldier costs, -1 where the mana is short, -2 where too many are out. */
  createPlayerUnit(slot: int = 1, mana: int = 999): int {
    return -1;
  }

  createPlayerHero() {}

  setPlayerWin() {}

  createEnemyHero(name = 'monkey', defense: int = 1, attack: int = 1, x: int = 0) {}

  createEnemyBoss(name = 'demon', x: int = 0) {}

  createEnemyUnit(
    className = 'warrior',
    skinName = '',
    x: int = 0,
    mayWalk = true,
    size = '',
    health: int = 0,
    isBoss = false,
  ) {}

  createEnemyTower(name = '', x: int = 0) {}

  createEnemyPortal(name = '', x: int = 0) {}

  setEnemyWin() {}

  update() {}
}
