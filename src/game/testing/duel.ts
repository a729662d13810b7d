/** Two armies with the same mana meet on a flat field: which of them makes more of it? */
import type { Character } from '../battle/Character';
import { SECOND } from '../battle/clock';
import { SPELLStat } from '../tables/SPELLStat';
import { statsOf, sumOf, type Outfit } from '../tables/soldier';
import type { SpellKey } from '../tables/spells';
import { aim, PAUSE } from './fight';
import { startBattle } from './startBattle';

const TURN = SECOND / 2;
/** At the start, which is also the most that can be saved; and what comes in each half second. */
const MANA = 200;
const INCOME = 3;
/** How many soldiers may be out. */
const MOST = 8;
const WIDTH = 1000;

/** How many soldiers are called between two spells. */
const BETWEEN = 3;

class Side {
  mana = MANA;
  spent = 0;
  /** How many have been called. */
  called = 0;
  private soldiers: { unit: Character; mana: int }[] = [];

  constructor(
    private army: readonly Outfit[],
    private create: (soldier: Outfit) => Character,
  ) {}

  /** What has been lost, in mana. */
  get lost(): number {
    return this.soldiers.reduce(
      (sum, { unit, mana }) => sum + mana * (1 - Math.max(unit.health, 0) / unit.healthMax),
      0,
    );
  }

  get standing(): int {
    return this.soldiers.reduce((sum, { unit }) => sum + +(unit.health > 0), 0);
  }

  pay(mana: int): boolean {
    if (mana > this.mana) return false;
    this.mana -= mana;
    this.spent += mana;
    return true;
  }

  /** Calls the next soldier, if that leaves enough mana. */
  recruit(reserve = 0): void {
    const soldier = this.army[this.called % this.army.length]!;
    const mana = sumOf(statsOf(soldier), 'costMana');
    if (this.standing >= MOST || this.mana < mana + reserve || !this.pay(mana)) return;
    this.soldiers.push({ unit: this.create(soldier), mana });
    this.called++;
  }
}

export interface Magic {
  spell: SpellKey;
  level: int;
}

/** The first army's share of what both have made of their mana, from 0 to 1. */
export function duel(
  one: readonly Outfit[],
  other: readonly Outfit[],
  { seed = 1, seconds = 90, magic }: { seed?: int; seconds?: int; magic?: Magic } = {},
): number {
  const battle = startBattle(0, { seed });
  const { bSys, mGF } = battle;
  bSys.bgMgr._weather_effect = 0;
  mGF.areaWidth = WIDTH;
  bSys.charMgr.createEnemyHero('monkey', 0, 0, WIDTH - 100);
  const [allies, foes] = [
    new Side(one, soldier => battle.unit('ally', 0, ...soldier)),
    new Side(other, soldier => battle.unit('enemy', WIDTH, ...soldier)),
  ];
  const isOver = (): boolean => bSys.battleAllyHeroKill + bSys.battleEnemyHeroKill > 0;
  const stat = new SPELLStat();
  if (magic) {
    stat.setByName(magic.spell);
    stat.setLevel(magic.level);
  }
  let lastCast = -PAUSE;
  let due = BETWEEN;
  for (let frames = 0; frames < seconds * SECOND && !isOver(); frames += battle.pass(TURN, isOver)) {
    foes.mana = Math.min(foes.mana + INCOME, MANA);
    allies.mana = Math.min(allies.mana + INCOME, MANA);
    foes.recruit();
    const isSaving = !!magic && frames >= lastCast + PAUSE && allies.called >= due && allies.standing > 2;
    const x = isSaving && allies.mana >= stat.costMana ? aim(battle, magic.spell) : undefined;
    if (x === undefined) allies.recruit(isSaving ? stat.costMana : 0);
    else {
      allies.pay(stat.costMana);
      bSys.spellMgr.summonSpell(magic!.spell, 'ally', magic!.level, x);
      lastCast = frames;
      due = allies.called + BETWEEN;
    }
  }
  const [made, theirs] = [foes.lost / (allies.spent || 1), allies.lost / (foes.spent || 1)];
  bSys.destroy();
  return made + theirs ? made / (made + theirs) : 0.5;
}
