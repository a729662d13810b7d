import { pageObject } from '../../portals/PortalConsole';
import { UNTOLD_MS, type Attempt } from '../engine';
import { AdStatus } from '../provider';
import { VendorEngine } from '../VendorEngine';

/** Ads of the portal, which doesn't tell when one is over. */
export class IWinEngine extends VendorEngine {
  override readonly closeReport = '';
  override readonly isOutside = true;
  readonly showMs = UNTOLD_MS;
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
