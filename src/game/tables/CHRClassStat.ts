import { gameClass } from '../../kernel/class';
import { classes } from './classes';
import { items } from './items';
import { unchanged } from './unchanged';

/** One row of the table of classes: what a unit is, and how it fights. */
export class CHRClassStat {
  static {
    gameClass(this, 'Game.System.StatDef::CHRClassStat');
  }

  id: int = 0;
  name = '';
  desc = '';
  health: int = 100;
  power: int = 0;
  melee = 0;
  slash = 0;
  pierce = 0;
  fire = 0;
  ice = 0;
  thunder = 0;
  speed = 1;
  /** The frame of the unit's clip on which its blow lands. */
  hitFrame: int = 80;
  /** Empty for a blow by hand. */
  hitCustom = '';
  /** Seconds of rest after an action, and up to one more. */
  hitActionDelay = 2;
  isIgnorehit = false;
  isHero = false;
  isSoldier = false;
  isBoss = false;
  isUndead = false;
  isTower = false;
  isPortal = false;
  costMana: int = 0;
  costPrice: int = 0;
  CLIP_FRAME_ID: int = 0;

  constructor(id: int = 1) {
    this.init(id);
  }

  init(id: int = 1) {
    this.id = id;
    this.isIgnorehit = this.isHero = this.isSoldier = this.isBoss = this.isTower = this.isPortal = false;
    this.hitCustom = '';
    Object.assign(this, unchanged, classes[id]);
    if (this.isSoldier) this.CLIP_FRAME_ID = id;
  }

  /** Loads the class that an item unlocks. */
  init2(item: int = 0) {
    const { kind, number } = items.get(item) ?? {};
    if (kind === 'class') this.init(number);
  }
}
