import type { Sdk } from '../Sdk';
import { Ad } from './Ad';
import type { AdOverlay } from './AdOverlay';
import { AdSurface } from './AdSurface';
import type { AdSource } from './engine';
import { AdResult, getConfigValue, isAd, type AdConfig, type AdProvider, type Waiter } from './provider';

/** Errors know their text, though JSON doesn't; and some refer to themselves. */
function textOf(message: unknown): string {
  try {
    const text = String(message);
    return text === '[object Object]' ? JSON.stringify(message) : text;
  } catch {
    return 'Unknown error';
  }
}

/** What all providers share: whether the vendor can be used, and one ad at a time. */
export abstract class AdProviderBase implements AdProvider {
  /** Who fetches and shows its ads. */
  abstract readonly engine: AdSource;
  readonly surface: AdSurface;
  /** Nobody knows whether its ads are on the screen when they should be. They lie over the spinner. */
  readonly isUnsure: boolean = false;
  /** The ad on the screen that nobody waits for any more. */
  intruder: Ad | null = null;
  protected channels: readonly AdConfig[] = [];
  /** Shows wait until the vendor has answered, but only the first: then that is overdue. */
  protected vendor: 'asked' | 'overdue' | 'ready' | 'unusable' | 'unreachable' = 'asked';
  /** The one that somebody waits for or looks at, or that is fetched ahead. */
  private ad: Ad | null = null;
  /** The one before it. */
  private last: Ad | null = null;

  constructor(
    readonly sdk: Sdk,
    readonly overlay: AdOverlay,
    readonly name: string,
  ) {
    this.surface = new AdSurface(overlay, name);
  }

  get isShowing(): boolean {
    return this.ad?.step === 'shown';
  }

  get isLate(): boolean {
    return this.last?.step === 'late';
  }

  canShow(channel: AdConfig): boolean {
    return isAd(channel);
  }

  /** Milliseconds until there is a close button, -1 for none. */
  abstract closeDelayOf(step: 'loading' | 'showing'): number;

  setChannels(channels: readonly AdConfig[]): void {
    this.channels = channels;
  }

  configure(config: AdConfig): void {
    this.abort();
    this.vendor = 'asked';
  }

  show(channel: AdConfig, waiter: Waiter): void {
    const refuse = (result: AdResult, reason: string): void => {
      this.tellFailure(channel, reason);
      waiter.done(result);
    };
    if (!this.canShow(channel))
      return refuse(
        AdResult.NOT_AVAILABLE,
        `it has none of the type "${getConfigValue(channel, 'gamePlacementType')}"`,
      );
    if (this.vendor === 'unusable') return refuse(AdResult.INIT_FAILED, "it can't be used");
    if (this.vendor === 'overdue') return refuse(AdResult.NOT_AVAILABLE, "it hasn't answered yet");
    if (this.ad?.isAwaited) return refuse(AdResult.LOAD_FAILED, 'it shows one already');
    this.ad ??= new Ad(this, channel);
    this.ad.showTo(waiter, channel);
    this.proceed();
  }

  prepare(channel: AdConfig): void {
    if (this.ad || !this.canShow(channel)) return;
    this.ad = new Ad(this, channel);
    this.proceed();
  }

  /** Closes the ad for the player. */
  abort(): void {
    this.ad?.dismiss();
  }

  /** An ad is over, or given up. */
  forget(ad: Ad): void {
    if (ad === this.ad) this.ad = null;
    this.last = ad;
    if (this.vendor === 'asked') this.vendor = 'overdue';
  }

  report(type: 'request_ad' | 'complete_ad', message: unknown = ''): void {
    this.sdk.stats.reportAdEvent(type, textOf(message), this.name);
  }

  tellFailure(channel: AdConfig, reason: unknown = ''): void {
    const placement = getConfigValue(channel, 'gamePlacementName');
    this.sdk.log.log(`${this.name} had no ad for "${placement}": ${textOf(reason) || "it doesn't say why"}`);
  }

  protected setVendor(state: AdProviderBase['vendor']): void {
    this.vendor = state;
    if (state !== 'ready') this.ad?.tell('UNUSABLE');
    this.proceed();
  }

  /** Who sets up a network sees no ads, and learns here why. */
  protected tellLack(network: string, names: readonly string[]): void {
    const places = `ads.hosts.${network} and ads.accounts.${network} of the settings`;
    this.sdk.log.log(`${network} can't show ads without "${names.join('", "')}": see ${places}`);
  }

  private proceed(): void {
    if (this.vendor === 'ready') this.ad?.tell('READY');
  }
}
