import type { MovieClip } from '../../display/MovieClip';
import type { GameFramework } from '../framework/GameFramework';
import { create } from '../symbols/create';
import { viewOf } from './BackgroundMgr';
import type { BattleSystem } from './BattleSystem';
import type { Character } from './Character';

/** The frame of the end at which something happens: first the fall is seen, then the tent is put up, then there are cheers. */
const TENT = 14;
const CHEERS: Readonly<Record<int, string>> = { 20: 'male_victory1', 32: 'girl_victory1', 42: 'male_victory2' };
/** From then on, every few frames, a paper lantern rises. */
const FIRST_LANTERN = 24;
const EACH_LANTERN = 5;
const LAST_LANTERN = 90;
/** The frame on which a grave that opens lets go of its lantern. */
const LIFTS_OFF = 76;
/** A leader's tent is so many times as large as a soldier's. */
const LARGE = 2.6;

/** The end of a battle, frame by frame from 1 on: everybody looks at the leader who fell, and the player's soldiers are happy if it wasn't theirs. */
export function celebrate(mGF: GameFramework, bSys: BattleSystem, frame: int, isWon: boolean): void {
  const fallen = fallenLeader(mGF, isWon ? 'enemy' : 'ally');
  if (frame === 1 && fallen) viewOf(bSys.bgMgr).lookAt(fallen.x);
  if (frame === TENT)
    mGF.utilMgr.messagePop(isWon ? 'You have won. Good night!' : 'Your hero fell asleep. The battle is lost.');
  if (!isWon) return;
  if (frame === TENT) {
    if (fallen) put(mGF, fallen.x, fallen.y, LARGE).gotoAndPlay(1);
    mGF.effectMgr.shakeGroundEffect(8);
  }
  if (CHEERS[frame]) mGF.soundMgr.playSoundEffect(`voice_${CHEERS[frame]}`);
  if (frame < FIRST_LANTERN || frame > LAST_LANTERN || frame % EACH_LANTERN) return;
  // All over the screen, and never two beside each other.
  const x = 30 + ((frame * 53) % (mGF.screenWidth - 60)) - mGF.contSCROLL.x;
  put(mGF, x, bSys.bgMgr.getPointY(x), 1.5).gotoAndPlay(LIFTS_OFF);
}

/** Graves that nobody lies in: the tents and lanterns of the battlefield. They go with its effects. */
function put({ contEFFECT }: GameFramework, x: number, y: number, scale: number): MovieClip {
  const clip = contEFFECT.addChild(create<MovieClip>('RIP'));
  clip.x = x;
  clip.y = y;
  clip.scaleX = clip.scaleY = scale;
  return clip;
}

function fallenLeader({ contUNIT }: GameFramework, side: string): Character | undefined {
  for (let i = 0, { numChildren } = contUNIT; i < numChildren; i++) {
    const unit = contUNIT.getChildAt(i) as Character;
    if (unit.type === side && unit.health <= 0 && (unit.chrClass.isHero || unit.chrClass.isBoss)) return unit;
  }
  return undefined;
}
