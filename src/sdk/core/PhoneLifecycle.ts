import { phone, phoneReady } from '../phone';
import type { Sdk } from '../Sdk';
import { PhoneWindow } from '../ui/PhoneWindow';
import { InternalEvent } from './events';

/** The key by which the game knows the phone's back key. */
const BACK = { key: 'BACK', keyCode: 16777238 };

function makeBackEvent(type: 'keydown' | 'keyup'): KeyboardEvent {
  const event = new KeyboardEvent(type, { bubbles: true, cancelable: true, key: BACK.key });
  // Browsers give the events that scripts make no code.
  Object.defineProperty(event, 'keyCode', { value: BACK.keyCode });
  return event;
}

/** Ties the SDK to the phone application around the page: its sound, its sleep, its back key. */
export class PhoneLifecycle {
  private hasGameStarted = false;
  /** Whether the game hears the back key first. */
  private asksGame = false;
  private readonly exitWindow: PhoneWindow;

  constructor(private readonly sdk: Sdk) {
    this.exitWindow = new PhoneWindow(sdk, 'exit');
  }

  start(): void {
    if (!phone()) return;
    this.sdk.hub.on(InternalEvent.GAME_STARTED, () => (this.hasGameStarted = true));
    void phoneReady.then(() => this.onDeviceReady());
  }

  private onDeviceReady(): void {
    const { accessibility, calls, config, keepAwake } = phone()!;
    const { muting } = this.sdk;
    accessibility?.usePreferredTextZoom(false);
    keepAwake?.keepAwake();
    document.addEventListener('pause', () => muting.set('background', true));
    document.addEventListener('resume', () => muting.set('background', false));
    calls?.onStateChange(state => {
      if (state === 'RINGING' || state === 'IDLE') muting.set('call', state === 'RINGING');
    });
    document.addEventListener('backbutton', event => this.onBack(event));
    const keep = ({ inGameBackEvent, platform = 'web' }: Record<string, unknown>): void => {
      this.asksGame = String(inGameBackEvent) === 'true';
      if (String(platform).toLowerCase() === 'ios') this.askForTracking();
    };
    config?.read(['inGameBackEvent', 'platform'], keep, () => {});
  }

  private askForTracking(): void {
    const service = phone()?.advertisingId;
    service?.getTracking(
      state => state === 'undecided' && service.requestTracking(),
      () => {},
    );
  }

  private onBack(event: Event): void {
    if (this.sdk.clone) return;
    event.preventDefault();
    // Also a page over the game closes by it.
    const isAsked = this.asksGame || this.sdk.adManager?.isShowing;
    if (!this.hasGameStarted || (isAsked && !this.isLeftByGame())) return;
    if (this.exitWindow.isShown) this.exitWindow.hide();
    else this.exitWindow.show();
  }

  private isLeftByGame(): boolean {
    return ['keydown', 'keyup'].map(type => document.dispatchEvent(makeBackEvent(type as 'keydown'))).every(Boolean);
  }
}
