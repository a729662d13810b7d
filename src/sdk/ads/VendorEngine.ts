import type { AdEngine, Attempt, EngineHost } from './engine';
import { AdStatus, getConfigValue, type AdConfig } from './provider';

/** These can have values of their own in the configuration. */
const named = ['preroll', 'midroll', 'interstitial'];

/**
 * An engine for a vendor who shows the ads with code of its own: a script, the page of a portal, a plugin of the phone application. Most
 * fetch an ad only when it is to be shown.
 */
export abstract class VendorEngine implements AdEngine {
  readonly closeReport: string = 'User closed ad';
  readonly isUnstoppable: boolean = false;
  readonly isOutside: boolean = false;
  protected config: AdConfig = {};

  constructor(protected readonly host: EngineHost) {}

  /** Makes the vendor ready; rejected where there is none. */
  protected abstract load(): Promise<unknown>;
  abstract start(attempt: Attempt): void;

  initialize(config: AdConfig): void {
    const { host } = this;
    this.config = config;
    // Shows don't wait for ever, but on a slow line the vendor may be there for the next one.
    this.load().then(
      () => host.inited(true),
      error => {
        host.sdk.log.debug(error);
        host.unreachable();
      },
    );
  }

  request(attempt: Attempt): void {
    this.host.report('request_ad');
    attempt.tell(AdStatus.LOADED);
  }

  stop(isClosed: boolean): void {}

  /** A value of the configuration, for an ad maybe one of its placement: "midroll_zone" comes before "zone". */
  protected find(key: string, attempt?: Attempt): string {
    const general = getConfigValue(this.config, key);
    return attempt && named.includes(attempt.placement)
      ? getConfigValue(this.config, `${attempt.placement}_${key}`, general)
      : general;
  }
}
