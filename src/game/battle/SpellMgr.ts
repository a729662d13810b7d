import { gameClass } from '../../kernel/class';
import { draw } from '../chance';
import type { GameFramework } from '../framework/GameFramework';
import { madeMethods } from '../madeMethods';
import type { Any, Obj } from '../recordTypes';
import type { SymbolName } from '../symbols/contract';
import { create } from '../symbols/create';
import type { SpellKey } from '../tables/spells';
import type { SoundName } from '../tables/soundNames';
import { SPELLStat } from '../tables/SPELLStat';
import type { BattleSystem } from './BattleSystem';
import type { Spell } from './spells/spell';

/** How many arrows rain down, and over which width. */
const ARROWS = 30;
const RAIN_WIDTH = 200;

/** Where it is cast. */
interface Battle {
  mGF: GameFramework;
  bSys: BattleSystem;
}

/** The methods that make what a spell consists of. */
type Creator = `create${'RainOfArrow' | Capitalize<Exclude<SpellKey, 'super'>>}`;
type Creators = Record<Creator, (side?: string, level?: int, x?: int) => void>;
type Cast = (mgr: Creators & Battle, side?: string, level?: int, x?: int) => void;

/** Most spells are one clip, and a sound. */
const cast =
  (symbol: SymbolName, sound: SoundName): Cast =>
  (mgr, side = 'ally', level = 1, x = 0) => {
    create<Spell>(symbol).init(mgr.mGF, mgr.bSys, side, level, x);
    mgr.mGF.soundMgr.playSoundEffect(sound);
  };

const creators: Record<Creator, Cast> = {
  createRainOfArrow(mgr, side = 'ally', level = 1, x = 0) {
    for (let i = 0; i < ARROWS; i++) mgr.createArrow(side, level, (x + RAIN_WIDTH * (draw() - 0.5)) | 0);
    mgr.mGF.soundMgr.playSoundEffect('spell_arrow');
  },
  createArrow(mgr, side = 'ally', level = 1, x = 0) {
    create<Spell>('ARROW').init(mgr.mGF, mgr.bSys, side, level, x);
  },
  createTornado: cast('TORNADO', 'spell_tornado'),
  createThunder(mgr, side = 'ally', level = 1, x = 0) {
    // The first bolt strikes where it was meant to, the others somewhere near.
    for (const delay of [0, 20, 40]) {
      const off = delay && 400 * draw() - 200;
      create<Spell>('THUNDER').init(mgr.mGF, mgr.bSys, side, level, (x + off) | 0, delay);
    }
    mgr.mGF.soundMgr.playSoundEffect('spell_thunder');
  },
  createPoison: cast('POISON', 'spell_poison'),
  createFire: cast('FIRE', 'spell_fire'),
  createIce: cast('ICE', 'spell_ice'),
  createMeteor: cast('METEOR', 'spell_meteorfall'),
  createHeal: cast('HEAL', 'spell_heal'),
  createRegen: cast('REGEN', 'spell_regen'),
  createResurrect: cast('RESURRECT', 'spell_resurrect'),
  createRage: cast('RAGE', 'spell_rage'),
  createShield: cast('SHIELD', 'spell_shield'),
  createHaste: cast('HASTE', 'spell_haste'),
  createSlow: cast('SLOW', 'spell_slow'),
  createStop: cast('STOP', 'spell_stop'),
  createMini: cast('MINI', 'spell_mini'),
  createGiant: cast('GIANT', 'spell_giant'),
};
const creatorNames = Object.keys(creators) as Creator[];

/** Nothing for a name that is no spell. */
const creatorOf = (spell: string): Creator | undefined =>
  spell === 'arrow' ? 'createRainOfArrow' : creatorNames.find(name => name.toLowerCase() === `create${spell}`);

const Creators: new () => Creators = madeMethods(creatorNames, name => creators[name], [
  '*',
  'String?',
  'int?',
  'int?',
]);

/** Turns the name of a spell into what appears on the battlefield. */
export class SpellMgr extends Creators {
  static {
    gameClass(this, 'Game.System.Spell::SpellMgr');
  }

  protected mGF: Obj<GameFramework>;
  protected bSys: Obj<BattleSystem>;

  constructor(mGF: Any<GameFramework>, bSys: Any<BattleSystem>) {
    super();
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
    const creator = creatorOf(name);
    if (creator) this[creator](side, level, x);
  }

  update() {}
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
