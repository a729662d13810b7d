import type { BattleSystem } from '../battle/BattleSystem';
import type { DataManager } from '../framework/DataManager';
import { boosts } from '../tables/boosts';

type Fits = (battle: BattleSystem, progress: DataManager) => boolean;

/** Those who lie asleep, and those who still stand. */
const sent = ({ battleAllySoldierKill, battleAllySoldierOnScreen }: BattleSystem): int =>
  battleAllySoldierKill + battleAllySoldierOnScreen;

/** Whether there is gold for the next level of some training. After the last one there is no price, which is never paid. */
const canTrain: Fits = (_, progress) =>
  (Object.keys(boosts) as (keyof typeof boosts)[]).some(
    boost => boosts[boost].costUpgrade[progress[`hero_boost_${boost}`]]! <= progress.stat_money,
  );

/** What the Warden says to whoever has lost a battle: the first that fits. */
export const advice: readonly (readonly [says: string, fits: Fits])[] = [
  ['Waiting is also a plan.\nThen send everybody.', battle => sent(battle) === 0],
  ['Eight can be out at once.\nI counted fewer.', battle => sent(battle) < battle.PLAYER_UNIT_CAP],
  ['Gold is heavy.\nSpend it on your hero.', canTrain],
  // Who could pay for the dearest level has them all.
  ['Gold is heavy.\nLet the shop carry it.', (_, { stat_money }) => stat_money >= boosts.mana.costUpgrade[2]!],
  ['You had mana left.\nIt does not keep.', battle => battle.battleMana > battle.battleManaMax / 2],
  ['Do a quest first.\nIt pays for what is missing.', ({ battleType }) => battleType === 'mission'],
  ['The board has easier work.\nI always took that.', () => true],
];

export const adviceFor = (battle: BattleSystem, progress: DataManager): string =>
  advice.find(([, fits]) => fits(battle, progress))![0];
