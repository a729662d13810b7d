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

  /** Before it knows who plays, it asks him to sign in, or isn't really there. */
  override request(attempt: Attempt): void {
    const isThere = this.host.sdk.adapter.getPlayer() !== null;
    attempt.tell(isThere ? AdStatus.LOADED : AdStatus.NOT_AVAILABLE);
  }

  start(attempt: Attempt): void {
    this.ads.show({ type: 'interstitial' }).result(() => attempt.tell(AdStatus.COMPLETED));
    setTimeout(() => attempt.tell(AdStatus.STARTED), SOON_MS);
  }
}
