import { pageObject } from '../../portals/PortalConsole';
import type { Attempt } from '../engine';
import { AdStatus } from '../provider';
import { VendorEngine } from '../VendorEngine';

/** The portal tells within that time that it has no ad, and else only when one is over. */
const SOON_MS = 1000;

/** Ads of the portal, which doesn't tell when one begins. */
export class IWinEngine extends VendorEngine {
  override readonly isUnstoppable = true;
  override readonly closeReport = '';
  override readonly isOutside = true;
  private ads!: { show(options: { type: 'interstitial' }): { result(listener: () => void): void } };

  protected async load(): Promise<void> {
    this.ads = pageObject<{ ads: IWinEngine['ads'] }>('iConsole').ads;
  }

  /** While it asks the player to sign in it shows none. */
  override request(attempt: Attempt): void {
    attempt.tell(this.host.sdk.adapter.isOnScreen() ? AdStatus.NOT_AVAILABLE : AdStatus.LOADED);
  }

  start(attempt: Attempt): void {
    this.ads.show({ type: 'interstitial' }).result(() => attempt.tell(AdStatus.COMPLETED));
    setTimeout(() => attempt.tell(AdStatus.STARTED), SOON_MS);
  }
}
