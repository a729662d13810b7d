import type { MovieClip } from '../../display/MovieClip';
import type { GameFramework } from '../framework/GameFramework';
import { create } from '../symbols/create';
import type { SoundName } from '../tables/soundNames';
import { viewOf } from './BackgroundMgr';
import type { BattleSystem } from './BattleSystem';
import type { Character } from './Character';

/** The frame of the end at which something happens: first the leader's fall is seen, then it is told, then there are cheers. */
const NEWS = 14;
const CHEERS: Readonly<Record<int, SoundName>> = {
  20: 'voice_male_victory1',
  32: 'voice_girl_victory1',
  42: 'voice_male_victory2',
};
/** His side nods off after him: each one later, the farther he stands from him. */
const FIRST_NOD = 20;
const YAWN = 8;
/** From then on, every few frames, a paper lantern rises. The last ones are in the air when thorns close the scene, and practice goes on below them. */
const FIRST_LANTERN = 24;
const EACH_LANTERN = 5;
const LAST_LANTERN = 120;
/** The frame on which a grave that opens lets go of its lantern. */
const LIFTS_OFF = 76;

/**
 * The end of a battle, frame by frame from 1 on: everybody looks at the leader, who falls asleep, and all of his with him; the others are
 * happy.
 */
export function celebrate(mGF: GameFramework, bSys: BattleSystem, frame: int, isWon: boolean): void {
  const tired = sideOf(mGF, isWon ? 'enemy' : 'ally');
  const leader = tired.find(isBeaten) ?? tired.find(isLeader);
  if (frame === 1 && leader) viewOf(bSys.bgMgr).lookAt(leader.x);
  if (frame === NEWS)
    mGF.utilMgr.messagePop(isWon ? 'You have won. Good night!' : 'Your hero fell asleep. The battle is lost.');
  for (const unit of tired) if (frame >= FIRST_NOD + Math.abs(unit.x - (leader?.x ?? 0)) / YAWN) nodOff(unit);
  if (!isWon) return;
  if (CHEERS[frame]) mGF.soundMgr.playSoundEffect(CHEERS[frame]);
  if (frame < FIRST_LANTERN || frame > LAST_LANTERN || frame % EACH_LANTERN) return;
  // All over the screen, and never two beside each other.
  const x = 30 + ((frame * 53) % (mGF.screenWidth - 60)) - mGF.contSCROLL.x;
  release(mGF, bSys, x);
}

const isLeader = ({ chrClass }: Character): boolean => chrClass.isHero || chrClass.isBoss;
const isBeaten = (unit: Character): boolean => isLeader(unit) && unit.health <= 0;

function sideOf({ contUNIT }: GameFramework, side: string): Character[] {
  const units = Array.from({ length: contUNIT.numChildren }, (_, i) => contUNIT.getChildAt(i) as Character);
  return units.filter(({ type }) => type === side);
}

/** Whoever is in the middle of something ends that first. */
function nodOff(unit: Character): void {
  if (unit.currentLabel === 'standby' || unit.currentLabel === 'move') unit.gotoAndPlay('dead');
}

/** Lets a lantern go. Its empty grave lies on the land, behind everybody, and goes with it. */
function release({ contBG }: GameFramework, { bgMgr }: BattleSystem, x: number): void {
  const clip = contBG.addChild(create<MovieClip>('RIP'));
  clip.x = x;
  clip.y = bgMgr.getPointY(x);
  clip.scaleX = clip.scaleY = 1.5;
  clip.gotoAndPlay(LIFTS_OFF);
}
