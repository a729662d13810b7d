import type { GameFramework } from '../framework/GameFramework';
import { MARGIN } from './Camera';
import type { Character } from './Character';

/** For how many frames it stays where the foremost soldier fell: others are often close behind, and a spell may be meant for that place. */
const MOURNING = 48;
/** For how many frames a hero who was struck calls for help. */
const ALARM = 72;

/** Knows where the fight is, and whether the player's hero needs help elsewhere. */
export class Fight {
  /** The middle of the fight, on the field. */
  x = 0;
  /** He was struck lately, and stands out of sight: at the left end of the field. */
  isHeroCalling = false;
  private mourning: int = 0;
  private heroHealth = 0;
  private alarm: int = 0;

  constructor(private readonly mGF: GameFramework) {}

  /** One frame. */
  update(): void {
    const { contUNIT, areaWidth } = this.mGF;
    let target: number = areaWidth;
    this.isHeroCalling = false;
    for (let i = 0, { numChildren } = contUNIT; i < numChildren; i++) {
      const unit = contUNIT.getChildAt(i) as Character;
      if (unit.type === 'enemy' && unit.chrClass.isBoss && unit.health > 0) target = unit.x;
      if (unit.type === 'ally' && unit.chrClass.isHero) this.listenTo(unit);
    }
    const x = this.middle(target);
    // It only goes back when nobody has come forward for a while.
    this.mourning = x >= this.x ? MOURNING : this.mourning - 1;
    if (x >= this.x || this.mourning < 0) this.x = x;
  }

  private listenTo({ health, x }: Character): void {
    this.alarm = health < this.heroHealth ? ALARM : this.alarm - 1;
    this.heroHealth = health;
    this.isHeroCalling = this.alarm > 0 && x + this.mGF.contSCROLL.x < 0;
  }

  /**
   * It is where one of the player's has come nearest to the target or, without one, to the far end of the field. Where both have room on the
   * screen, both are shown.
   */
  private middle(target: number): number {
    const { contUNIT, screenWidth } = this.mGF;
    let front = 0;
    for (let i = 0, { numChildren } = contUNIT; i < numChildren; i++) {
      const { type, health, x } = contUNIT.getChildAt(i) as Character;
      if (type === 'ally' && health > 0 && Math.abs(target - x) < Math.abs(target - front)) front = x;
    }
    return Math.abs(target - front) < screenWidth - 2 * MARGIN ? (front + target) / 2 : front;
  }
}
