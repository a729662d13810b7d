// Follows the AdMob plugin for Cordova, `admob-plus-cordova`, in its versions 1.0.0, 1.28.0 and 2.0.0-alpha.19, by their own sources.

import { AD_MS, REFUSAL_MS, send, sleep, type PhoneAds } from './phoneAds';

type Kind = 'interstitial' | 'rewarded';

interface Options extends PhoneAds {
  version: '1.0' | '1.28' | '2.0';
  isIPhone?: boolean;
}

interface AdOptions {
  adUnitId?: string;
  npa?: unknown;
}

/** The page's `admob`. */
export function adMob({ version, comesAfter, canShow, hear, isIPhone = false }: Options) {
  /** By their ids the ads of the page know those of the phone. */
  const ads: Record<string, object> = {};
  const phoneAds: Record<string, { isThere: boolean }> = {};
  let count = 0;

  const adClass = (kind: Kind) =>
    class {
      private readonly id: string;
      private phoneAd?: { isThere: boolean };
      readonly on?: (name: string, listener: (event: Event) => void) => void;

      constructor(private readonly options: AdOptions) {
        // Later two ads of one unit have the same.
        this.id = version === '2.0' ? String(options.adUnitId) : String(++count);
        ads[this.id] = this;
        if (version === '1.0') return;
        this.on = (name, listener) =>
          document.addEventListener(`admob.ad.${name}`, event => {
            const { ad, adId } = event as Event & { ad: object; adId: string };
            if (version === '2.0' ? adId === this.id : ad === this) listener(event);
          });
      }

      async load(): Promise<void> {
        const { adUnitId, npa } = this.options;
        const phoneAd = (this.phoneAd ??= phoneAds[this.id] = { isThere: false });
        await Promise.resolve();
        if (!adUnitId) throw new Error('adUnitId is missing');
        // iPhones only read texts.
        hear('load', kind, adUnitId, isIPhone && typeof npa !== 'string' ? '' : `npa=${String(npa)}`);
        phoneAd.isThere = false;
        const ms = comesAfter(adUnitId);
        await sleep(ms ?? REFUSAL_MS);
        phoneAd.isThere = ms !== undefined;
        this.tell(phoneAd.isThere ? 'load' : 'loadfail');
        if (!phoneAd.isThere) throw new Error('No fill');
      }

      async show(): Promise<boolean> {
        await Promise.resolve();
        const phoneAd = phoneAds[this.id];
        if (!phoneAd?.isThere && version === '1.0') throw new Error('Ad is not loaded');
        if (!phoneAd?.isThere) return false;
        phoneAd.isThere = !canShow();
        this.tell(phoneAd.isThere ? 'showfail' : 'show');
        if (phoneAd.isThere) return true;
        hear('on screen');
        setTimeout(() => this.tell('dismiss'), AD_MS);
        return true;
      }

      private tell(name: string): void {
        const details = version === '1.0' ? {} : { adId: this.id, ad: ads[this.id] };
        const families = { '1.0': [kind], '1.28': ['ad', kind], '2.0': ['ad'] };
        for (const family of families[version]) send(document, `admob.${family}.${name}`, details);
      }
    };

  return { start: async () => hear('start'), InterstitialAd: adClass('interstitial'), RewardedAd: adClass('rewarded') };
}
