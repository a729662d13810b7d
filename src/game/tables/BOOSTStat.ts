import { gameClass } from '../../kernel/class';

/** One level of a boost of the hero: strength, defence or mana. */
export class BOOSTStat {
  static {
    gameClass(this, 'Game.System.StatDef::BOOSTStat');
  }

  id: int = 0;
  name = '';
  desc = '';
  addValue: int = 0;
  costUpgrade: int = 0;

  constructor(id: int = 1, level: int = 1) {
    this.init(id, level);
  }

  setByName(name: string = '') {}

  setLevel(level: int = 1) {}

  init(id: int = 1, level: int = 1) {}

  isValidName(name: string = ''): boolean {
    return false;
  }
}
