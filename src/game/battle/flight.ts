import { draw } from '../chance';
import { Mortal } from './health';
import { chestOf } from './hits';

/** So near to the ground, in pixels, a fall ends. */
const LANDING = 30;
/** By how many pixels in a frame a fall gets faster with each frame. */
const GRAVITY = 0.32;

/** Whoever can be pushed back and thrown into the air, and falls. */
export abstract class Flyer extends Mortal {
  /** Pixels in a frame, and degrees. */
  _vx = 0;
  _vy = 0;
  _vr = 0;
  _is_flying = false;
  /** Never walks, and stands where it is whatever hits it. */
  _is_static = false;
  /** Only there to be read: `GRAVITY` counts. */
  _PARAM_GRAVITY = 0.3;
  /** What is left of a push after each frame. */
  _PARAM_FRICTION = 0.9;

  /** A unit that is placed above the ground falls down to it. */
  setPosition(x: number, y: number) {
    this.x = x;
    this.y = y;
    if (this._is_static || y >= this.bSys.bgMgr.getPointY(x)) return;
    this._is_flying = true;
    this.gotoAndPlay('fly');
  }

  protected knockUp() {
    this.gotoAndPlay('fly');
    this.y = chestOf(this);
    this._vx = 0;
    this._vy = -(8 + 4 * draw());
    this._vr = 40 * draw() - 20;
    this._is_flying = true;
  }

  /** One frame in the air. */
  protected fly() {
    const ground = this.bSys.bgMgr.getPointY(this.x);
    if (this.y > ground - LANDING && this._vy > 0) {
      this.y = ground;
      this.rotation = 0;
      this.gotoAndPlay(this.health > 0 ? 'fall' : 'dead');
      this._is_flying = false;
      this.playSoundEffect('falling_ground');
      return;
    }
    this._vx *= 0.98;
    this._vy += GRAVITY;
    this._vr *= 0.9;
    this.x += this._vx;
    this.y += this._vy;
    this.rotation += this._vr;
  }

  /** One frame of being pushed back. */
  protected slide() {
    if (this._is_static) return;
    this._vx *= this._PARAM_FRICTION;
    this.x += this._vx;
  }
}
