/** How a plain player fights: soldiers in turn whenever there is mana, and a spell wherever many stand together. */
import type { Character } from '../battle/Character';
import { SECOND } from '../battle/clock';
import type { DataManager } from '../framework/DataManager';
import { SPELLStat } from '../tables/SPELLStat';
import type { SpellKey } from '../tables/spells';
import { startBattle, type TestBattle } from './startBattle';

export interface Outcome {
  isWon: boolean;
  /** In seconds of battle. */
  time: int;
  /** Soldiers that fell, and what the player is paid for foes that did. */
  lost: int;
  bonus: int;
  /** How little health the hero had at the worst moment, from 0 to 1. */
  lowest: number;
  /** How often each spell was cast. */
  casts: Partial<Record<SpellKey, int>>;
  /** The progress record as the battle left it. */
  progress: DataManager;
}

export interface Tactics {
  seed?: int;
  usesSpells?: boolean;
  /** A battle that takes longer, in seconds, is given up. */
  patience?: int;
}

/** How often the player does something. */
const TURN = SECOND / 2;
/** How long he looks at what a spell has done, before he casts another. */
export const PAUSE = 4 * SECOND;
const TOGETHER = 100;

/** What each spell is for. The others do damage. */
const forFriends: Partial<Record<SpellKey, keyof Character | undefined>> = {
  heal: undefined,
  regen: '_timer_regen',
  haste: '_timer_haste',
  rage: '_timer_rage',
  shield: '_timer_shield',
  giant: '_timer_giant',
};
const againstFoes: Partial<Record<SpellKey, keyof Character>> = {
  slow: '_timer_slow',
  stop: '_timer_stop',
  mini: '_timer_mini',
};

/** How much of their health friends may have left for it to help them. */
const woundedBelow: Partial<Record<SpellKey, number>> = { heal: 0.7, regen: 0.9 };

const near = (units: Character[], x: number, distance: number): Character[] =>
  units.filter(unit => Math.abs(unit.x - x) < distance);

/** Where most of the units stand together, with those. */
function crowdOf(units: Character[]): Character[] {
  let crowd: Character[] = [];
  for (const { x } of units) {
    const others = near(units, x, TOGETHER);
    if (others.length > crowd.length) crowd = others;
  }
  return crowd;
}

/** Where the spell is worth its mana, if anywhere. */
export function aim(battle: TestBattle, spell: SpellKey): number | undefined {
  const { bSys, mGF } = battle;
  if (spell === 'resurrect') return mGF.contUNITDEAD.numChildren > 2 ? 100 : undefined;
  const units = battle.units().filter(({ health, chrClass }) => health > 0 && !chrClass.isHero);
  const friends = units.filter(({ type }) => type === 'ally');
  const foes = units.filter(({ type, x }) => type === 'enemy' && !bSys.bgMgr.isInsideFog(x));
  const isForFriends = spell in forFriends;
  const [side, other] = isForFriends ? [friends, foes] : [foes, friends];
  const state = forFriends[spell] ?? againstFoes[spell];
  const inReach = side.filter(
    unit =>
      near(other, unit.x, 250).length &&
      !(state && (unit[state] || unit.atkDefense.isIgnorehit)) &&
      unit.health <= (woundedBelow[spell] ?? 1) * unit.healthMax &&
      // Whoever has come close strikes all the same.
      !((spell === 'slow' || spell === 'stop') && near(other, unit.x, 70).length),
  );
  if (spell === 'giant') return inReach.sort((a, b) => b.health - a.health)[0]?.x;
  const crowd = crowdOf(inReach);
  const isWorthIt = crowd.length > 2 || crowd.some(({ healthMax }) => healthMax > 1500);
  return isWorthIt ? crowd[0]!.x : undefined;
}

export async function fight(id: int, progress: Partial<DataManager>, tactics: Tactics = {}): Promise<Outcome> {
  const { seed = 1, usesSpells = true, patience = 900 } = tactics;
  const battle = startBattle(id, { seed, progress });
  const { bSys, mGF } = battle;
  // Rain is half of the work, and wets nobody.
  bSys.bgMgr._weather_effect = 0;
  const stat = new SPELLStat();
  const slots = [1, 2, 3, 4, 5, 6, 7].filter(slot => usesSpells && stat.getPlayerHeroSpellLevel(mGF, slot));
  const casts: Outcome['casts'] = {};
  const isOver = (): boolean => bSys.battleEvent === '';
  const hero = battle.units('ally').find(({ chrClass }) => chrClass.isHero)!;
  let lowest = 1;
  let frames = 0;
  let soldier = 1;
  let spell = 0;
  let lastCast = 0;

  const pay = (cost: int): boolean => {
    if (cost >= 0) bSys.setMana(bSys.battleMana - cost);
    return cost >= 0;
  };
  const cast = (): boolean => {
    const slot = slots[spell++ % slots.length];
    if (!slot || frames < lastCast + PAUSE || bSys.battleAllySoldierOnScreen < 3) return false;
    const name = stat.getPlayerHeroSpellName(mGF, slot) as SpellKey;
    const x = bSys.spellMgr.getRequirmentManaSpell(slot) > bSys.battleMana ? undefined : aim(battle, name);
    if (x === undefined || !pay(bSys.spellMgr.createPlayerSpell(slot, bSys.battleMana, x))) return false;
    lastCast = frames;
    casts[name] = (casts[name] ?? 0) + 1;
    return true;
  };

  while (!isOver() && frames < patience * SECOND) {
    frames += battle.pass(TURN, isOver);
    lowest = Math.min(lowest, hero.health / hero.healthMax);
    // What is held weakly is only freed between tasks.
    if (frames % (10 * SECOND) === 0) await new Promise(resolve => setTimeout(resolve));
    if (bSys.battleEvent !== 'engage' || cast()) continue;
    if (pay(bSys.charMgr.createPlayerUnit(soldier, bSys.battleMana))) soldier = (soldier % 4) + 1;
  }
  const outcome: Outcome = {
    isWon: bSys.battleResult === 'win',
    time: Math.round(frames / SECOND),
    lost: bSys.battleAllySoldierKill,
    bonus: 10 * bSys.battleEnemySoldierKill + 100 * bSys.battleEnemyHeroKill + 1000 * bSys.battleEnemyBossKill,
    lowest,
    casts,
    progress: mGF.datMgr,
  };
  bSys.destroy();
  return outcome;
}
