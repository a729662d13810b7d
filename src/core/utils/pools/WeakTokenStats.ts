import { as3 } from '../../../kernel/class';
import { logError } from '../../../kernel/log';

/** Counts the weak keys whose objects the platform has collected. */
export class WeakTokenStats {
  static {
    as3(this, 'flash.__native.utils::WeakTokenStats');
  }

  static __count: int = 0;
  static __printedAtTime: number = 0;

  static finalized(): void {
    WeakTokenStats.__count++;
  }

  /** Reports what has been collected since the last report, at most once a second. */
  static print(): void {
    const now = Date.now();
    if (now - WeakTokenStats.__printedAtTime < 1000) return;
    const count = WeakTokenStats.__count;
    if (count > 0) logError('WeakToken', 'white', 'grey', `${count} reference${count > 1 ? 's' : ''} finalized`);
    WeakTokenStats.__count = 0;
    WeakTokenStats.__printedAtTime = now;
  }
}
