import type { Attempt } from '../engine';
import { getConfigValue } from '../provider';
import { kindOf, PluginEngine, type Kind, type Meaning } from './PluginEngine';

interface Ad {
  on(event: string, listener: () => void): void;
  load(): void;
  show(): void;
}

type AdClass = new (options: { adUnitId?: string; npa: 1 }) => Ad;

interface AdMob {
  start(): void;
  InterstitialAd: AdClass;
  RewardedAd: AdClass;
}

const events: Record<string, Meaning> = {
  'interstitial.loadfail': ['LOAD_ERROR', 'interstitial', 'admob.interstitial.events.LOAD_FAIL'],
  'interstitial.load': ['LOADED', 'interstitial', 'admob.interstitial.events.LOAD'],
  'interstitial.dismiss': ['COMPLETED', 'interstitial', 'admob.interstitial.events.CLOSE'],
  'rewarded.loadfail': ['LOAD_ERROR', 'rewarded', 'admob.rewardvideo.events.LOAD_FAIL'],
  'rewarded.load': ['LOADED', 'rewarded', 'admob.rewardvideo.events.LOAD'],
  'rewarded.dismiss': ['COMPLETED', 'rewarded', 'admob.rewardvideo.events.CLOSE'],
};

export class AdMobEngine extends PluginEngine<AdMob> {
  protected readonly object = 'admob';
  private readonly ads = new Map<Kind, Ad>();
  private readonly tellers = new Map<string, 'page' | 'ad'>();

  protected async open(): Promise<void> {
    this.plugin.start();
    for (const name of Object.keys(events))
      document.addEventListener(`admob.${name}`, () => this.hearFrom('page', name));
  }

  protected fetch(attempt: Attempt): void {
    const { InterstitialAd, RewardedAd } = this.plugin;
    const placement = getConfigValue(attempt.channel, 'plname');
    const adUnitId = `${this.find('appId')}/${placement}`;
    const ad = new (attempt.isRewarded ? RewardedAd : InterstitialAd)({ ...(placement && { adUnitId }), npa: 1 });
    this.ads.set(kindOf(attempt), ad);
    if (!attempt.isRewarded)
      for (const name of ['loadfail', 'load', 'dismiss'])
        ad.on(name, () => this.hearFrom('ad', `interstitial.${name}`));
    ad.load();
  }

  protected show(attempt: Attempt): void {
    this.ads.get(kindOf(attempt))!.show();
  }

  /** The page, the ad or both tell of an event. Whoever was first with it is listened to. */
  private hearFrom(teller: 'page' | 'ad', name: string): void {
    if (!this.tellers.has(name)) this.tellers.set(name, teller);
    if (this.tellers.get(name) === teller) this.hear(events[name]!);
  }
}
