import type { GameFramework } from '../framework/GameFramework';
import { battles, usual, type Placing, type Strengths } from '../tables/battles';
import { themes } from '../tables/lands';
import type { BattleSystem } from './BattleSystem';
import type { Character } from './Character';

const weathers = { none: 0, snow: 1, rain: 2 };

/** Which battle it is, and how strong that makes enemies. Beside its class, whose members reflection lists. */
export const plans = new WeakMap<BattleSystem, { id: int; strengths: Strengths }>();

/** Makes the battlefield of a mission or quest, and sets the rules of its battle. */
export function setUp(framework: GameFramework, battle: BattleSystem, id: int): void {
  const row = battles[id]!;
  const { land, weather = 'none', waves, revenge, loot } = row;
  const theme = themes.indexOf(land.theme) + 1;
  if (land.variant === undefined && land.theme !== 'final')
    battle.bgMgr.createRandomBackground(theme, weathers[weather]);
  else battle.bgMgr.createBackground(theme, land.variant, land.backdrop, weathers[weather]);
  battle.bgMgr.setLengthArea(row.width);
  plans.set(battle, { id, strengths: { ...usual, ...row.strengths } });
  for (const placing of row.field) for (const x of placing.at) place(framework, battle, placing, x);
  if (row.objective === 'time') wakePortals(framework);

  if (waves) {
    battle.battleEnemySpawnWaveDelay = waves.delay;
    if ('level' in waves) battle.battleEnemySpawnWaveLv = waves.level;
    else {
      battle.battleEnemySpawnWaveClass = waves.soldier;
      battle.battleEnemySpawnWaveSkin = waves.look;
    }
  }
  if (revenge) {
    battle.battleEnemyRevengeWaveCount = revenge.count;
    battle.battleEnemyRevengeWaveLv = revenge.level;
  }
  battle.battleQuestLootUnlock = loot.unlock;
  battle.battleQuestLootCommon = loot.common;
  battle.battleQuestLootRare = loot.rare;
  battle.battleObjective = row.objective;
  battle.battleType = id > 20 ? 'quest' : 'mission';
}

function place(framework: GameFramework, { charMgr }: BattleSystem, who: Placing, x: int): void {
  if ('hero' in who) {
    const isPlayers = who.playersArtFor?.includes(framework.datMgr.hero_type);
    charMgr.createEnemyHero(isPlayers ? `${who.hero}P` : who.hero, who.defense, who.attack, x);
  } else if ('soldier' in who)
    charMgr.createEnemyUnit(who.soldier, who.look, x, false, who.size, who.health, who.isTarget);
  else if ('tower' in who) charMgr.createEnemyTower(who.tower, x);
  else if ('portal' in who) charMgr.createEnemyPortal(who.portal, x);
  else charMgr.createEnemyBoss(who.boss, x);
}

/** Where the player has to hold out, nobody need come near them: they see twice as far, to his hero. */
function wakePortals({ contUNIT }: GameFramework): void {
  for (let i = 0; i < contUNIT.numChildren; i++) {
    const { chrClass, rangeBox } = contUNIT.getChildAt(i) as Character;
    if (chrClass.isPortal) rangeBox.scaleX *= 2;
  }
}
