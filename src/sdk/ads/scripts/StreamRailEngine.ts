import type { Attempt } from '../engine';
import { runVendorScript } from '../loadVendorScript';
import { AdStatus } from '../provider';
import { VendorEngine } from '../VendorEngine';

interface Player {
  hasAds: boolean;
  muted: boolean;
  on(event: string, listener: () => void): void;
  play(): void;
  pause(): void;
  resize(width: number, height: number): void;
  skipAd(): void;
}

/** For each placement the function that the vendor's script calls. */
const callbacks: Record<string, string> = {
  preroll: 'streamPrerollCallback',
  midroll: 'streamMidrollCallback',
  rewarded: 'streamRewardedCallback',
  interstitial: 'streamInterstitialCallback',
};

const isPlayer = (player: Player): boolean =>
  (['on', 'play', 'pause', 'resize', 'skipAd'] as const).every(name => typeof player[name] === 'function');

/** Plays each video in a player of its own, which comes with a script of its own. */
export class StreamRailEngine extends VendorEngine {
  private container: HTMLElement | null = null;
  private player: Player | null = null;

  protected async load(): Promise<void> {}

  start(attempt: Attempt): void {
    const { placement } = attempt;
    const callback = callbacks[placement];
    if (!callback) return attempt.tell(AdStatus.NOT_AVAILABLE, 'Unknown error');
    const container = (this.container = document.createElement('div'));
    container.id = `player-${placement}`;
    container.style.cssText = 'position:absolute;width:100%;height:100%';
    const { hosts, surface } = this.host;
    surface.makeDiv().append(container);
    surface.show();
    const page = globalThis as Record<string, unknown>;
    // It stays for the script of an ad that is closed before, which would fail without it.
    page[callback] = (error: unknown, player?: Player) => {
      delete page[callback];
      if (!attempt.isWanted) return;
      if (error || !player?.hasAds || !isPlayer(player)) attempt.tell(AdStatus.NOT_AVAILABLE, error ?? '');
      else attempt.present(() => this.show(attempt, player));
    };
    const [key, id] = [this.find('apiKey'), this.find('playerId', attempt)].map(encodeURIComponent);
    runVendorScript(`${hosts.server}/js/${key}/${id}/player.js?t=bladex&callback=${callback}&c=${container.id}`).catch(
      // The error names the address, and so the key.
      () => attempt.tell(AdStatus.NOT_AVAILABLE, 'Unknown error'),
    );
  }

  private show(attempt: Attempt, player: Player): void {
    const { clientWidth, clientHeight } = this.host.surface.container;
    this.player = player;
    player.on('AdImpression', () => attempt.tell(AdStatus.STARTED));
    player.on('AdVideoComplete', () => attempt.tell(AdStatus.COMPLETED, 'ad shown succesfully'));
    for (const event of ['AdUserClose', 'AdSkipped', 'skipButtonClicked'])
      player.on(event, () => attempt.tell(AdStatus.USER_CLOSED, 'User closed ad'));
    player.on('AdError', () => attempt.tell(AdStatus.NOT_AVAILABLE, 'Unknown error'));
    player.muted = false;
    player.play();
    player.resize(clientWidth, clientHeight);
  }

  override stop(isClosed: boolean): void {
    const { container, player } = this;
    this.container = this.player = null;
    try {
      if (isClosed) player?.skipAd();
      player?.pause();
    } finally {
      container?.remove();
    }
  }

  resize(width: number, height: number): void {
    this.player?.resize(width, height);
  }
}
