import type { Attempt } from '../engine';
import { AdStatus } from '../provider';
import { PluginEngine, type Meaning } from './PluginEngine';

interface Check {
  onSuccess(isThere: boolean): void;
  onFailure(): void;
}

interface IronSource {
  init(options: { appKey: string; onSuccess(): void; onFailure(reason?: unknown): void }): void;
  validateIntegration(): void;
  loadInterstitial(): void;
  hasInterstitial(check: Check): void;
  hasRewardedVideo(check: Check): void;
  showInterstitial(): void;
  showRewardedVideo(): void;
}

const events: Record<string, Meaning> = {
  rewardedVideoFailed: ['SHOW_ERROR'],
  rewardedVideoClosed: ['COMPLETED'],
  interstitialLoaded: ['LOADED'],
  interstitialFailedToLoad: ['NOT_AVAILABLE'],
  interstitialShowFailed: ['SHOW_ERROR'],
  interstitialClosed: ['COMPLETED'],
};

export class IronSourceEngine extends PluginEngine<IronSource> {
  protected readonly object = 'IronSourceAds';
  /** The plugin loads rewarded videos by itself, and says when there is a first one. */
  private hasRewarded = false;

  protected async open(): Promise<void> {
    const appKey = this.find('appId');
    await new Promise<void>((onSuccess, onFailure) => this.plugin.init({ appKey, onSuccess, onFailure }));
    this.plugin.validateIntegration();
    for (const [name, meaning] of Object.entries(events)) window.addEventListener(name, () => this.hear(meaning));
    window.addEventListener('rewardedVideoAvailabilityChanged', event => {
      this.hasRewarded ||= (event as Event & { available?: boolean }).available === true;
    });
  }

  protected fetch(attempt: Attempt): void {
    if (!attempt.isRewarded) this.plugin.loadInterstitial();
    else attempt.tell(this.hasRewarded ? AdStatus.LOADED : AdStatus.NOT_AVAILABLE);
  }

  protected show(attempt: Attempt): void {
    const { plugin } = this;
    const onFailure = (): void => attempt.tell(AdStatus.LOAD_ERROR);
    const onSuccess = (isThere: boolean): void => {
      if (!isThere) onFailure();
      else if (!attempt.isWanted) return;
      else if (attempt.isRewarded) plugin.showRewardedVideo();
      else plugin.showInterstitial();
    };
    if (attempt.isRewarded) plugin.hasRewardedVideo({ onSuccess, onFailure });
    else plugin.hasInterstitial({ onSuccess, onFailure });
  }
}
