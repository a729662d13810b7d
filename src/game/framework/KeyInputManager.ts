import type { MovieClip } from '../../display/MovieClip';
import { Event } from '../../events/Event';
import { KeyboardEvent } from '../../events/input/KeyboardEvent';
import { gameClass } from '../../kernel/class';
import { trace } from '../../kernel/log';
import { listen, unlisten } from '../listen';
import type { Any } from '../recordTypes';
import { KeyFlag } from './KeyFlag';
import type { KeyName } from './keys';

/** Knows which keys go down and which are held; the game asks once a frame. */
export class KeyInputManager {
  static {
    gameClass(this, 'Game.Manager::KeyInputManager');
  }

  private stageRoot: Any<MovieClip>;
  private key_press: Any<KeyFlag> = new KeyFlag();
  private key_press2: Any<KeyFlag> = new KeyFlag();
  private key_hold: Any<KeyFlag> = new KeyFlag();

  constructor(stageRoot: Any<MovieClip>) {
    this.stageRoot = stageRoot;
    listen(stageRoot, KeyboardEvent.KEY_DOWN, this, this.keyPressed);
    listen(stageRoot, KeyboardEvent.KEY_UP, this, this.keyReleased);
    // On phones nobody but the stage hears of it.
    listen(stageRoot.stage!, Event.DEACTIVATE, this, this.deactiveHandle);
    listen(stageRoot, Event.ENTER_FRAME, this, this.keyFocus);
  }

  refreshKey(): void {
    this.key_press2.refreshKey();
    this.key_press.refreshKey();
    this.key_hold.refreshKey();
  }

  /**
   * Keys that have just gone down, each for one frame. It is for those who look while the root timeline enters its frame, with a
   * listener that was there before the key.
   */
  getKeyPress(): KeyFlag {
    return this.key_press;
  }

  /** The same, but with the repeats of held keys. */
  getKeyPress2(): KeyFlag {
    return this.key_press2;
  }

  /** Keys that are down. */
  getKeyHold(): KeyFlag {
    return this.key_hold;
  }

  /** Whether one of these keys has just gone down. The press is used up then. */
  __take(keys: readonly KeyName[]): boolean {
    const taken = keys.find(key => this.key_press[key]);
    if (taken) this.key_press[taken] = false;
    return !!taken;
  }

  private keyPressed({ keyCode }: KeyboardEvent): void {
    const { key_press, key_press2, key_hold } = this;
    // A held key repeats itself: only the first time is a press.
    key_press.setKeyFlag(keyCode, key_press.getKeyFlag(keyCode) === key_hold.getKeyFlag(keyCode));
    key_press2.setKeyFlag(keyCode, true);
    key_hold.setKeyFlag(keyCode, true);
    // Behind all listeners that are there, so that each of them sees the press once.
    listen(this.stageRoot, Event.ENTER_FRAME, this, this.keyPressHandle);
  }

  private keyReleased({ keyCode }: KeyboardEvent): void {
    this.key_hold.setKeyFlag(keyCode, false);
  }

  private keyPressHandle(event: Event): void {
    this.key_press.refreshKey();
    this.key_press2.refreshKey();
    unlisten(this.stageRoot, Event.ENTER_FRAME, this, this.keyPressHandle);
  }

  private deactiveHandle(event: Event): void {
    this.refreshKey();
    trace(' deactive !! ');
  }

  /** Keys go to the object with the focus. */
  private keyFocus(event: Event): void {
    this.stageRoot.stage!.focus = this.stageRoot;
  }
}
