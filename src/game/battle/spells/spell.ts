import type { DisplayObject } from '../../../display/DisplayObject';

/** What every spell offers to those who cast it. Its objects come from `create<Spell>('FIRE')`. */
export interface Spell extends DisplayObject {
  /** The delay, in frames, counts for thunder alone. */
  init(framework: any, battle: any, side: string, level?: int, x?: int, delay?: int): void;
  destroy(): void;
}
