import { ObjectPool } from '../core/utils/pools/ObjectPool';
import { as3, type Class } from '../kernel/class';
import type { DomEvent } from '../kernel/dom';
import { native } from '../kernel/metaTags';
import { as } from '../kernel/types';
import { EventPhase } from './EventPhase';

/**
 * What dispatchers hand to listeners. Input and the frame loop use pooled and shared events again and again: a listener
 * that keeps one must keep its `clone`.
 *
 * Subclasses put the work of their constructors into `__init`, which makes a used event new.
 */
export class Event {
  static {
    as3(this, 'flash.events::Event', { meta: [native('EventObject', 'EventClass', { gc: 'exact' })] });
  }

  static readonly ACTIVATE: string = 'activate';
  static readonly ADDED: string = 'added';
  static readonly ADDED_TO_STAGE: string = 'addedToStage';
  static readonly BROWSER_ZOOM_CHANGE: string = 'browserZoomChange';
  static readonly CANCEL: string = 'cancel';
  static readonly CHANGE: string = 'change';
  static readonly CLEAR: string = 'clear';
  static readonly CLOSE: string = 'close';
  static readonly CLOSING: string = 'closing';
  static readonly COMPLETE: string = 'complete';
  static readonly CONNECT: string = 'connect';
  static readonly COPY: string = 'copy';
  static readonly CUT: string = 'cut';
  static readonly DEACTIVATE: string = 'deactivate';
  static readonly DISPLAYING: string = 'displaying';
  static readonly ENTER_FRAME: string = 'enterFrame';
  static readonly FRAME_CONSTRUCTED: string = 'frameConstructed';
  static readonly EXIT_FRAME: string = 'exitFrame';
  static readonly EXITING: string = 'exiting';
  static readonly FRAME_LABEL: string = 'frameLabel';
  static readonly ID3: string = 'id3';
  static readonly INIT: string = 'init';
  static readonly LOCATION_CHANGE: string = 'locationChange';
  static readonly MOUSE_LEAVE: string = 'mouseLeave';
  static readonly NETWORK_CHANGE: string = 'networkChange';
  static readonly OPEN: string = 'open';
  static readonly PASTE: string = 'paste';
  static readonly REMOVED: string = 'removed';
  static readonly REMOVED_FROM_STAGE: string = 'removedFromStage';
  static readonly RENDER: string = 'render';
  static readonly RESIZE: string = 'resize';
  static readonly SCROLL: string = 'scroll';
  static readonly TEXT_INTERACTION_MODE_CHANGE: string = 'textInteractionModeChange';
  static readonly SELECT: string = 'select';
  static readonly SELECT_ALL: string = 'selectAll';
  static readonly SOUND_COMPLETE: string = 'soundComplete';
  static readonly STANDARD_ERROR_CLOSE: string = 'standardErrorClose';
  static readonly STANDARD_INPUT_CLOSE: string = 'standardInputClose';
  static readonly STANDARD_OUTPUT_CLOSE: string = 'standardOutputClose';
  static readonly TAB_CHILDREN_CHANGE: string = 'tabChildrenChange';
  static readonly TAB_ENABLED_CHANGE: string = 'tabEnabledChange';
  static readonly TAB_INDEX_CHANGE: string = 'tabIndexChange';
  static readonly UNLOAD: string = 'unload';
  static readonly USER_IDLE: string = 'userIdle';
  static readonly USER_PRESENT: string = 'userPresent';
  static readonly FULLSCREEN: string = 'fullScreen';
  static readonly HTML_BOUNDS_CHANGE: string = 'htmlBoundsChange';
  static readonly HTML_DOM_INITIALIZE: string = 'htmlDOMInitialize';
  static readonly HTML_RENDER: string = 'htmlRender';
  static readonly CONTEXT3D_CREATE: string = 'context3DCreate';
  static readonly TEXTURE_READY: string = 'textureReady';
  static readonly VIDEO_FRAME: string = 'videoFrame';
  static readonly SUSPEND: string = 'suspend';
  static readonly CHANNEL_MESSAGE: string = 'channelMessage';
  static readonly CHANNEL_STATE: string = 'channelState';
  static readonly WORKER_STATE: string = 'workerState';
  /** A loaded movie's content has been built. */
  static readonly CONSTRUCT: string = 'construct';

  /** @internal */
  static readonly __pool: ObjectPool<any> = eventPool<Event>(Event);

  /** @internal The page's event behind this one. */
  _base: DomEvent | undefined = undefined;
  /** @internal */
  _type!: string;
  /** @internal */
  _bubbles!: boolean;
  /** @internal */
  _cancelable!: boolean;
  /** @internal */
  _target: any = undefined;
  /** @internal */
  _currentTarget: any = undefined;
  /** @internal */
  _eventPhase!: uint;
  /** @internal A listener has thrown. */
  _failure = false;
  /** @internal */
  _prevented = false;
  /** @internal */
  _stopsPropagation = false;
  /** @internal */
  _stopsImmediatePropagation = false;

  constructor(type: string, bubbles: boolean = false, cancelable: boolean = false) {
    Event.prototype.__init.call(this, type, bubbles, cancelable);
  }

  /** @internal The constructor's work, for an event that is used again. */
  __init(type: string, bubbles: boolean = false, cancelable: boolean = false): this {
    this._type = as(type, String)!;
    this._bubbles = !!bubbles;
    this._cancelable = !!cancelable;
    this._eventPhase = EventPhase.AT_TARGET;
    return this;
  }

  get type(): string {
    return this._type;
  }

  get bubbles(): boolean {
    return this._bubbles;
  }

  get cancelable(): boolean {
    return this._cancelable;
  }

  /** Where the event was dispatched. A listener that sets it to null may dispatch this very object again. */
  get target(): any {
    return this._target;
  }
  set target(value) {
    this._target = value;
  }

  get currentTarget(): any {
    return this._currentTarget;
  }
  set currentTarget(value) {
    this._currentTarget = value;
  }

  get eventPhase(): uint {
    return this._eventPhase;
  }
  set eventPhase(value) {
    const phase = value >>> 0;
    if (phase === EventPhase.AT_TARGET || phase === EventPhase.BUBBLING_PHASE) this._eventPhase = phase;
  }

  get stopsPropagation(): boolean {
    return this._stopsPropagation;
  }

  get stopsImmediatePropagation(): boolean {
    return this._stopsImmediatePropagation;
  }

  formatToString(className: string, ...names: string[]): string {
    const entries = names.map(name => {
      const value: unknown = (this as any)[name];
      return `${name}=${typeof value === 'string' ? `"${value}"` : String(value)}`;
    });
    return `[${as(className, String)} ${entries.join(' ')}]`;
  }

  clone(): Event {
    return new Event(this._type, this._bubbles, this._cancelable);
  }

  toString(): string {
    return this.__show('Event', 'eventPhase');
  }

  /** @internal The text of a class that shows type, bubbles, cancelable and the named properties. */
  __show(className: string, names: string): string {
    return this.formatToString(className, 'type', 'bubbles', 'cancelable', ...names.split(' '));
  }

  /** Ends the walk after the present object. */
  stopPropagation(): void {
    if (this._base && 'stopPropagation' in this._base) this._base.stopPropagation();
    this._stopsPropagation = true;
  }

  /** Ends the walk and keeps the present object's further listeners from running. */
  stopImmediatePropagation(): void {
    this._stopsPropagation = true;
    this._stopsImmediatePropagation = true;
  }

  /** Makes `dispatchEvent` answer false, also for an event that is not cancelable. */
  preventDefault(): void {
    if (this._prevented) return;
    if (this._base && typeof this._base.preventDefault === 'function') this._base.preventDefault();
    this._prevented = true;
  }

  isDefaultPrevented(): boolean {
    return this._prevented;
  }

  /** @internal */
  __setType(type: string): this {
    this._type = type;
    return this;
  }

  /** @internal */
  __setTarget(target: unknown, currentTarget: unknown): this {
    this._target = target;
    this._currentTarget = currentTarget;
    return this;
  }

  /** @internal Begins a dispatch: forgets what the last one left. */
  __identity(): this {
    this._target = undefined;
    this._currentTarget = undefined;
    this._failure = false;
    this._prevented = false;
    this._stopsPropagation = false;
    this._stopsImmediatePropagation = false;
    return this;
  }
}

/** A pool for a class of events. What it holds keeps neither targets nor the page's events alive. */
export function eventPool<T extends Event>(cls: Class<T>, clean?: (event: T) => void): ObjectPool<T> {
  return new ObjectPool<T>(
    () => new (cls as unknown as new () => T)(),
    event => {
      event._base = undefined;
      event._target = undefined;
      event._currentTarget = undefined;
      clean?.(event);
    },
  );
}
