import type { Attempt } from '../engine';
import { getConfigValue } from '../provider';
import { PluginEngine, type Meaning } from './PluginEngine';

type Call = 'preloadInterstitialAd' | 'preloadRewardedVideoAd' | 'showInterstitialAd' | 'showRewardedVideoAd';

interface Chartboost extends Record<Call, (placement: string) => void> {
  setUp(appId: string, signature: string): void;
}

/** The plugin calls functions of these names on itself. It expects all of them. */
const events: Record<string, Meaning | null> = {
  didFailToLoadInterstitial: ['LOAD_ERROR', 'interstitial', 'chartboost.interstitial.events.LOAD_FAIL '],
  onInterstitialAdLoaded: ['LOADED', 'interstitial', 'chartboost.interstitial.events.LOAD'],
  onInterstitialAdHidden: ['COMPLETED', 'interstitial', 'chartboost.interstitial.events.CLOSE'],
  didFailToLoadRewardedVideo: ['LOAD_ERROR', 'rewarded', 'chartboost.interstitial.events.LOAD_FAIL '],
  onRewardedVideoAdLoaded: ['LOADED', 'rewarded', 'chartboost.interstitial.events.LOAD'],
  onRewardedVideoAdHidden: ['COMPLETED', 'rewarded', 'chartboost.interstitial.events.CLOSE'],
  onInterstitialAdPreloaded: null,
  onInterstitialAdShown: null,
  onRewardedVideoAdPreloaded: null,
  onRewardedVideoAdShown: null,
  onRewardedVideoAdCompleted: null,
};

export class ChartboostEngine extends PluginEngine<Chartboost> {
  protected readonly object = 'chartboost';

  protected async open(): Promise<void> {
    this.plugin.setUp(this.find('appId'), this.find('appSecret'));
    const listeners = Object.entries(events).map(([name, meaning]) => [name, () => meaning && this.hear(meaning)]);
    Object.assign(this.plugin, Object.fromEntries(listeners));
  }

  protected fetch(attempt: Attempt): void {
    this.call(attempt.isRewarded ? 'preloadRewardedVideoAd' : 'preloadInterstitialAd', attempt);
  }

  protected show(attempt: Attempt): void {
    this.call(attempt.isRewarded ? 'showRewardedVideoAd' : 'showInterstitialAd', attempt);
  }

  private call(name: Call, attempt: Attempt): void {
    this.plugin[name](getConfigValue(attempt.channel, 'plname'));
  }
}
