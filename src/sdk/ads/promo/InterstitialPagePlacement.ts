import { below } from '../../settings';
import type { Attempt } from '../engine';
import { AdStatus } from '../provider';
import { CrossPromoPlacement } from './CrossPromoPlacement';
import { typeOf } from './moreAppsType';
import { PageFrame } from './PageFrame';
import { describePlayer, fetchDocument, toQuery } from './requests';

/** A page of the partner between two rounds of the game, where it has one. */
export class InterstitialPagePlacement extends CrossPromoPlacement {
  private readonly frame = new PageFrame(this.overlay, {
    stepsBack: true,
    stepsOnce: /Firefox|Chrome|Opera/.test(this.sdk.storage.getBrowserName()),
  });

  load(attempt: Attempt): void {
    if (this.frame.isLoaded) attempt.tell(AdStatus.LOADED);
    else void this.request(attempt);
  }

  show(attempt: Attempt): void {
    this.frame.show(() => {
      this.hide();
      attempt.tell(AdStatus.COMPLETED);
    });
    attempt.tell(AdStatus.STARTED);
  }

  override hide(): void {
    this.frame.hide();
  }

  private async request(attempt: Attempt): Promise<void> {
    const type = typeOf(this.config);
    const player = describePlayer(this.sdk, { more_apps_type: type });
    const keys = ['platform', 'bundle', 'language', 'market', 'domain'];
    const reply = await fetchDocument(below(this.server, `/check_interstitial.php?${toQuery(player, keys)}`));
    // Pages of the other types would need a window, and nobody has asked for one.
    if (Number(reply?.available) !== 1 || type !== 'iframe') return attempt.tell(AdStatus.NOT_AVAILABLE);
    keys.splice(3, 0, 'more_apps_type');
    const address = below(this.server, `/interstitial.php?${toQuery(player, keys)}`);
    await this.frame.load(address);
    attempt.tell(AdStatus.LOADED);
  }
}
