import { pageObject } from '../../portals/PortalConsole';
import type { Attempt } from '../engine';
import { AdStatus } from '../provider';
import { VendorEngine } from '../VendorEngine';

/** Ads of the portal, which doesn't tell when one is over. */
export class IWinEngine extends VendorEngine {
  override readonly closeReport = '';
  override readonly isOutside = true;
  /** As long as anybody is to wait for an ad that may not be there. A longer one lies over the game. */
  readonly showMs = 10_000;
  private ads!: { show(options: { type: 'interstitial' }): void };

  protected async load(): Promise<void> {
    this.ads = pageObject<{ ads: IWinEngine['ads'] }>('iConsole').ads;
  }

  override request(attempt: Attempt): void {
    attempt.tell(AdStatus.LOADED);
  }

  start(attempt: Attempt): void {
    this.ads.show({ type: 'interstitial' });
    attempt.tell(AdStatus.STARTED);
  }
}
