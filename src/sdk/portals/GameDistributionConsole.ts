import { runScript } from '../core/runScript';
import type { Sdk } from '../Sdk';
import { pageObject, PortalConsole } from './PortalConsole';
import { readConfig } from './readConfig';

interface Gdsdk {
  AdType: { Interstitial: string };
  showAd(type: string): unknown;
}

const SCRIPT_ID = 'gamedistribution-jssdk';

export class GameDistributionConsole extends PortalConsole {
  /** The portal starts the game at first and after each of its ads. */
  private onStart = (): void => {};

  constructor(private readonly sdk: Sdk) {
    super();
  }

  override async init(): Promise<void> {
    const script = this.sdk.settings.gameDistributionScript;
    if (!script) throw new Error('The settings have no "gameDistributionScript"');
    if ('gdsdk' in globalThis) throw new Error('Another part of the page uses the portal already');
    const { api_key: gameId } = await readConfig<{ api_key: string }>('GDConfig');
    const started = new Promise<void>(resolve => (this.onStart = resolve));
    const onEvent = ({ name }: { name: string }): void => this.hear(name);
    Object.assign(globalThis, { GD_OPTIONS: { gameId, onEvent } });
    if (!document.getElementById(SCRIPT_ID))
      await runScript(script, { attributes: { id: SCRIPT_ID }, keepsElement: true });
    return started;
  }

  protected override findPlayer(): string {
    return '';
  }

  override goOn(): void {
    this.setOnScreen(false);
    this.onStart();
  }

  /** Shows an ad, and goes on after it. */
  override endRound(): Promise<void> | void {
    if (!this.isReady) return;
    const resumed = new Promise<void>(resolve => (this.onStart = resolve));
    this.showAd();
    return resumed;
  }

  private showAd(): void {
    this.tell(() => {
      const portal = pageObject<Gdsdk>('gdsdk');
      return portal.showAd(portal.AdType.Interstitial);
    });
  }

  /** The portal puts its ads on the page, where the loading screen would cover the first one. */
  private setOnScreen(isOnScreen: boolean): void {
    this.isOnScreen = isOnScreen;
    this.sdk.layers.setHidden(isOnScreen);
  }

  private hear(event: string): void {
    if (event === 'SDK_READY') this.showAd();
    else if (event === 'SDK_GAME_START') {
      this.isReady = true;
      this.goOn();
      this.pause(false);
    } else if (event === 'SDK_GAME_PAUSE') {
      this.setOnScreen(true);
      this.pause(true);
    }
  }
}
