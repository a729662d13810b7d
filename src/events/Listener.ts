import { ObjectPool } from '../core/utils/pools/ObjectPool';
import type { WeakKey } from '../core/utils/pools/WeakToken';
import { as3, type Fn } from '../kernel/class';

/** One registration of a listener. The lists of broadcasts keep display objects in place of functions. */
export class Listener<T extends object = Fn> {
  static {
    as3(this, 'flash.__native.events::Listener');
  }

  /** @internal */
  static readonly __pool = new ObjectPool<Listener<any>>(() => new Listener<any>(null, false, 0, false));

  constructor(
    public listener: T | WeakKey<T> | null,
    public useCapture: boolean,
    public priority: int,
    public useWeakReference: boolean,
  ) {}

  /** What was registered; undefined when it was held weakly and is gone. */
  getListener(): T | null | undefined {
    return this.useWeakReference && this.listener ? (this.listener as WeakKey<T>).deref() : (this.listener as T | null);
  }

  /** @internal */
  __setTo(listener: T | WeakKey<T> | null, useCapture: boolean, priority: int, useWeakReference: boolean): this {
    this.listener = listener;
    this.useCapture = useCapture;
    this.priority = priority;
    this.useWeakReference = useWeakReference;
    return this;
  }

  /** @internal */
  __identity(): this {
    return this.__setTo(null, false, 0, false);
  }
}
