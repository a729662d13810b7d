import type { Stage } from '../../display/Stage';
import type { GameFramework } from './GameFramework';

/** What the stage calls the player's choice. Where he has made none, the device's own quality counts. */
export const qualities = ['low', 'medium', 'high'];

/** The quality that each stage had before the game first set one. */
const own = new WeakMap<Stage, string>();

/** The save's quality and volume count from now on. Its other settings are looked up wherever they are needed. */
export function applySettings({ datMgr, soundMgr, stageRoot }: GameFramework): void {
  const stage = stageRoot.stage!;
  if (!own.has(stage)) own.set(stage, stage.quality);
  stage.quality = qualities[datMgr.opt_quality_setup] ?? own.get(stage)!;
  soundMgr.__applyVolume();
}
