import { pageObject } from '../../portals/PortalConsole';
import { UNTOLD_MS, type Attempt } from '../engine';
import { AdStatus } from '../provider';
import { VendorEngine } from '../VendorEngine';

interface Fapi {
  initialized: boolean;
  invokeUIMethod(name: 'showAd'): void;
}

/** Ads of the portal, which doesn't tell when one is over. */
export class OkEngine extends VendorEngine {
  override readonly closeReport = '';
  override readonly isOutside = true;
  readonly showMs = UNTOLD_MS;
  private portal!: Fapi;

  protected async load(): Promise<void> {
    this.portal = pageObject('FAPI');
  }

  override request(attempt: Attempt): void {
    if (this.portal.initialized !== false) return super.request(attempt);
    this.host.report('request_ad');
    attempt.tell(AdStatus.LOAD_ERROR, 'Game is not started! Wait...');
  }

  start(attempt: Attempt): void {
    this.portal.invokeUIMethod('showAd');
    attempt.tell(AdStatus.STARTED);
  }
}
