import { gameClass } from '../../kernel/class';
import type { Any } from '../recordTypes';

/** One spell at one level. */
export class SPELLStat {
  static {
    gameClass(this, 'Game.System.StatDef::SPELLStat');
  }

  id: int = 0;
  name = '';
  desc = '';
  power: int = 0;
  costMana: int = 0;
  costUpgrade: int = 0;
  element: int = 0;
  addStun = 0.5;
  addCritical = 0.2;
  addFreeze = 0;
  addFly = 0;
  addPoison = 0;
  timerActive: int = 360;

  constructor(id: int = 1, level: int = 1) {
    this.init(id, level);
  }

  getElementName(): string {
    return 'void';
  }

  setByName(name: string = '') {}

  setLevel(level: int = 1) {}

  init(id: int = 1, level: int = 1) {}

  isValidName(name: string = ''): boolean {
    return false;
  }

  /** The spell in a slot, 1 to 7, of the player's hero. */
  getPlayerHeroSpellName(framework: Any<any>, slot: int = 1): string {
    return '';
  }

  getPlayerHeroSpellLevel(framework: Any<any>, slot: int = 1): int {
    return 0;
  }
}
