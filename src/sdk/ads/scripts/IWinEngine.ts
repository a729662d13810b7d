import { pageObject } from '../../portals/PortalConsole';
import type { Attempt } from '../engine';
import { AdStatus } from '../provider';
import { VendorEngine } from '../VendorEngine';

const SHOW_MS = 15_000;

/** Ads of the portal, which doesn't tell when one is over. */
export class IWinEngine extends VendorEngine {
  protected override readonly closeReport = '';
  protected override isOutside = true;
  private ads!: { show(options: { type: 'interstitial' }): void };

  protected async load(): Promise<void> {
    this.ads = pageObject<{ ads: IWinEngine['ads'] }>('iConsole').ads;
  }

  override request(attempt: Attempt): void {
    attempt.tell(AdStatus.LOADED);
  }

  protected play(attempt: Attempt): void {
    this.ads.show({ type: 'interstitial' });
    this.begin(attempt);
    setTimeout(() => this.end(attempt, AdStatus.COMPLETED), SHOW_MS);
  }
}
