import type { Event } from '../events/Event';
import { MouseEvent } from '../events/input/MouseEvent';
import { as3 } from '../kernel/class';
import { strict } from '../kernel/types';
import type { SoundTransform } from '../media/SoundTransform';
import { DisplayObject } from './DisplayObject';
import { DisplayObjectContainer } from './DisplayObjectContainer';
import { InteractiveObject } from './InteractiveObject';
import { DIRTY_CONTENT } from './internal/bits';
import { SimpleButtonInternal } from './internal/SimpleButtonInternal';
import { MovieClip } from './MovieClip';

/**
 * A button of up to four display objects: one of up, over and down is on show, and the hit-test state tells where it can be hit.
 * It changes its look on the stage's mouse events, before listeners see them.
 */
export class SimpleButton extends InteractiveObject {
  static {
    as3(this, 'flash.display::SimpleButton', {
      fields: {
        __tabEnabled: true,
        __upState: null,
        __overState: null,
        __downState: null,
        hitTestState: null,
        enabled: true,
        soundTransform: null,
        trackAsMenu: false,
        useHandCursor: true,
      },
    });
  }

  declare readonly __internal: SimpleButtonInternal;
  /** @internal */
  declare __upState: DisplayObject | null;
  /** @internal */
  declare __overState: DisplayObject | null;
  /** @internal */
  declare __downState: DisplayObject | null;
  /** Where the button can be hit. Without one, where it shows something. */
  declare hitTestState: DisplayObject | null;
  /** Kept, like `trackAsMenu` and `soundTransform`, for the game's own use. */
  declare enabled: boolean;
  declare soundTransform: SoundTransform | null;
  declare trackAsMenu: boolean;
  declare useHandCursor: boolean;

  constructor(
    upState: DisplayObject | null = null,
    overState: DisplayObject | null = null,
    downState: DisplayObject | null = null,
    hitTestState: DisplayObject | null = null,
  ) {
    super();
    // A button that comes back to the timeline is constructed again, and has its states.
    if (upState || overState || downState || hitTestState)
      this.__setStates(upState, overState, downState, hitTestState);
  }

  /** @internal */
  __setStates(
    upState: DisplayObject | null,
    overState: DisplayObject | null,
    downState: DisplayObject | null,
    hitTestState: DisplayObject | null,
  ): void {
    this.upState = upState;
    this.overState = overState;
    this.downState = downState;
    this.hitTestState = strict(hitTestState, DisplayObject);
    this.__setCurrentState(this.__upState);
  }

  override __createInternal(): SimpleButtonInternal {
    return new SimpleButtonInternal(this);
  }

  static override __internalKeys(names: string[]): string[] {
    super.__internalKeys(names).push('__upState', '__overState', '__downState', 'hitTestState');
    return names;
  }

  get upState(): DisplayObject | null {
    return this.__upState;
  }
  set upState(value: DisplayObject | null) {
    const former = this.__upState;
    this.__upState = strict(value, DisplayObject);
    if (this.__internal.__currentState === former) this.__setCurrentState(this.__upState);
  }

  get overState(): DisplayObject | null {
    return this.__overState;
  }
  set overState(value: DisplayObject | null) {
    const former = this.__overState;
    this.__overState = strict(value, DisplayObject);
    if (former && this.__internal.__currentState === former) this.__setCurrentState(this.__overState);
  }

  get downState(): DisplayObject | null {
    return this.__downState;
  }
  set downState(value: DisplayObject | null) {
    const former = this.__downState;
    this.__downState = strict(value, DisplayObject);
    if (former && this.__internal.__currentState === former) this.__setCurrentState(this.__downState);
  }

  /** True unless told otherwise. */
  override get tabEnabled(): boolean {
    return super.tabEnabled;
  }
  override set tabEnabled(value: boolean) {
    super.tabEnabled = value;
  }

  override __dispatchMouse(event: Event): boolean {
    const { __internal: internal, __overState } = this;
    switch (event._type) {
      case MouseEvent.MOUSE_DOWN:
        this.__setCurrentState(this.__downState);
        break;
      case MouseEvent.MOUSE_OUT:
        internal.__ignoreEvent = false;
        this.__setCurrentState(this.__upState);
        break;
      case MouseEvent.MOUSE_OVER:
        if ((event as MouseEvent).buttonDown) internal.__ignoreEvent = true;
        if (__overState && !internal.__ignoreEvent) this.__setCurrentState(__overState);
        break;
      case MouseEvent.MOUSE_UP:
        internal.__ignoreEvent = false;
        this.__setCurrentState(__overState ?? this.__upState);
    }
    return super.__dispatchMouse(event);
  }

  /** @internal Shows the state and answers it. */
  __setCurrentState(state: DisplayObject | null): DisplayObject | null {
    if (state === this.__internal.__currentState) return state;
    this.__internal.__exchangeState(state);
    this.__play(state);
    this.__setDirty(DIRTY_CONTENT);
    return state;
  }

  /** @internal Lets the clips of a state begin anew. */
  __play(object: DisplayObject | null): void {
    if (object instanceof MovieClip) object.gotoAndPlay(1);
    else if (object instanceof DisplayObjectContainer)
      for (let i = 0; i < object.numChildren; i++) this.__play(object.getChildAt(i));
  }

  override __stopAllMovieClips(forUnload: boolean, swfUID: int): void {
    for (const state of [this.__downState, this.hitTestState, this.__overState, this.__upState])
      state?.__stopAllMovieClips(forUnload, swfUID);
    super.__stopAllMovieClips(forUnload, swfUID);
  }

  override __concatTotalFrames(frames: int): void {
    super.__concatTotalFrames(frames);
    this.__internal.__currentState?.__concatTotalFrames(this.__internal._concatenatedTotalFrames);
  }

  override toString(): string {
    return '[object SimpleButton]';
  }
}
