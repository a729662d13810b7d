/*
 * Carries the phase of a gesture and the modifier keys held with it to listeners. The constructor
 * and the setters put these values through the same conversions, so the getters return the private
 * fields as they are. Positions have no field behind them, and clone rebuilds the event from what
 * the getters return.
 */
import { as3 } from '../../kernel/class';
import { current } from '../../kernel/current';
import { native, version } from '../../kernel/metaTags';
import { as } from '../../kernel/types';
import { Event } from '../Event';

/** Nothing here recognises gestures, so their positions are never kept: they read as 0 whatever was written. */
export class GestureEvent extends Event {
  static {
    as3(this, 'flash.events::GestureEvent', {
      meta: [native('GestureEventObject', 'GestureEventClass'), version('10.1')],
    });
  }

  static readonly GESTURE_TWO_FINGER_TAP: string = 'gestureTwoFingerTap';

  private m_phase: string | null;
  private m_ctrlKey: boolean;
  private m_altKey: boolean;
  private m_shiftKey: boolean;

  constructor(
    type: string,
    bubbles: boolean = true,
    cancelable: boolean = false,
    phase: string | null = null,
    localX: number = 0,
    localY: number = 0,
    ctrlKey: boolean = false,
    altKey: boolean = false,
    shiftKey: boolean = false,
  ) {
    super(type, bubbles, cancelable);
    this.m_phase = as(phase, String);
    this.m_ctrlKey = !!ctrlKey;
    this.m_altKey = !!altKey;
    this.m_shiftKey = !!shiftKey;
  }

  get localX(): number {
    return 0;
  }
  /**
   * The empty setter lets an assignment pass without effect. With a getter alone the assignment
   * would throw a TypeError in strict code, which modules always are.
   */
  set localX(value) {}

  get localY(): number {
    return 0;
  }
  set localY(value) {}

  get phase(): string | null {
    return this.m_phase;
  }
  set phase(value) {
    this.m_phase = as(value, String);
  }

  get ctrlKey(): boolean {
    return this.m_ctrlKey;
  }
  set ctrlKey(value) {
    this.m_ctrlKey = !!value;
  }

  get altKey(): boolean {
    return this.m_altKey;
  }
  set altKey(value) {
    this.m_altKey = !!value;
  }

  get shiftKey(): boolean {
    return this.m_shiftKey;
  }
  set shiftKey(value) {
    this.m_shiftKey = !!value;
  }

  get stageX(): number {
    return this.getStageX();
  }

  get stageY(): number {
    return this.getStageY();
  }

  override clone(): Event {
    // Both positions are 0 here but must stay in the list: arguments go by position, so without
    // them ctrlKey would arrive as localX.
    return new GestureEvent(
      this._type,
      this._bubbles,
      this._cancelable,
      this.phase,
      this.localX,
      this.localY,
      this.ctrlKey,
      this.altKey,
      this.shiftKey,
    );
  }

  override toString(): string {
    return this.__show('GestureEvent', 'phase localX localY stageX stageY ctrlKey altKey shiftKey');
  }

  updateAfterEvent(): void {
    // Does nothing while there is no current stage.
    current.stage?.__updateAfterEvent();
  }

  private getStageX(): number {
    return 0;
  }

  private getStageY(): number {
    return 0;
  }
}
