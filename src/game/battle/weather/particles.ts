/** What falls from the sky. It stays on the screen while the battlefield scrolls. */
import type { Sprite as PublicSprite } from '../../../display/Sprite';
import type { Event } from '../../../events/Event';
import { gameClass } from '../../../kernel/class';
import { Sprite } from '../../../swf/instance/Sprite';
import { draw } from '../../chance';
import { retire, workEachFrame } from '../../eachFrame';
import type { GameFramework } from '../../framework/GameFramework';
import type { BackgroundMgr } from '../BackgroundMgr';

/** A drop or a flake, from `create<Particle>('rain_drop_mc')`. It is gone when it reaches the ground below it. */
export interface Particle extends Sprite {
  initialise(mGF: GameFramework, bgMgr: BackgroundMgr, x?: int, y?: int): void;
  destroy(): void;
}

type Falling<Own extends string> = Sprite & Record<'rad' | 'vy' | Own, number>;

/** `own` names the field that only this kind has. */
function defineParticle<Own extends string>(
  name: string,
  own: Own,
  { begin, fall }: Record<'begin' | 'fall', (particle: Falling<Own>) => void>,
): void {
  const cls = class extends Sprite {
    mGF!: GameFramework;
    dispCont!: PublicSprite;
    bgMgr!: BackgroundMgr;
    lifeSpan: int = 120;
    rad = 0;
    vy = 0;

    destroy(): void {
      retire(this);
      this.dispCont = this.bgMgr = this.mGF = null!;
    }

    initialise(mGF: GameFramework, bgMgr: BackgroundMgr, x: int = 0, y: int = 0): void {
      this.mGF = mGF;
      this.bgMgr = bgMgr;
      this.dispCont = mGF.contFILTER;
      this.dispCont.addChild(this);
      this.x = x;
      this.y = y;
      begin(this as never);
      workEachFrame(this);
    }

    frameHandle(event: Event): void {
      if (this.y > this.bgMgr.getPointY(this.x - this.mGF.contSCROLL.x)) return this.destroy();
      fall(this as never);
      if (--this.lifeSpan <= 0) this.destroy();
    }
  };
  const fields = {
    mGF: 'Object',
    dispCont: 'Object',
    bgMgr: 'Object',
    lifeSpan: 'int',
    rad: 'Number',
    [own]: 'Number',
    vy: 'Number',
  };
  const methods = {
    destroy: ['*'],
    initialise: ['*', '*', '*', 'int?', 'int?'],
    frameHandle: ['void', 'flash.events::Event'],
  };
  const hidden = [...Object.keys(fields), 'frameHandle'];
  gameClass(cls, `Game.System.Background::${name}`, {}, { fields, methods, hidden });
}

defineParticle('RainParticle', 'vx', {
  begin(drop) {
    drop.scaleX = drop.scaleY = Math.round(10 * (0.8 * draw() + 0.3)) / 10;
    drop.vx = -5;
    drop.vy = 50;
  },
  fall(drop) {
    drop.x += drop.vx;
    drop.y += draw() * drop.vy;
  },
});

/** It sways: `k` is how far it turns each frame, in degrees. */
defineParticle('SnowParticle', 'k', {
  begin(flake) {
    flake.scaleX = flake.scaleY = 0.5 + draw();
    flake.vy = 1 + 2 * draw();
    flake.k = -Math.PI + Math.PI * draw();
  },
  fall(flake) {
    flake.rad += (flake.k * Math.PI) / 180;
    flake.x -= Math.cos(flake.rad);
    flake.y += flake.vy;
  },
});
