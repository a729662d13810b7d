import { ColorTransform } from '../../core/geom/ColorTransform';
import type { DisplayObject } from '../../display/DisplayObject';
import { Event } from '../../events/Event';
import type { SoundManager } from '../framework/SoundManager';
import { listen, unlisten } from '../listen';

/** In frames. */
const LENGTH = 12;
/** In pixels. */
const HEIGHT = 16;
/** What is added to red, green and blue at first: a lantern's warm light. */
const LIGHT = [120, 90, 30] as const;

/** Those in the air. */
const hops = new WeakMap<DisplayObject, Hop>();

/** Lets something that has just been bought leap up once and shine, to the sound of a harp. */
export function hop(clip: DisplayObject, soundMgr: SoundManager): void {
  soundMgr.playSoundEffect('spell_heal', 0.5);
  if (!hops.has(clip)) hops.set(clip, new Hop(clip));
}

/** Whether it is still in the air: a mouse that clicks then has bought with a double click. */
export const isHopping = (clip: DisplayObject): boolean => hops.has(clip);

class Hop {
  private frame: int = 0;
  private readonly ground: number;

  constructor(private readonly clip: DisplayObject) {
    this.ground = clip.y;
    listen(clip, Event.ENTER_FRAME, this, this.step);
  }

  private step(): void {
    const { clip, ground } = this;
    const way = ++this.frame / LENGTH;
    clip.y = ground - HEIGHT * 4 * way * (1 - way);
    const [red, green, blue] = LIGHT.map(light => light * (1 - way));
    clip.transform.colorTransform = new ColorTransform(1, 1, 1, 1, red, green, blue);
    if (this.frame < LENGTH) return;
    unlisten(clip, Event.ENTER_FRAME, this, this.step);
    hops.delete(clip);
  }
}
