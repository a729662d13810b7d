import type { Attempt } from '../engine';
import { loadVendorObject } from '../loadVendorScript';
import { AdStatus } from '../provider';
import { VendorEngine } from '../VendorEngine';

/** Puts ad breaks into its vendor's queue, and hears only when one is over. */
export class AdsByGoogleEngine extends VendorEngine {
  private queue!: { push(entry: object): void };

  protected async load(): Promise<void> {
    const address = `${this.host.hosts.server}/pagead/js/adsbygoogle.js?client=${encodeURIComponent(this.find('client'))}`;
    const channel = this.find('channel');
    const attributes = { ...(channel && { 'data-ad-channel': channel }), 'data-ad-frequency-hint': '30s' };
    this.queue = await loadVendorObject(address, 'adsbygoogle', { attributes });
    this.queue.push({ preloadAdBreaks: 'on' });
  }

  protected play(attempt: Attempt): void {
    const adBreakDone = (): void =>
      this.end(attempt, AdStatus.COMPLETED, "Unknown(googleads doesn't return error or success)");
    this.begin(attempt);
    this.queue.push({ type: 'preroll', adBreakDone });
  }
}
