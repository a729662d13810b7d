import { gameClass } from '../../kernel/class';
import { draw } from '../chance';
import type { GameFramework } from '../framework/GameFramework';
import type { Any, Obj } from '../recordTypes';
import type { SymbolName } from '../symbols/contract';
import { create } from '../symbols/create';
import { SPELLStat } from '../tables/SPELLStat';
import type { BattleSystem } from './BattleSystem';
import type { Spell } from './spells/spell';

/** How many arrows rain down, and over which width. */
const ARROWS = 30;
const RAIN_WIDTH = 200;

/** Turns the name of a spell into what appears on the battlefield. */
export class SpellMgr {
  static {
    gameClass(this, 'Game.System.Spell::SpellMgr');
  }

  private mGF: Obj<GameFramework>;
  private bSys: Obj<BattleSystem>;

  constructor(mGF: Any<GameFramework>, bSys: Any<BattleSystem>) {
    this.mGF = mGF;
    this.bSys = bSys;
  }

  /** Takes missiles and texts along with the spells: all of them need the battle. */
  destroy() {
    this.mGF.destroyObjectInContainer(this.mGF.contEFFECT);
  }

  init() {}

  /** The mana that the spell of one of the hero's slots costs. */
  getRequirmentManaSpell(slot: int = 1): int {
    return heroSpell(this.mGF, slot).stat.costMana;
  }

  /** Casts for the player. What it costs, or -1 where the mana is short. */
  createPlayerSpell(slot: int = 1, mana: int = 999, x: int = 0): int {
    const { name, level, stat } = heroSpell(this.mGF, slot);
    if (stat.costMana > (mana | 0)) return -1;
    this.summonSpell(name, 'ally', level, x);
    return stat.costMana;
  }

  summonSpell(name = '', side = 'ally', level: int = 1, x: int = 0) {
    switch (name) {
      case 'arrow':
        return this.createRainOfArrow(side, level, x);
      case 'tornado':
        return this.createTornado(side, level, x);
      case 'thunder':
        return this.createThunder(side, level, x);
      case 'poison':
        return this.createPoison(side, level, x);
      case 'fire':
        return this.createFire(side, level, x);
      case 'ice':
        return this.createIce(side, level, x);
      case 'meteor':
        return this.createMeteor(side, level, x);
      case 'heal':
        return this.createHeal(side, level, x);
      case 'regen':
        return this.createRegen(side, level, x);
      case 'resurrect':
        return this.createResurrect(side, level, x);
      case 'rage':
        return this.createRage(side, level, x);
      case 'shield':
        return this.createShield(side, level, x);
      case 'haste':
        return this.createHaste(side, level, x);
      case 'slow':
        return this.createSlow(side, level, x);
      case 'stop':
        return this.createStop(side, level, x);
      case 'mini':
        return this.createMini(side, level, x);
      case 'giant':
        return this.createGiant(side, level, x);
    }
  }

  update() {}

  private createRainOfArrow(side = 'ally', level: int = 1, x: int = 0) {
    for (let i = 0; i < ARROWS; i++) this.createArrow(side, level, (x + RAIN_WIDTH * (draw() - 0.5)) | 0);
    this.mGF.soundMgr.playSoundEffect('spell_arrow');
  }

  private createArrow(side = 'ally', level: int = 1, x: int = 0) {
    create<Spell>('ARROW').init(this.mGF, this.bSys, side, level, x);
  }

  private createTornado(side = 'ally', level: int = 1, x: int = 0) {
    cast(this.mGF, this.bSys, 'TORNADO', 'spell_tornado', side, level, x);
  }

  private createThunder(side = 'ally', level: int = 1, x: int = 0) {
    // The first bolt strikes where it was meant to, the others somewhere near.
    for (const delay of [0, 20, 40]) {
      const off = delay && 400 * draw() - 200;
      create<Spell>('THUNDER').init(this.mGF, this.bSys, side, level, (x + off) | 0, delay);
    }
    this.mGF.soundMgr.playSoundEffect('spell_thunder');
  }

  private createPoison(side = 'ally', level: int = 1, x: int = 0) {
    cast(this.mGF, this.bSys, 'POISON', 'spell_poison', side, level, x);
  }

  private createFire(side = 'ally', level: int = 1, x: int = 0) {
    cast(this.mGF, this.bSys, 'FIRE', 'spell_fire', side, level, x);
  }

  private createIce(side = 'ally', level: int = 1, x: int = 0) {
    cast(this.mGF, this.bSys, 'ICE', 'spell_ice', side, level, x);
  }

  private createMeteor(side = 'ally', level: int = 1, x: int = 0) {
    cast(this.mGF, this.bSys, 'METEOR', 'spell_meteorfall', side, level, x);
  }

  private createHeal(side = 'ally', level: int = 1, x: int = 0) {
    cast(this.mGF, this.bSys, 'HEAL', 'spell_heal', side, level, x);
  }

  private createRegen(side = 'ally', level: int = 1, x: int = 0) {
    cast(this.mGF, this.bSys, 'REGEN', 'spell_regen', side, level, x);
  }

  private createResurrect(side = 'ally', level: int = 1, x: int = 0) {
    cast(this.mGF, this.bSys, 'RESURRECT', 'spell_resurrect', side, level, x);
  }

  private createRage(side = 'ally', level: int = 1, x: int = 0) {
    cast(this.mGF, this.bSys, 'RAGE', 'spell_rage', side, level, x);
  }

  private createShield(side = 'ally', level: int = 1, x: int = 0) {
    cast(this.mGF, this.bSys, 'SHIELD', 'spell_shield', side, level, x);
  }

  private createHaste(side = 'ally', level: int = 1, x: int = 0) {
    cast(this.mGF, this.bSys, 'HASTE', 'spell_haste', side, level, x);
  }

  private createSlow(side = 'ally', level: int = 1, x: int = 0) {
    cast(this.mGF, this.bSys, 'SLOW', 'spell_slow', side, level, x);
  }

  private createStop(side = 'ally', level: int = 1, x: int = 0) {
    cast(this.mGF, this.bSys, 'STOP', 'spell_stop', side, level, x);
  }

  private createMini(side = 'ally', level: int = 1, x: int = 0) {
    cast(this.mGF, this.bSys, 'MINI', 'spell_mini', side, level, x);
  }

  private createGiant(side = 'ally', level: int = 1, x: int = 0) {
    cast(this.mGF, this.bSys, 'GIANT', 'spell_giant', side, level, x);
  }
}

/** What the player's hero has in a slot for spells. Level 0 is not learned yet, and has the price of the first. */
export function heroSpell(mGF: GameFramework, slot: int): { name: string; level: int; stat: SPELLStat } {
  const stat = new SPELLStat();
  const name = stat.getPlayerHeroSpellName(mGF, slot);
  const level = stat.getPlayerHeroSpellLevel(mGF, slot);
  stat.setByName(name);
  stat.setLevel(level);
  return { name, level, stat };
}

function cast(
  mGF: GameFramework,
  bSys: BattleSystem,
  symbol: SymbolName,
  sound: string,
  side: string,
  level: int,
  x: int,
): void {
  create<Spell>(symbol).init(mGF, bSys, side, level, x);
  mGF.soundMgr.playSoundEffect(sound);
}
