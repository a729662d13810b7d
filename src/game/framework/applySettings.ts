import type { Stage } from '../../display/Stage';
import type { GameFramework } from './GameFramework';

/** What the stage calls the player's choice. Where he has made none, the device's own quality counts. */
export const qualities = ['low', 'medium', 'high'];

/** By stages, what they had by themselves. */
const own = new WeakMap<Stage, string>();

/** Has the game drawn as well, and its music played as loudly, as the save says. Whatever else can be set is looked up where it counts. */
export function applySettings({ datMgr, soundMgr, stageRoot }: GameFramework): void {
  const stage = stageRoot.stage!;
  if (!own.has(stage)) own.set(stage, stage.quality);
  stage.quality = qualities[datMgr.opt_quality_setup] ?? own.get(stage)!;
  soundMgr.__applyVolume();
}
