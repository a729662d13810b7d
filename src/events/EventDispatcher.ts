import { WeakToken, type WeakStorage } from '../core/utils/pools/WeakToken';
import { as3, ownClosures, type Closure, type Fn } from '../kernel/class';
import { current } from '../kernel/current';
import { e2e, Error, reportUncaught, TypeError } from '../kernel/errors';
import { native, sends } from '../kernel/metaTags';
import { scheduler } from '../kernel/scheduler';
import { as, strict } from '../kernel/types';
import { Event } from './Event';
import { EventPhase } from './EventPhase';
import { IEventDispatcher } from './IEventDispatcher';
import { Listener } from './Listener';

/**
 * Everything that has listeners. It delivers an event to its own ones only; the display tree walks from the stage to
 * the target and back and calls `__dispatchEvent` on each object of the way that has listeners for the type:
 *
 *     event.__identity();                                      // once, before the walk
 *     event._eventPhase = …; event._target = …; event._currentTarget = node;    // before each call
 *     if (node.__dispatchEvent(list, event)) break;
 */
export class EventDispatcher implements IEventDispatcher, WeakStorage {
  static {
    as3(this, 'flash.events::EventDispatcher', {
      implements: [IEventDispatcher],
      meta: [
        native('EventDispatcherObject', 'EventDispatcherClass', { gc: 'exact' }),
        sends('deactivate', 'Event'),
        sends('activate', 'Event'),
      ],
    });
  }

  /** @internal Spare lists; those in use belong to running dispatches and walks. */
  static readonly __pool: unknown[][] = [];
  /** @internal */
  static __size: int = 0;
  /** @internal */
  static readonly __weakKeys: boolean = WeakToken.SUPPORTED;
  /**
   * @internal The types that anybody has ever listened to, and whether in the capture phase too. Most events of the display tree
   * are heard by nobody.
   */
  static readonly __heardTypes = new Map<string, boolean>();

  /** @internal Whom events name as their target, when it isn't this object. */
  _eventTarget: IEventDispatcher | null;
  /** @internal Each type's listeners, highest priority first. A type's list may be empty. */
  _eventListeners: Map<string, Listener[]> | null = null;
  /** @internal */
  __weakStorageToken: WeakToken | null = null;
  /** @internal Many dispatchers live only for some frames. */
  [ownClosures]: Map<Fn, Fn> | null = null;

  constructor(target: IEventDispatcher | null = null) {
    this._eventTarget = strict(target, IEventDispatcher);
  }

  /**
   * Does nothing for a listener that the type already has; the same method of the same object is the same listener. A
   * method that is held weakly lives as long as its object; plain functions are always held.
   */
  addEventListener(
    type: string,
    listener: Fn,
    useCapture: boolean = false,
    priority: int = 0,
    useWeakReference: boolean = false,
  ): void {
    if (!listener) Error.throwError(TypeError, 2007, 'listener');
    const name = as(type, String)!;
    const list = this.__listenersOf(name, !!useCapture);
    if (EventDispatcher.__indexOfListener(list, listener) >= 0) return;
    this.__insertListener(name, list, listener, !!useCapture, priority | 0, !!useWeakReference);
  }

  /** @internal `addEventListener` for arguments that are known to be right. */
  addEventListenerFirst(
    type: string,
    listener: Fn,
    useCapture: boolean = false,
    priority: int = 0,
    useWeakReference: boolean = false,
  ): void {
    this.__insertListener(type, this.__listenersOf(type, useCapture), listener, useCapture, priority, useWeakReference);
  }

  removeEventListener(type: string, listener: Fn, useCapture: boolean = false): void {
    if (!listener) Error.throwError(TypeError, 2007, 'listener');
    const name = as(type, String)!;
    const list = this._eventListeners?.get(name);
    const index = list ? EventDispatcher.__indexOfListener(list, listener) : -1;
    if (index >= 0) this.__removeListener(name, list!, index);
  }

  /** Drops all listeners of a type, or all there are. */
  removeEventListeners(type: string | null = null): void {
    const name = as(type, String);
    if (name) this._eventListeners?.delete(name);
    else this._eventListeners = null;
  }

  /**
   * Answers false when a listener threw or prevented the default. An event that has been dispatched before keeps its
   * target and flags: a clone goes out in its place.
   */
  dispatchEvent(event: Event): boolean {
    if (!event) Error.throwError(TypeError, 2007, 'event');
    let sent = strict(event, Event)!;
    if (sent._target) sent = sent.clone();
    sent.__identity();
    const list = this._eventListeners?.get(sent._type);
    if (list) {
      sent._eventPhase = EventPhase.AT_TARGET;
      sent._target = sent._currentTarget = this._eventTarget ?? this;
      this.__dispatchEvent(list, sent);
    }
    return !(sent._failure || sent._prevented);
  }

  /** `dispatchEvent` for answers from outside: while the page is hidden they wait, in their order, until it is back. */
  get dispatchEventAsync(): (event: Event) => void {
    return scheduler.handler((event: Event) => this.dispatchEvent(event));
  }

  hasEventListener(type: string): boolean {
    return this.__hasEventListener(as(type, String)!);
  }

  willTrigger(type: string): boolean {
    return this.hasEventListener(type);
  }

  toString(): string {
    return '[object EventDispatcher]';
  }

  /** @internal */
  __hasEventListener(type: string): boolean {
    return !!this._eventListeners?.get(type)?.length;
  }

  /**
   * @internal Calls the listeners in the list that the event's phase is for. What they add or remove counts from the next
   * dispatch on. True when the walk must end here.
   */
  __dispatchEvent(list: readonly Listener[], event: Event): boolean {
    const capture = event._eventPhase === EventPhase.CAPTURING_PHASE;
    if (list.length === 1) {
      const listener = list[0]!.useCapture === capture ? list[0]!.getListener() : null;
      if (listener && !event._stopsImmediatePropagation) call(listener, event);
      return event._stopsPropagation || event._failure;
    }
    const calls = EventDispatcher.__takeList<Fn>();
    let count = 0;
    for (let i = 0; i < list.length; i++) {
      const record = list[i]!;
      if (record.useCapture !== capture) continue;
      const listener = record.getListener();
      if (listener) calls[count++] = listener;
    }
    const { _target, _currentTarget } = event;
    for (let i = 0; i < count; i++) {
      const listener = calls[i]!;
      calls[i] = null;
      if (event._stopsImmediatePropagation) continue;
      // A listener may have sent this very event elsewhere.
      event._target = _target;
      event._currentTarget = _currentTarget;
      call(listener, event);
    }
    EventDispatcher.__giveList(calls);
    return event._stopsPropagation || event._failure;
  }

  /** @internal Behind all records of the same or a higher priority. Every listener comes this way. */
  __insertListener(
    type: string,
    list: Listener[],
    listener: Fn,
    useCapture: boolean,
    priority: int,
    useWeakReference: boolean,
  ): void {
    const isWeak = useWeakReference && EventDispatcher.__weakKeys && receiverOf(listener) !== undefined;
    const held = isWeak ? (this.__weakStorageToken ??= new WeakToken(this)).createWeakKey(listener) : listener;
    const record = Listener.__pool.get().__setTo(held, useCapture, priority, isWeak);
    let index = list.length;
    while (index > 0 && list[index - 1]!.priority < priority) index--;
    if (index === list.length) list.push(record);
    else list.splice(index, 0, record);
  }

  /** @internal Every listener goes this way, unless all of its type go. */
  __removeListener(type: string, list: Listener[], index: int): void {
    const record = list.splice(index, 1)[0]!;
    const { listener: key, useWeakReference } = record;
    const listener = record.getListener();
    Listener.__pool.release(record.__identity());
    if (useWeakReference && listener && !this.__holds(key)) this.__weakStorageToken?.deleteWeakKey(listener);
  }

  /** @internal The object of a weak listener is gone. */
  __finalizeToken({ weakKey }: WeakToken): void {
    for (const [type, list] of this._eventListeners ?? [])
      for (let i = list.length; i--;) if (list[i]!.listener === weakKey) this.__removeListener(type, list, i);
  }

  /** Whether any type has a record with the weak key. */
  private __holds(key: unknown): boolean {
    for (const list of this._eventListeners?.values() ?? [])
      if (list.some(record => record.listener === key)) return true;
    return false;
  }

  private __listenersOf(type: string, useCapture: boolean): Listener[] {
    if (useCapture || !EventDispatcher.__heardTypes.has(type)) EventDispatcher.__heardTypes.set(type, useCapture);
    const types = (this._eventListeners ??= new Map<string, Listener[]>());
    let list = types.get(type);
    if (!list) types.set(type, (list = []));
    return list;
  }

  /** @internal The same method of the same receiver is the same listener, whoever bound it. */
  static __indexOfListener(list: readonly Listener[], listener: Fn): int {
    const target = targetOf(listener);
    const receiver = receiverOf(listener);
    for (let i = 0; i < list.length; i++) {
      const other = list[i]!.getListener();
      if (other && (other === listener || (targetOf(other) === target && receiverOf(other) === receiver))) return i;
    }
    return -1;
  }

  /** @internal For lists whose records hold objects. */
  static __indexOfListener__custom<T extends object>(list: readonly Listener<T>[], value: T): int {
    for (let i = 0; i < list.length; i++) if (list[i]!.getListener() === value) return i;
    return -1;
  }

  /**
   * @internal A list for what a dispatch or a walk has to remember. Its entries are null; whoever gives it back has cleared
   * those that were used. The length stays, so that the room need not be made again.
   */
  static __takeList<T>(): (T | null)[] {
    if (EventDispatcher.__size === 0) return [];
    return EventDispatcher.__pool[--EventDispatcher.__size] as (T | null)[];
  }

  /** @internal */
  static __giveList(list: unknown[]): void {
    EventDispatcher.__pool[EventDispatcher.__size++] = list;
  }

  /** @internal Adds the names of the fields that the timeline must leave alone. */
  static __internalKeys(names: string[]): string[] {
    names.push('_eventTarget', '_eventListeners', '__weakStorageToken');
    return names;
  }
}

const targetOf = (listener: Fn): Fn => (listener as Partial<Closure>).BoundTargetFunction ?? listener;
const receiverOf = (listener: Fn): object | undefined => (listener as Partial<Closure>).BoundThis;

function call(listener: Fn, event: Event): void {
  try {
    listener(event);
  } catch (thrown) {
    event._failure = true;
    reportFailure(thrown);
  }
}

function reportFailure(thrown: unknown): void {
  const error = e2e(thrown);
  if (current.stage) current.stage.__handleError(error);
  else reportUncaught(error);
}
