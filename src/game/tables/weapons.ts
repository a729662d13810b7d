import type { CHRWeaponStat } from './CHRWeaponStat';
import { elements, type Element } from './elements';
import { itemOf, type ItemKind } from './items';

type Row = Partial<CHRWeaponStat>;
type Weapon = readonly [name: string, power: int, element: Element, more?: Row];

/** What the weapons of one kind have in common, and each of them by its number. */
export interface Family {
  common: Row;
  weapons: Readonly<Record<int, Row | undefined>>;
}

/** What the player's weapons cost by their level, from 1 on. Those above the last cost as much as that, unless their rows say otherwise. */
const price = [
  { costMana: 0, costPrice: 1000 },
  { costMana: 1, costPrice: 2000 },
  { costMana: 2, costPrice: 3000 },
  { costMana: 4, costPrice: 5000 },
  { costMana: 5, costPrice: 7500 },
  { costMana: 6, costPrice: 9000 },
  { costMana: 7, costPrice: 12000 },
  { costMana: 8, costPrice: 15000 },
  { costMana: 10, costPrice: 50000 },
  { costMana: 12, costPrice: 70000 },
  { costMana: 15, costPrice: 90000 },
  { costMana: 20, costPrice: 450000 },
];

/** Weapons of soldiers, which are items. */
const armoury = (kind: ItemKind, common: Row, ...rows: Weapon[]): Family => ({
  common,
  weapons: Object.fromEntries(
    rows.map(([name, power, element, more], i) => [
      i + 1,
      {
        name,
        power,
        element: elements.indexOf(element),
        ...price[Math.min(i, price.length - 1)],
        CLIP_FRAME_ID: itemOf(kind, i + 1),
        ...more,
      },
    ]),
  ),
});

/** Attacks that nobody can buy, from their first number on. */
const attacks = (first: int, common: Row, ...rows: Weapon[]): Family => ({
  common,
  weapons: Object.fromEntries(
    rows.map(([name, power, element], i) => [first + i, { name, power, element: elements.indexOf(element) }]),
  ),
});

const critical = { addCritical: 0.5, desc: 'Effect: Crit Up' };
const stun = { addStun: 1, desc: 'Effect: Stun Up' };
const drain = { addDrain: 1, desc: 'Effect: Drain' };
const freeze = { addFreeze: 0.5, desc: 'Effect: Freeze' };
const stop = { addStop: 0.5, desc: 'Effect: Stop' };
const gas: Row = { addPoison: 0.5, desc: 'Effect: Poison', soundHit: 'explode_gas' };
const blast: Row = { soundHit: 'explode_tnt' };
const fromAfar = { addStun: 0.3, addCritical: 0.1 };

export const swords = armoury(
  'sword',
  { soundSwing: 'swing_sword', soundHit: 'hit_sword' },
  ['Wooden Sword', 25, 'slash', { soundHit: 'hit_sword_wood' }],
  ['Iron Sword', 30, 'slash'],
  ['Bloody Axe', 50, 'slash'],
  ['Gun Blade', 75, 'slash'],
  ['Giant Axe', 90, 'slash', critical],
  ['Chain Saw', 110, 'slash'],
  ['Light Saber Z', 120, 'pierce', { ...drain, soundSwing: 'swing_lightsaber' }],
  ['Smasher', 150, 'melee'],
  ['Thunder Sword', 170, 'thunder'],
  ['Crusader Sword', 230, 'slash'],
  ['Mythical Sword', 265, 'slash'],
  ['Hell Breaker', 666, 'slash', { ...stun, soundHit: 'hit_sword2' }],
);

export const greatSwords = armoury(
  'greatSword',
  { soundSwing: 'swing_sword2', soundHit: 'hit_sword2' },
  ['Long Sword', 50, 'slash'],
  ['Poison Sword', 60, 'slash', { addPoison: 0.5, desc: 'Effect: poison' }],
  ['Katana', 90, 'slash'],
  ['Flamberge', 120, 'fire'],
  ['Dragon Sword', 150, 'slash'],
  ['Heavy Metal', 160, 'melee', critical],
  ['Keris', 195, 'thunder'],
  ['Ragnarok', 200, 'fire'],
  ['Sword Fish', 225, 'pierce', { addPoison: 1, desc: 'Effect: poison' }],
  ['Templar Sword', 250, 'slash'],
  ['Caladbolg', 290, 'slash'],
  ["Evil Dragon's Jaw", 950, 'slash', drain],
);

export const spears = armoury(
  'spear',
  { soundSwing: 'swing_spear', soundHit: 'hit_spear' },
  ['Soldier Spear', 35, 'pierce'],
  ['Iron Pike', 50, 'pierce'],
  ['Glaive', 60, 'pierce'],
  ['Guan Dao', 70, 'slash'],
  ['Tepoztopilli', 85, 'pierce'],
  ['Bardiche', 100, 'ice'],
  ['Cross Spear', 135, 'pierce', stun],
  ['Trident', 165, 'thunder'],
  ['Mighty Lance', 190, 'pierce'],
  ['Mythical Spear', 245, 'pierce'],
  ['Crystal Spear', 280, 'ice', freeze],
  ['Drill Arm', 450, 'pierce', critical],
);

export const bows = armoury(
  'bow',
  { ...fromAfar, soundSwing: 'shoot_arrow', soundHit: 'hit_arrow' },
  ['Purple Bow', 10, 'pierce'],
  ['Green Bow', 15, 'pierce'],
  ['Snake Bow', 30, 'fire'],
  ['Ancient Bow', 35, 'pierce'],
  ['Octopus Bow', 42, 'fire'],
  ['Thunder Bolt', 60, 'thunder'],
  ['Bone Bow', 90, 'pierce'],
  ['Sylvian Bow', 120, 'ice', freeze],
  ['Machine Bow', 132, 'melee'],
  ['Razor Claw', 165, 'pierce'],
  ['Cupid Bow', 205, 'pierce', { addStop: 0.5, desc: 'Effect: Slow' }],
  ['Grand Stinger', 300, 'pierce', stop],
);

export const staffs = armoury(
  'staff',
  { ...fromAfar, soundSwing: 'swing_staff', soundHit: 'hit_spell' },
  ['Wood Staff', 20, 'ice'],
  ['Cursed Staff', 35, 'fire'],
  ['Moon Staff', 50, 'slash'],
  ['Crown Staff', 70, 'thunder'],
  ['Star Rod', 75, 'melee'],
  ['Eagle Staff', 95, 'thunder'],
  ['Beholder Staff', 125, 'pierce', stop],
  ['Skull Staff', 165, 'fire'],
  ['Orb Staff', 180, 'melee'],
  ['Crystal Staff', 210, 'ice', freeze],
  ['Fire Dragon Staff', 235, 'fire'],
  ['Lollipop', 100, 'thunder', { addMini: 0.5, desc: 'Effect: Mini' }],
);

export const gloves = armoury(
  'glove',
  { soundSwing: 'swing_punch', soundHit: 'hit_punch' },
  ['Cestus', 40, 'melee'],
  ['Spiked Knuckles', 55, 'pierce'],
  ['Iron Gauntlet', 70, 'melee'],
  ['Sweeper', 90, 'slash', { costPrice: 7500 }],
  ['Metal Fist', 100, 'melee', { costPrice: 5000 }],
  ['Ripper', 120, 'pierce'],
  ['Slicer', 140, 'slash', drain],
  ['Champion Glove', 175, 'melee', critical],
  ['Gold Hand', 200, 'melee'],
  ['Dragon Claw', 260, 'fire'],
  ['Devil Fist', 295, 'melee'],
  ["Cat's Paw", 277, 'melee', { addCritical: 1, desc: 'Effect: Crit 100%' }],
);

export const guns = armoury(
  'gun',
  { soundSwing: 'shoot_gun', soundHit: 'hit_gun' },
  ['Pistol', 25, 'pierce'],
  ['Uzi', 30, 'pierce'],
  ['Magnum', 45, 'fire'],
  ['Sawed-off Shotgun', 65, 'pierce', { soundSwing: 'shoot_shotgun' }],
  ['Pulse Gun', 80, 'thunder', { soundSwing: 'shoot_beam' }],
  ['Power Sniper', 110, 'pierce'],
  ['Kalashnikov', 155, 'pierce'],
  ['Assault Rifle', 175, 'pierce'],
  ['Super Shotgun', 215, 'pierce', { soundSwing: 'shoot_shotgun' }],
  ['Machine Gun', 220, 'pierce', { soundSwing: 'shoot_machinegun' }],
  ['Beam Rifle', 250, 'pierce', { soundSwing: 'shoot_beam' }],
  ['Martian Ray', 195, 'pierce', { ...freeze, soundSwing: 'shoot_beam' }],
);

export const thrown = armoury(
  'thrown',
  { soundSwing: 'shoot_throw', soundHit: 'hit_stone' },
  ['Egg', 5, 'melee', { costPrice: 2000 }],
  ['Pot', 30, 'melee', { costPrice: 3000 }],
  ['Grenade', 65, 'ice', { ...blast, addFly: 0.4, costMana: 4, costPrice: 5000 }],
  ['Radio', 50, 'melee', { costMana: 2, costPrice: 7500 }],
  ['Poison Tube', 60, 'void', { ...gas, costPrice: 9000 }],
  ['TNT', 135, 'ice', { ...blast, addFly: 0.6, costMana: 8, costPrice: 12000 }],
  ['Skunk', 100, 'melee', { ...gas, costPrice: 15000 }],
  ['Rock', 130, 'melee', { costMana: 10, costPrice: 18000 }],
  ['Dynamite', 175, 'ice', { ...blast, addFly: 0.8, costMana: 12 }],
  ['Melon', 205, 'melee', gas],
  ['TV', 230, 'melee'],
  ['Atomic Bomb', 500, 'ice', { addFly: 1, soundHit: 'explode_nuclear' }],
);

export const undeadAttacks = attacks(
  100,
  { soundSwing: 'swing_punch', soundHit: 'hit_punch' },
  ['none', 0, 'melee'],
  ['ATK Zombie', 20, 'melee'],
  ['ATK Skeleton', 50, 'melee'],
  ['ATK Ghost', 80, 'void'],
);

export const towerAttacks = attacks(
  200,
  { soundSwing: 'shoot_tower', soundHit: 'hit_arrow' },
  ['none', 0, 'melee'],
  ['ATK Bird Tower Arrow', 30, 'pierce'],
  ['ATK Snake Bolt', 70, 'thunder'],
  ['ATK Monkey Fire Blast', 100, 'fire'],
);

export const heroAttacks = attacks(
  1000,
  { soundSwing: 'swing_punch', soundHit: 'hit_punch' },
  ['ATK lv0', 0, 'melee'],
  ['ATK lv1', 50, 'melee'],
  ['ATK lv2', 100, 'melee'],
  ['ATK lv3', 200, 'void'],
);

// These have one attack, whatever its number.
export const bossAttack: Family = {
  common: { soundSwing: 'falling_ground', soundHit: 'explode_nuclear', name: 'none', power: 100, element: 1 },
  weapons: {},
};
export const portalAttack: Family = {
  common: { soundSwing: 'shoot_tower', soundHit: 'hit_arrow', name: 'dummy', power: 0, element: 0 },
  weapons: {},
};
