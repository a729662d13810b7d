import { gameClass } from '../../kernel/class';

/** One row of the tables of weapons. */
export class CHRWeaponStat {
  static {
    gameClass(this, 'Game.System.StatDef::CHRWeaponStat');
  }

  id: int = 0;
  name = '';
  desc = '';
  health: int = 0;
  power: int = 0;
  melee = 0;
  slash = 0;
  pierce = 0;
  fire = 0;
  ice = 0;
  thunder = 0;
  speed = 0;
  element: int = 0;
  addStun = 0.5;
  addCritical = 0.2;
  addFreeze = 0;
  addFly = 0;
  addPoison = 0;
  addDrain = 0;
  addMini = 0;
  addSlow = 0;
  addStop = 0;
  costMana: int = 0;
  costPrice: int = 0;
  soundSwing = '';
  soundHit = '';
  CLIP_FRAME_ID: int = 0;

  constructor(classId: int = 1, weapon: int = 1) {
    this.init(classId, weapon);
  }

  getElementName(): string {
    return 'void';
  }

  init(classId: int = 1, weapon: int = 1) {}

  init2(item: int = 0) {}
}
