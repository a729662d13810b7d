import { gameClass } from '../../kernel/class';
import type { GameFramework } from '../framework/GameFramework';
import { madeMethods } from '../madeMethods';
import type { Any, Obj } from '../recordTypes';
import { battles } from '../tables/battles';
import { twoDigits } from '../tables/items';
import type { BattleSystem } from './BattleSystem';
import { setUp } from './setUp';

type SetUpName = `initMission${string}` | `initQuest${string}`;

/** What sets up a battle: `initMission01` to `initMission12` for 1 to 12, `initQuest01` and so on for 21 and those above. */
export const setUpName = (id: int): SetUpName =>
  id > 20 ? `initQuest${twoDigits(id - 20)}` : `initMission${twoDigits(id)}`;

/** A method for each battle of the table. */
const ids = Object.keys(battles).map(Number).filter(Boolean);
const SetUps: new () => Record<SetUpName, () => void> = madeMethods(
  ids.map(setUpName),
  (_, i) => (mission: BattleMission) => setUp(mission['mGF'], mission['bSys'], ids[i]!),
  ['*'],
  'public',
);

/** Sets up the field of each battle, when the player's hero already stands there. */
export class BattleMission extends SetUps {
  static {
    gameClass(this, 'Game.System.Battle::BattleMission');
  }

  private mGF: Obj<GameFramework>;
  private bSys: Obj<BattleSystem>;

  constructor(framework: Any<GameFramework>, battle: Any<BattleSystem>) {
    super();
    this.mGF = framework;
    this.bSys = battle;
  }

  destroy() {}
  init() {}
  initTutorial() {
    setUp(this.mGF, this.bSys, 0);
  }
  update() {}
}
