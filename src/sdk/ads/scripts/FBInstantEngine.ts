import { FBInstantAdapter } from '../../portals/FBInstantAdapter';
import { pageObject } from '../../portals/PortalConsole';
import type { Attempt } from '../engine';
import { AdStatus } from '../provider';
import { VendorEngine } from '../VendorEngine';

interface PlatformAd {
  loadAsync(): Promise<void>;
  /** Rejected if the player doesn't see it to its end. */
  showAsync(): Promise<void>;
}

type Call = 'getInterstitialAdAsync' | 'getRewardedVideoAsync';

interface Platform extends Record<Call, (placementId: string) => Promise<PlatformAd>> {
  getSupportedAPIs(): string[];
}

const callFor = (attempt: Attempt): Call => (attempt.isRewarded ? 'getRewardedVideoAsync' : 'getInterstitialAdAsync');

/** Ads of the platform, which it gives only to a game that has started. One that was loaded in vain is there for the next show. */
export class FBInstantEngine extends VendorEngine {
  override readonly closeReport = '';
  override readonly isOutside = true;
  private platform!: Platform;
  private readonly ads = new Map<Call, PlatformAd>();

  protected async load(): Promise<void> {
    this.platform = pageObject('FBInstant');
  }

  override request(attempt: Attempt): void {
    this.fetch(attempt).then(
      isThere => attempt.tell(isThere ? AdStatus.LOADED : AdStatus.NOT_AVAILABLE),
      () => attempt.tell(AdStatus.NOT_AVAILABLE),
    );
  }

  start(attempt: Attempt): void {
    const call = callFor(attempt);
    const ad = this.ads.get(call);
    this.ads.delete(call);
    // The ad for the start of the game may be of the other kind.
    if (!ad) return attempt.tell(AdStatus.LOAD_ERROR);
    attempt.tell(AdStatus.STARTED);
    ad.showAsync().then(
      () => attempt.tell(AdStatus.COMPLETED),
      (error?: { code?: string }) =>
        attempt.tell(error?.code === 'USER_INPUT' ? AdStatus.USER_CLOSED : AdStatus.LOAD_ERROR),
    );
  }

  private async fetch(attempt: Attempt): Promise<boolean> {
    const { adapter } = this.host.sdk;
    const call = callFor(attempt);
    const key = attempt.isRewarded ? 'placementIdRewarded' : 'placementId';
    const placementId = this.find(key);
    if (!placementId) this.host.lacks(key);
    const hasStarted = adapter instanceof FBInstantAdapter && adapter.console.gameStarted;
    if (!hasStarted || !placementId || !this.platform.getSupportedAPIs().includes(call)) return false;
    if (this.ads.has(call)) return true;
    const ad = await this.platform[call](placementId);
    await ad.loadAsync();
    this.ads.set(call, ad);
    return true;
  }
}
