import { pageObject } from '../../portals/PortalConsole';
import type { Attempt } from '../engine';
import { AdStatus } from '../provider';
import { VendorEngine } from '../VendorEngine';

interface Fapi {
  initialized: boolean;
  invokeUIMethod(name: 'showAd'): void;
}

/** Ads of the portal, which doesn't tell when one is over: the settings say how long they take. */
export class OkEngine extends VendorEngine {
  protected override readonly closeReport = '';
  protected override isOutside = true;
  private portal!: Fapi;

  protected async load(): Promise<void> {
    this.portal = pageObject('FAPI');
  }

  override request(attempt: Attempt): void {
    if (this.portal.initialized !== false) return super.request(attempt);
    this.attempt = attempt;
    this.host.report('request_ad');
    this.end(attempt, AdStatus.LOAD_ERROR, 'Game is not started! Wait...');
  }

  protected play(attempt: Attempt): void {
    this.portal.invokeUIMethod('showAd');
    this.begin(attempt);
    setTimeout(() => this.end(attempt, AdStatus.COMPLETED), Number(this.find('showMs')));
  }
}
