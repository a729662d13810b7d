import type { DisplayObjectContainer } from '../../display/DisplayObjectContainer';
import { Event } from '../../events/Event';
import { gameClass } from '../../kernel/class';
import { listen } from '../listen';
import type { Any } from '../recordTypes';
import type { SymbolName } from '../symbols/contract';
import { create } from '../symbols/create';
import type { GameFramework } from './GameFramework';
import { PopDamageText } from './PopDamageText';

/** How close to each other two numbers can be read, how close two words, and how much higher the second one goes. */
const NUMBER = 34;
const WORD = 80;
const LINE = 19;

/** Texts that rise from units when they are hit, and the shaking of the ground. The other effects have nothing to show. */
export class EffectManager {
  static {
    gameClass(this, 'Game.Manager::EffectManager');
  }

  private mGF: GameFramework;
  /** How far the ground is off its place; 0 when it rests. */
  private shake_y: number = 0;

  constructor(mGF: Any<GameFramework>) {
    this.mGF = mGF;
    listen(mGF.contSCROLLS, Event.ENTER_FRAME, this, this['shakeHandle']);
  }

  /** `amplitude` in pixels. */
  shakeGroundEffect(amplitude: int = 20): void {
    this.shake_y = amplitude | 0;
  }

  playTransition(): void {}
  setBloodSplat(x: int = 0, y: int = 0, scale: number = 1): void {}
  setHitBloodSpurt(x: int = 0, y: int = 0, dx: number = 0, dy: number = 0, count: int = 4, scale: number = 1): void {}
  setHitLightSpurt(x: int = 0, y: int = 0, dx: number = 0, dy: number = 0, count: int = 4, scale: number = 1): void {}
  setBloodTrail(x: int = 0, y: int = 0, count: int = 2, scale: number = 1): void {}
  setSmoke(x: int = 0, y: int = 0): void {}
  setBurn(x: int = 0, y: int = 0, count: int = 2): void {}
  setElectricShock(x: int = 0, y: int = 0, kind: int = 0): void {}

  /** The place is one on the battlefield. */
  setHitText(x: int = 0, y: int = 0, text: string = ''): void {
    this.pop('damage_info_mc', x, y, text);
  }

  setHitCritText(x: int = 0, y: int = 0, text: string = ''): void {
    this.pop('damage_info_crit_mc', x, y, text);
  }

  setHitHealText(x: int = 0, y: int = 0, text: string = ''): void {
    this.pop('damage_info_heal_mc', x, y, text);
  }

  setHitEffectText(x: int = 0, y: int = 0, text: string = ''): void {
    this.pop('damage_info_effect_mc', x, y, text);
  }

  private pop(symbol: SymbolName, x: int, y: int, text: string): void {
    const free = freeHeight(this.mGF.contEFFECT, x | 0, y | 0, text);
    if (free !== null) create<PopDamageText>(symbol).initialise(this.mGF, x | 0, free, text);
  }

  createBuildEffect(x: int = 0, y: int = 0, scale: number = 1): void {}
  destroyBuildEffect(x: int = 0, y: int = 0, scale: number = 1): void {}

  private shakeHandle(event: Event): void {
    if (!this.shake_y) return;
    this.shake_y *= -0.9;
    this.mGF.contSCROLLS.y = this.shake_y;
    if (Math.abs(this.shake_y) < 1) this.shake_y = 0;
  }
}

const isWord = (text: string): boolean => /[a-z]/.test(text);

/**
 * The height at which a text can be read among those that rise already. Null where the same word is there: of a group that a spell has
 * reached, one says it for all.
 */
function freeHeight(layer: DisplayObjectContainer, x: int, y: int, text: string): int | null {
  const width = isWord(text) ? WORD : NUMBER;
  for (let i = 0, { numChildren } = layer; i < numChildren; i++) {
    const other = layer.getChildAt(i);
    if (!(other instanceof PopDamageText) || Math.abs(other.x - x) > width || Math.abs(other.y - y) >= LINE) continue;
    if (isWord(text) && other.val.text === text) return null;
    y = (other.y - LINE) | 0;
  }
  return y;
}
