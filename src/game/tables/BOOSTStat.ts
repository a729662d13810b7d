import { gameClass } from '../../kernel/class';
import { boosts } from './boosts';
import { parseName } from './levels';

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

  setByName(name: string = '') {
    const { id, level } = parseName(boosts, name) ?? { id: 0, level: 1 };
    this.init(id, level);
  }

  setLevel(level: int = 1) {
    this.init(this.id, level);
  }

  init(id: int = 1, level: int = 1) {
    this.id = id;
    this.addValue = this.costUpgrade = 0;
    const row = Object.values(boosts)[id - 1];
    if (!row) return;
    this.name = row.name;
    this.desc = row.desc;
    this.addValue = row.addValue[level - 1] ?? row.addValue[0]!;
    this.costUpgrade = row.costUpgrade[level - 1] ?? row.costUpgrade[0]!;
  }

  isValidName(name: string = ''): boolean {
    return !!parseName(boosts, name);
  }
}
