import type { Attempt } from '../engine';
import { loadVendorObject } from '../loadVendorScript';
import { AdStatus } from '../provider';
import { VendorEngine } from '../VendorEngine';

/** What the vendor says of a break that is over. After anything else there was no ad. */
const statuses = new Map<string, AdStatus>([
  ['viewed', AdStatus.COMPLETED],
  ['dismissed', AdStatus.USER_CLOSED],
  ['notReady', AdStatus.LOAD_ERROR],
]);

/** Puts ad breaks into its vendor's queue. */
export class AdsByGoogleEngine extends VendorEngine {
  protected override readonly isUnstoppable = true;
  protected override isOutside = true;
  private queue!: { push(entry: object): void };
  private hasPreroll = false;

  protected async load(): Promise<void> {
    const address = `${this.host.hosts.server}/pagead/js/adsbygoogle.js?client=${encodeURIComponent(this.find('client'))}`;
    const channel = this.find('channel');
    const attributes = { ...(channel && { 'data-ad-channel': channel }), 'data-ad-frequency-hint': '30s' };
    this.queue = await loadVendorObject(address, 'adsbygoogle', { attributes });
    this.queue.push({ preloadAdBreaks: 'on' });
  }

  protected play(attempt: Attempt): void {
    const adBreakDone = ({ breakStatus = 'viewed' } = {}): void =>
      this.end(
        attempt,
        statuses.get(breakStatus) ?? AdStatus.NOT_AVAILABLE,
        "Unknown(googleads doesn't return error or success)",
      );
    // A page may have one, before the game, and isn't told when that begins.
    if (attempt.placement === 'preroll' && !this.hasPreroll) {
      this.hasPreroll = true;
      this.begin(attempt);
      this.queue.push({ type: 'preroll', adBreakDone });
    } else this.queue.push({ type: 'next', beforeAd: () => this.begin(attempt), adBreakDone });
  }
}
