import { draw } from '../../chance';
import { foesIn, friendsIn } from '../hits';
import type { Rip } from '../Rip';
import { defineSpell, type SpellClip } from './defineSpell';

/** Hits foes, but no heroes, and not more than so many at a time. */
const hurt =
  (most: int) =>
  ({ mGF, type, hitBox, atkDamage }: SpellClip): void => {
    const foes = foesIn(mGF.contUNIT, type, hitBox).filter(unit => !unit.chrClass.isHero);
    for (const unit of foes.slice(0, most)) unit.hitCalculate(atkDamage);
  };

/** Puts a state on foes, who may turn it down. */
const hex =
  (state: string, most: int = 99) =>
  ({ mGF, type, hitBox, atkDamage }: SpellClip): void => {
    for (const unit of foesIn(mGF.contUNIT, type, hitBox).slice(0, most))
      unit.hitEffect(state, 1, atkDamage.timerActive);
  };

const bless =
  (state: string) =>
  ({ mGF, type, hitBox, atkDamage }: SpellClip): void => {
    for (const unit of friendsIn(mGF.contUNIT, type, hitBox)) unit.hitEffect(state, 1, atkDamage.timerActive);
  };

export const Fire = defineSpell('Fire', { on: [13], act: hurt(5) });
export const Ice = defineSpell('Ice', { on: [15, 20, 25, 60, 78], act: hurt(3) });
export const Poison = defineSpell('Poison', { on: [16, 28, 40], act: hurt(3) });
export const Mini = defineSpell('Mini', { on: [30], act: hex('mini', 3) });
export const Slow = defineSpell('Slow', { on: [30], act: hex('slow') });
export const Stop = defineSpell('Stop', { on: [30], act: hex('stop') });
export const Haste = defineSpell('Haste', { on: [30], act: bless('haste') });
export const Rage = defineSpell('Rage', { on: [30], act: bless('rage') });
export const Shield = defineSpell('Shield', { on: [30], act: bless('shield') });
export const Regen = defineSpell('Regen', { on: [15], act: bless('regen') });

export const Giant = defineSpell('Giant', {
  on: [30],
  act({ mGF, type, hitBox, atkDamage }) {
    const unit = friendsIn(mGF.contUNIT, type, hitBox).find(friend => !friend.isGiant());
    unit?.hitEffect('giant', 1, atkDamage.timerActive);
  },
});

export const Heal = defineSpell('Heal', {
  on: [15, 20, 25],
  act({ mGF, type, hitBox, atkDamage: { power } }) {
    for (const unit of friendsIn(mGF.contUNIT, type, hitBox)) unit.hitHeal(power + power * draw() * 0.1);
  },
});

/** Wakes the oldest graves of the whole battlefield, whoever lies there. */
export const Resurrect = defineSpell<{ level: int }>('Resurrect', {
  own: { level: ['int', 1] },
  on: [15],
  start(spell, level) {
    spell.level = level;
  },
  act({ mGF, type, level }) {
    const graves = mGF.contUNITDEAD;
    const count = Math.min(graves.numChildren, level >= 3 ? 4 : level === 2 ? 3 : 2);
    for (let i = 0; i < count; i++) (graves.getChildAt(i) as Rip | null)?.resurrect(type);
  },
});

/** Falls faster and faster, and bursts on the ground. */
export const Meteor = defineSpell<{ fallSpeed: number }>('Meteor', {
  own: { fallSpeed: ['Number', 5] },
  on: [41],
  act: hurt(10),
  start(spell) {
    spell.y = -500;
  },
  move(spell) {
    if (spell.currentLabel !== 'shoot') return;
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
  act: hurt(3),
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
  act(spell) {
    if (isWandering(spell)) hurt(3)(spell);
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
