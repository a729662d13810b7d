import { gameClass } from '../../kernel/class';
import { madeMethods } from '../madeMethods';
import type { Text } from '../recordTypes';
import { elementName } from './elements';
import { items, kinds, type Kind } from './items';
import type { SoundName } from './soundNames';
import { unchanged } from './unchanged';
import * as families from './weapons';

/** The methods that load a weapon, with its family, and the classes that carry such, from one number to another. */
const loaders = {
  initSword: [families.swords, 1, 1],
  initBow: [families.bows, 2, 2],
  initStaff: [families.staffs, 3, 3],
  initGlove: [families.gloves, 4, 4],
  initSpear: [families.spears, 5, 5],
  initGreatSword: [families.greatSwords, 6, 6],
  initThrow: [families.thrown, 7, 7],
  initGun: [families.guns, 8, 8],
  initUndeadATK: [families.undeadAttacks, 100, 199],
  initTowerATK: [families.towerAttacks, 200, 299],
  initBossATK: [families.bossAttack, 666, 666],
  initHeroATK: [families.heroAttacks, 1000, 1099],
  initDummyATK: [families.portalAttack, 2000, 9999],
} satisfies Record<string, [families.Family, first: int, last: int]>;
const loaderNames = Object.keys(loaders) as (keyof typeof loaders)[];

const Loaders: new () => Record<keyof typeof loaders, (weapon?: int) => void> = madeMethods(
  loaderNames,
  name => {
    const [{ common, weapons }] = loaders[name];
    return (stat, weapon = 1) => Object.assign(stat, common, weapons[weapon]);
  },
  ['*', 'int?'],
);

/** One row of the tables of weapons. */
export class CHRWeaponStat extends Loaders {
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
  soundSwing: Text<SoundName | ''> = '';
  soundHit: Text<SoundName | ''> = '';
  CLIP_FRAME_ID: int = 0;

  constructor(classId: int = 1, weapon: int = 1) {
    super();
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
    const loader = loaderNames.find(name => classId >= loaders[name][1] && classId <= loaders[name][2]);
    if (loader) this[loader](weapon);
  }

  /** Loads the weapon that an item is. */
  init2(item: int = 0) {
    const { kind = 'class', number, isDrawn } = items.get(item) ?? {};
    const { classId }: Kind = kinds[kind];
    if (classId && isDrawn) this.init(classId, number);
  }
}
