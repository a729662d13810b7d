import { draw } from '../../chance';
import type { Character } from '../Character';
import { flash } from '../flash';
import { isFoe, isFriend, type Choice } from '../hits';
import type { Rip } from '../Rip';
import { defineSpell, goAlong, type SpellClip } from './defineSpell';

/** Damage spares heroes. */
const isPrey: Choice = (unit, side) => isFoe(unit, side) && !unit.chrClass.isHero;
/** Heroes, towers and portals stay what they are: no state is lost on them. */
const isWalkingFoe: Choice = (unit, side) => isFoe(unit, side) && !unit._is_static;
const isSoldier: Choice = (unit, side) => isFriend(unit, side) && !unit._is_static;

function hurt({ atkDamage }: SpellClip, units: readonly Character[]): void {
  for (const unit of units) unit.hitCalculate(atkDamage);
}

/** The same with a light that fills much of the screen. */
function strikeBrightly(spell: SpellClip, units: readonly Character[]): void {
  flash(spell);
  hurt(spell, units);
}

/** Puts a state on all of them. Foes may turn it down. */
const put =
  (state: string) =>
  ({ atkDamage }: SpellClip, units: readonly Character[]): void => {
    for (const unit of units) unit.hitEffect(state, 1, atkDamage.timerActive);
  };

export const Fire = defineSpell('Fire', { on: [13], isFor: isPrey, most: 5, act: hurt });
export const Ice = defineSpell('Ice', { on: [15, 20, 25, 60, 78], isFor: isPrey, most: 3, act: hurt });
export const Poison = defineSpell('Poison', { on: [16, 28, 40], isFor: isPrey, most: 3, act: hurt });
export const Mini = defineSpell('Mini', { on: [30], isFor: isWalkingFoe, most: 3, act: put('mini') });
export const Slow = defineSpell('Slow', { on: [30], isFor: isWalkingFoe, act: put('slow') });
export const Stop = defineSpell('Stop', { on: [30], isFor: isWalkingFoe, act: put('stop') });
export const Haste = defineSpell('Haste', { on: [30], isFor: isSoldier, act: put('haste') });
export const Rage = defineSpell('Rage', { on: [30], isFor: isSoldier, act: put('rage') });
export const Shield = defineSpell('Shield', { on: [30], isFor: isSoldier, act: put('shield') });
export const Regen = defineSpell('Regen', { on: [15], isFor: isSoldier, act: put('regen') });

export const Giant = defineSpell('Giant', {
  on: [30],
  isFor: (unit, side) => isSoldier(unit, side) && !unit.isGiant(),
  most: 1,
  act: put('giant'),
});

export const Heal = defineSpell('Heal', {
  on: [15, 20, 25],
  isFor: isFriend,
  act({ atkDamage: { power } }, units) {
    for (const unit of units) unit.hitHeal(power + power * draw() * 0.1);
  },
});

/** How many sleepers a level of the resurrection wakes. */
export const wokenAt = (level: int): int => Math.min(Math.max(level, 1), 3) + 1;

/** Wakes the oldest graves of the whole battlefield, whoever lies there. */
export const Resurrect = defineSpell<{ level: int }>('Resurrect', {
  own: { level: ['int', 1] },
  on: [15],
  start(spell, level) {
    spell.level = level;
  },
  act({ mGF, type, level }) {
    const graves = mGF.contUNITDEAD;
    let left = wokenAt(level);
    for (let i = 0; i < graves.numChildren && left; i++) if ((graves.getChildAt(i) as Rip).resurrect(type)) left--;
  },
});

/** Falls faster and faster, and bursts on the ground. */
export const Meteor = defineSpell<{ fallSpeed: number }>('Meteor', {
  own: { fallSpeed: ['Number', 5] },
  on: [41],
  isFor: isPrey,
  most: 10,
  act: strikeBrightly,
  start(spell) {
    spell.y = -500;
  },
  move(spell) {
    if (spell.currentLabel !== 'shoot') return;
    goAlong(spell);
    spell.y += spell.fallSpeed;
    spell.fallSpeed *= 1.05;
    const ground = spell.bSys.bgMgr.getPointY(spell.x);
    if (spell.y <= ground) return;
    spell.y = ground;
    spell.gotoAndPlay('explode');
    spell.mGF.soundMgr.playSoundEffect('explode_nuclear');
  },
});

/** One bolt, from the sky down; it may keep the foe waiting. */
export const Thunder = defineSpell<{ timeDelay: int; startPlay: boolean }>('Thunder', {
  own: { timeDelay: ['int', 0], startPlay: ['Boolean', false] },
  parameters: ['*', 'int?', 'int?', 'int?'],
  on: [5],
  isFor: isPrey,
  most: 3,
  act: strikeBrightly,
  start(spell, level, delay) {
    spell.timeDelay = delay;
    spell.stop();
  },
  move(spell) {
    spell.timeDelay = Math.max(spell.timeDelay - 1, 0);
    if (spell.timeDelay || spell.startPlay) return;
    spell.startPlay = true;
    spell.gotoAndPlay(1);
  },
});

/** Widens, wanders towards the foe while it turns, and narrows away. */
export const Tornado = defineSpell<{ vx: number; lifeSpan: int }>('Tornado', {
  own: { vx: ['Number', 0], lifeSpan: ['int', 120] },
  parameters: ['String?', 'int?', 'int?'],
  on: [1, 7],
  loops: true,
  isFor: isPrey,
  most: 3,
  act(spell, units) {
    if (isWandering(spell)) hurt(spell, units);
  },
  start(spell) {
    spell.y = spell.bSys.bgMgr.getPointY(spell.x);
    spell.scaleX = 0;
    spell.vx = spell.type === 'ally' ? 5 : -5;
  },
  move(spell) {
    if (isWandering(spell)) {
      spell.x += spell.vx;
      spell.y = spell.bSys.bgMgr.getPointY(spell.x);
      spell.vx *= 0.98;
    }
    spell.lifeSpan = Math.max(spell.lifeSpan - 1, 0);
    if (spell.lifeSpan) spell.scaleX = Math.min(spell.scaleX + 0.1, 1);
    else {
      spell.scaleX = Math.max(spell.scaleX - 0.1, 0);
      if (!spell.scaleX) spell.destroy();
    }
  },
});

const isWandering = ({ lifeSpan, scaleX }: { lifeSpan: int; scaleX: number }): boolean => lifeSpan > 0 && scaleX >= 1;
