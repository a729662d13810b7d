// Follows AdColony's plugin for Cordova as it was when its network closed, in March 2024.

import { AD_MS, REFUSAL_MS, send, sleep, type PhoneAds } from './phoneAds';

/** The page's `AdColony`. */
export function adColony({ comesAfter, hear }: PhoneAds) {
  const request = async (zone: string): Promise<void> => {
    hear('request', zone);
    const ms = comesAfter(zone);
    await sleep(ms ?? REFUSAL_MS);
    send(document, ms === undefined ? 'AdColonyRequestNotFilled' : 'AdColonyRequestFilled');
  };
  return {
    configureWithAppID(...values: unknown[]): void {
      hear('configure', ...values);
      send(document, 'ConfigureSuccess');
    },
    requestInterstitial: () => request(''),
    requestInterstitialInZone: request,
    async showWithPresentingViewController(): Promise<void> {
      hear('on screen');
      send(document, 'AdColonyRequestOpened');
      await sleep(AD_MS);
      send(document, 'AdColonyRequestClosed');
    },
  };
}
