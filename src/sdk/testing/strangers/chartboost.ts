// Follows Chartboost's plugin for Cordova as it's known in December 2026: of a load that has failed it tells the page nothing.

import { AD_MS, sleep, type PhoneAds } from './phoneAds';

type Kind = 'InterstitialAd' | 'RewardedVideoAd';

/** The page's `chartboost`. It calls functions that the page has put into it, and breaks off where one is missing. */
export function chartboost({ comesAfter, hear }: PhoneAds) {
  const cached = new Set<string>();
  const tell = (event: string, place: string): void => (plugin as unknown as Record<string, Function>)[event]!(place);
  const preload = (kind: Kind) => async (place: string) => {
    hear(`preload${kind}`, place);
    const ms = comesAfter(place);
    if (ms === undefined) return;
    await sleep(ms);
    cached.add(kind + place);
    tell(`on${kind}Preloaded`, place);
    tell(`on${kind}Loaded`, place);
  };
  const show = (kind: Kind) => async (place: string) => {
    hear(`show${kind}`, place);
    if (!cached.delete(kind + place)) return;
    hear('on screen');
    tell(`on${kind}Shown`, place);
    await sleep(AD_MS);
    if (kind === 'RewardedVideoAd') tell(`on${kind}Completed`, place);
    tell(`on${kind}Hidden`, place);
  };
  const plugin = {
    setUp: (...values: string[]) => hear('setUp', ...values),
    preloadInterstitialAd: preload('InterstitialAd'),
    preloadRewardedVideoAd: preload('RewardedVideoAd'),
    showInterstitialAd: show('InterstitialAd'),
    showRewardedVideoAd: show('RewardedVideoAd'),
  };
  return plugin;
}
