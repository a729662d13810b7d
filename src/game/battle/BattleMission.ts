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

/** A method for each battle of the table, among others that have nothing to do. */
const ids = Object.keys(battles).map(Number);
const setUps = new Map<string, int>(ids.map(id => [id ? setUpName(id) : 'initTutorial', id]));
type Name = SetUpName | 'initTutorial' | 'destroy' | 'init' | 'update';
const Methods: new () => Record<Name, () => void> = madeMethods(
  ['destroy', 'init', ...setUps.keys(), 'update'],
  name => (mission: { mGF: GameFramework; bSys: BattleSystem }) => {
    const id = setUps.get(name);
    if (id !== undefined) setUp(mission.mGF, mission.bSys, id);
  },
  ['*'],
  'public',
);

/** Sets up the field of each battle, when the player's hero already stands there. */
export class BattleMission extends Methods {
  static {
    gameClass(this, 'Game.System.Battle::BattleMission');
  }

  protected mGF: Obj<GameFramework>;
  protected bSys: Obj<BattleSystem>;

  constructor(framework: Any<GameFramework>, battle: Any<BattleSystem>) {
    super();
    this.mGF = framework;
    this.bSys = battle;
  }
}
