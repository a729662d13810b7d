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
  override readonly isUnstoppable = true;
  override readonly isOutside = true;
  private queue!: { push(entry: object): void };
  /** What a page has before the game, once. Its other breaks are between the rounds. */
  private readonly prerolls = [{ type: 'preroll' }];

  protected async load(): Promise<void> {
    const address = `${this.host.hosts.server}/pagead/js/adsbygoogle.js?client=${encodeURIComponent(this.find('client'))}`;
    const channel = this.find('channel');
    const attributes = { ...(channel && { 'data-ad-channel': channel }), 'data-ad-frequency-hint': '30s' };
    this.queue = await loadVendorObject(address, 'adsbygoogle', { attributes });
    // What most ad blockers put in the script's place takes all entries, and never answers.
    await new Promise<void>(onReady => this.queue.push({ preloadAdBreaks: 'on', onReady }));
  }

  start(attempt: Attempt): void {
    const adBreakDone = ({ breakStatus = 'viewed' } = {}): void =>
      attempt.tell(
        statuses.get(breakStatus) ?? AdStatus.NOT_AVAILABLE,
        "Unknown(googleads doesn't return error or success)",
      );
    // What some ad blockers put in the script's place calls all that it's given in one go. By then it's over, and nobody has seen an ad.
    const beforeAd = (): void => void setTimeout(() => attempt.tell(AdStatus.STARTED));
    const preroll = attempt.placement === 'preroll' && this.prerolls.pop();
    if (preroll) {
      // Nobody is told when that begins.
      beforeAd();
      this.queue.push({ ...preroll, adBreakDone });
    } else this.queue.push({ type: 'next', beforeAd, adBreakDone });
  }
}
