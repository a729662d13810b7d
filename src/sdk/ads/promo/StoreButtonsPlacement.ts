import { below } from '../../settings';
import type { Attempt } from '../engine';
import { AdStatus } from '../provider';
import { CrossPromoPlacement } from './CrossPromoPlacement';
import { describePlayer, fetchDocument, toQuery } from './requests';

/** The panel with links to the game in the stores of phones. It's there as soon as the partner has told of them. */
export class StoreButtonsPlacement extends CrossPromoPlacement {
  override applySetup(): void {
    const { adapter, storage, storeButtons } = this.sdk;
    const player = describePlayer(this.sdk);
    if (adapter.portal.linksByGame) player.bundle = storage.getAppId();
    const query = toQuery(player, ['platform', 'bundle', 'language']);
    storeButtons.fill(() => fetchDocument(below(this.server, `/store_buttons.php?${query}`)));
  }

  load(attempt: Attempt): void {
    void this.sdk.storeButtons.isFilled.then(isFilled =>
      attempt.tell(isFilled ? AdStatus.LOADED : AdStatus.NOT_AVAILABLE),
    );
  }

  show(attempt: Attempt): void {
    this.sdk.storeButtons.show();
    attempt.tell(AdStatus.COMPLETED);
  }
}
