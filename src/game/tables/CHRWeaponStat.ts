import { gameClass } from '../../kernel/class';
import { elementName } from './elements';
import { items, kinds, type Kind } from './items';
import { unchanged } from './unchanged';
import * as families from './weapons';

function load(stat: CHRWeaponStat, { common, weapons }: families.Family, weapon: int): void {
  Object.assign(stat, common, weapons[weapon]);
}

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
    return elementName(this.element);
  }

  init(classId: int = 1, weapon: int = 1) {
    this.id = weapon;
    Object.assign(this, unchanged);
    this.addStun = 0.5;
    this.addCritical = 0.2;
    this.addFreeze = this.addFly = this.addPoison = 0;
    if (classId === 1) this.initSword(weapon);
    else if (classId === 2) this.initBow(weapon);
    else if (classId === 3) this.initStaff(weapon);
    else if (classId === 4) this.initGlove(weapon);
    else if (classId === 5) this.initSpear(weapon);
    else if (classId === 6) this.initGreatSword(weapon);
    else if (classId === 7) this.initThrow(weapon);
    else if (classId === 8) this.initGun(weapon);
    else if (classId >= 100 && classId <= 199) this.initUndeadATK(weapon);
    else if (classId >= 200 && classId <= 299) this.initTowerATK(weapon);
    else if (classId === 666) this.initBossATK(weapon);
    else if (classId >= 1000 && classId <= 1099) this.initHeroATK(weapon);
    else if (classId >= 2000 && classId <= 9999) this.initDummyATK(weapon);
  }

  /** Loads the weapon that an item is. */
  init2(item: int = 0) {
    const found = items.get(item);
    const { count, classId }: Kind = kinds[found?.kind ?? 'class'];
    if (found && classId && found.number <= count) this.init(classId, found.number);
  }

  private initSword(weapon: int = 1) {
    load(this, families.swords, weapon);
  }

  private initBow(weapon: int = 1) {
    load(this, families.bows, weapon);
  }

  private initStaff(weapon: int = 1) {
    load(this, families.staffs, weapon);
  }

  private initGlove(weapon: int = 1) {
    load(this, families.gloves, weapon);
  }

  private initSpear(weapon: int = 1) {
    load(this, families.spears, weapon);
  }

  private initGreatSword(weapon: int = 1) {
    load(this, families.greatSwords, weapon);
  }

  private initThrow(weapon: int = 1) {
    load(this, families.thrown, weapon);
  }

  private initGun(weapon: int = 1) {
    load(this, families.guns, weapon);
  }

  private initUndeadATK(weapon: int = 1) {
    load(this, families.undeadAttacks, weapon);
  }

  private initTowerATK(weapon: int = 1) {
    load(this, families.towerAttacks, weapon);
  }

  private initBossATK(weapon: int = 1) {
    load(this, families.bossAttack, weapon);
  }

  private initHeroATK(weapon: int = 1) {
    load(this, families.heroAttacks, weapon);
  }

  private initDummyATK(weapon: int = 1) {
    load(this, families.portalAttack, weapon);
  }
}
