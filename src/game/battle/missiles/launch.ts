import type { DisplayObject } from '../../../display/DisplayObject';
import type { Sprite } from '../../../display/Sprite';
import { workEachFrame } from '../../eachFrame';
import type { GameFramework } from '../../framework/GameFramework';
import type { BattleSystem } from '../BattleSystem';

/** Below the screen. */
export const BOTTOM = 525;

const DEGREES = 180 / Math.PI;

/** How a missile flies off that leaves a point for another one. */
export function flight(x: int, y: int, targetX: int, targetY: int, speed: number): { vx: number; vy: number } {
  const angle = Math.atan2(targetY - y, targetX - x);
  return { vx: Math.cos(angle) * speed, vy: Math.sin(angle) * speed };
}

/** What a missile has left of its speed after the longest flight, some 60 frames. What is aimed farther falls short. */
const LEFT = 0.3;

/** How many frames a missile takes for a way that it begins with this speed, of which it keeps only a part in each frame. */
export const framesFor = (way: number, speed: number, kept: number): number =>
  Math.log(Math.max(1 - ((1 - kept) * way) / speed, LEFT)) / Math.log(kept);

/** Turns a missile the way that it flies. */
export function pointAlong(missile: DisplayObject, vx: number, vy: number): void {
  missile.rotation = Math.atan2(vy, vx) * DEGREES;
}

export function launch(missile: DisplayObject, layer: Sprite, x: int, y: int, scale: number): void {
  layer.addChild(missile);
  missile.x = x;
  missile.y = y;
  missile.scaleX = missile.scaleY = scale;
  workEachFrame(missile);
}

/** Whether a missile has hit the ground. */
export const isGrounded = ({ x, y }: DisplayObject, { bgMgr }: BattleSystem): boolean => y > bgMgr.getPointY(x);

/** Whether a missile has left the battlefield upwards or sideways. */
export const isGone = ({ x, y }: DisplayObject, { areaWidth }: GameFramework): boolean =>
  y < 0 || x > areaWidth || x < 0;
