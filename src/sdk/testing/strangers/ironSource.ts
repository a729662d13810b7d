// Follows IronSource's plugin for Cordova as it's known in December 2026: it loads rewarded videos by itself, and interstitials when asked.

import { AD_MS, REFUSAL_MS, send, sleep, type PhoneAds } from './phoneAds';

interface Answers {
  onSuccess: (isThere?: boolean) => void;
}

/** The page's `IronSourceAds`. Its ads have no places. */
export function ironSource({ comesAfter, canShow, hear }: PhoneAds) {
  let hasInterstitial = false;
  let hasRewarded = false;
  const setRewarded = (available: boolean): void => {
    hasRewarded = available;
    send(window, 'rewardedVideoAvailabilityChanged', { available });
  };
  const loadRewarded = async (): Promise<void> => {
    const ms = comesAfter('rewarded');
    if (ms !== undefined) await sleep(ms);
    setRewarded(ms !== undefined);
  };
  return {
    init({ appKey, onSuccess }: Answers & { appKey: string }): void {
      hear('init', appKey);
      onSuccess();
      void Promise.resolve().then(loadRewarded);
    },
    validateIntegration: () => hear('validateIntegration'),
    async loadInterstitial(): Promise<void> {
      hear('loadInterstitial');
      const ms = comesAfter('interstitial');
      await sleep(ms ?? REFUSAL_MS);
      hasInterstitial = ms !== undefined;
      send(window, hasInterstitial ? 'interstitialLoaded' : 'interstitialFailedToLoad');
    },
    hasInterstitial: ({ onSuccess }: Answers) => onSuccess(hasInterstitial),
    hasRewardedVideo: ({ onSuccess }: Answers) => onSuccess(hasRewarded),
    async showInterstitial(): Promise<void> {
      if (!canShow()) return void send(window, 'interstitialShowFailed');
      hear('on screen');
      hasInterstitial = false;
      for (const name of ['interstitialWillOpen', 'interstitialShown']) send(window, name);
      await sleep(AD_MS);
      send(window, 'interstitialClosed');
    },
    async showRewardedVideo(): Promise<void> {
      if (!canShow()) return void send(window, 'rewardedVideoFailed');
      hear('on screen');
      setRewarded(false);
      send(window, 'rewardedVideoStarted');
      void loadRewarded();
      await sleep(AD_MS);
      for (const name of ['rewardedVideoEnded', 'rewardedVideoRewardReceived', 'rewardedVideoClosed'])
        send(window, name);
    },
  };
}
