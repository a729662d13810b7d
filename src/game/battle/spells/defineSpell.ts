import type { MovieClip as PublicMovieClip } from '../../../display/MovieClip';
import type { Sprite } from '../../../display/Sprite';
import type { Event } from '../../../events/Event';
import { gameClass } from '../../../kernel/class';
import { MovieClip } from '../../../swf/instance/MovieClip';
import { retire, workEachFrame } from '../../eachFrame';
import type { GameFramework } from '../../framework/GameFramework';
import { ATKDamageStat } from '../../tables/ATKDamageStat';
import { SPELLStat } from '../../tables/SPELLStat';
import type { BattleSystem } from '../BattleSystem';
import type { Character } from '../Character';
import { unitAt, unitsIn, type Choice } from '../hits';
import { load } from './spell';

/** As far beside somebody, in pixels, a spell is still meant for him: fingers are wide. */
const FINGER = 35;

/** A spell at work: a clip that does something on some of its frames, and goes when it ends. */
export interface SpellClip extends MovieClip {
  /** The area in which it works. */
  readonly hitBox: PublicMovieClip;
  mGF: GameFramework;
  bSys: BattleSystem;
  atkDamage: ATKDamageStat;
  /** The side that cast it. */
  type: string;
  /** Whom it was cast on. */
  meant: Character | undefined;
  destroy(): void;
}

/** A field that only one spell has, with its type as reflection names it, and what it starts from. */
type Own = readonly [type: 'int' | 'Number' | 'Boolean', value: number | boolean];

export interface SpellClass<S> {
  /** The frames on which it acts. */
  on: readonly int[];
  /** Whom it is for, and how many of those in its area it reaches at a time. */
  isFor?: Choice;
  most?: int;
  act(spell: SpellClip & S, units: readonly Character[]): void;
  own?: { readonly [K in keyof S]: Own };
  /** What is special about its start. */
  start?(spell: SpellClip & S, level: int, delay: int): void;
  /** Where it goes; without this it stands on the ground, below whom it was cast on until it acts. */
  move?(spell: SpellClip & S): void;
  /** Its clip goes round until the spell ends itself. */
  loops?: true;
  /** The types of the parameters of `init` from the side on, where they are others than the rest have. */
  parameters?: readonly string[];
}

/** Whoever was tapped gets it: he walks on while a spell begins. */
export function goAlong(spell: SpellClip): void {
  if (spell.meant && spell.meant.health > 0) spell.x = spell.meant.x;
}

/** Makes the class that the symbol of a spell extends, and registers it. The spell's row in the table has its name in small letters. */
export function defineSpell<S extends object>(name: string, row: SpellClass<S>): new () => SpellClip & S {
  const own: [string, Own][] = Object.entries(row.own ?? {});
  const { isFor, most = 99 } = row;

  const cls = class extends MovieClip {
    declare hitBox: PublicMovieClip;
    mGF!: GameFramework;
    dispCont!: Sprite;
    bSys!: BattleSystem;
    statSpell = new SPELLStat();
    atkDamage = new ATKDamageStat();
    type = 'ally';
    meant: Character | undefined;

    constructor() {
      super();
      for (const [field, [, value]] of own) (this as Record<string, unknown>)[field] = value;
    }

    destroy(): void {
      retire(this);
      this.dispCont = this.mGF = null!;
    }

    init(mGF: GameFramework, bSys: BattleSystem, side = 'ally', level: int = 1, x: int = 0, delay: int = 0): void {
      this.mGF = mGF;
      this.bSys = bSys;
      this.type = side;
      this.dispCont = mGF.contEFFECT;
      this.dispCont.addChild(this);
      this.x = x | 0;
      this.y = 0;
      this.meant = isFor && unitAt(mGF.contUNIT, side, this.x, FINGER, isFor);
      load(this.statSpell, name.toLowerCase(), level, this.atkDamage);
      this.gotoAndPlay(1);
      row.start?.(this as never, level, delay);
      workEachFrame(this);
    }

    frameHandle(event: Event): void {
      if (row.on.includes(this.currentFrame)) {
        const { contUNIT } = this.mGF;
        const units = isFor ? unitsIn(contUNIT, this.type, this.hitBox, isFor, this.meant) : [];
        row.act(this as never, units.slice(0, most));
      }
      if (row.move) row.move(this as never);
      else {
        if (this.currentFrame < row.on[0]!) goAlong(this);
        this.y = this.bSys.bgMgr.getPointY(this.x);
      }
      if (!row.loops && this.currentFrame === this.totalFrames) this.destroy();
    }
  };

  const fields = {
    hitBox: 'flash.display::MovieClip',
    mGF: 'Object',
    dispCont: 'Object',
    bSys: 'Object',
    statSpell: 'Object',
    atkDamage: 'Object',
    type: 'String',
    ...Object.fromEntries(own.map(([field, [type]]) => [field, type])),
  };
  const methods = {
    destroy: ['*'],
    init: ['*', '*', '*', ...(row.parameters ?? ['*', 'int?', 'int?'])],
    frameHandle: ['void', 'flash.events::Event'],
  };
  const hidden = [...Object.keys(fields).slice(1), 'frameHandle'];
  gameClass(cls, `Game.System.Spell::${name}`, {}, { fields, methods, hidden });
  return cls as never;
}
