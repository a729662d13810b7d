import type { Stage } from '../../display/Stage';
import type { GameFramework } from './GameFramework';

/** What the stage calls the player's choice. Where he has made none, the device's own quality counts. */
const qualities = ['low', 'medium', 'high'];

/** By stages, what they had by themselves. */
const own = new WeakMap<Stage, string>();

/** Has everything drawn as well as the save says. Answers the place of that in the list. */
export function applyQuality({ datMgr, stageRoot }: GameFramework): int {
  const stage = stageRoot.stage!;
  if (!own.has(stage)) own.set(stage, stage.quality);
  stage.quality = qualities[datMgr.opt_quality_setup] ?? own.get(stage)!;
  return qualities.indexOf(stage.quality);
}
