import { ObjectPool } from '../core/utils/pools/ObjectPool';
import { as3 } from '../kernel/class';

/** What drawing an object takes, to tell whether a cache of its content is worth the memory. */
export class DisplayObjectStats {
  static {
    as3(this, 'flash.__native.display::DisplayObjectStats');
  }
  static readonly __pool = new ObjectPool<DisplayObjectStats>(
    () => new DisplayObjectStats(),
    stats => stats.init(),
  );

  __children: int = 0;
  __drawCalls: int = 0;

  init(): void {
    this.__children = 0;
    this.__drawCalls = 0;
  }
}
