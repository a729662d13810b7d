/* oxlint-disable no-unused-private-class-members -- declared for those who build on it */
import { gameClass } from '../../kernel/class';
import type { Any } from '../recordTypes';
import type { GameFramework } from './GameFramework';

/** Texts that rise from units when they are hit, and the shaking of the ground. */
export class EffectManager {
  static {
    gameClass(this, 'Game.Manager::EffectManager');
  }

  private mGF: GameFramework;
  private shake_y: number = 0;

  constructor(mGF: Any<GameFramework>) {
    this.mGF = mGF;
  }

  shakeGroundEffect(amplitude: int = 20): void {}
  playTransition(): void {}
  setBloodSplat(a: int = 0, b: int = 0, c: number = 1): void {}
  setHitBloodSpurt(a: int = 0, b: int = 0, c: number = 0, d: number = 0, e: int = 4, f: number = 1): void {}
  setHitLightSpurt(a: int = 0, b: int = 0, c: number = 0, d: number = 0, e: int = 4, f: number = 1): void {}
  setBloodTrail(a: int = 0, b: int = 0, c: int = 2, d: number = 1): void {}
  setSmoke(a: int = 0, b: int = 0): void {}
  setBurn(a: int = 0, b: int = 0, c: int = 2): void {}
  setElectricShock(a: int = 0, b: int = 0, c: int = 0): void {}
  setHitText(x: int = 0, y: int = 0, text: string = ''): void {}
  setHitCritText(x: int = 0, y: int = 0, text: string = ''): void {}
  setHitHealText(x: int = 0, y: int = 0, text: string = ''): void {}
  setHitEffectText(x: int = 0, y: int = 0, text: string = ''): void {}
  createBuildEffect(a: int = 0, b: int = 0, c: number = 1): void {}
  destroyBuildEffect(a: int = 0, b: int = 0, c: number = 1): void {}
}
