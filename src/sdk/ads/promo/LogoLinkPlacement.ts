import { openWindow } from '../../core/addresses';
import { outermostHost } from '../../core/domain';
import type { Attempt } from '../engine';
import { AdStatus } from '../provider';
import { CrossPromoPlacement } from './CrossPromoPlacement';
import { describePlayer, fetchDocument, toQuery } from './requests';

/** Where the partner's logo in the game leads. */
export class LogoLinkPlacement extends CrossPromoPlacement {
  private address = this.sdk.settings.ads.accounts.Corvane?.logoLink ?? '';
  private isAvailable = false;

  /** Asks a service of its own. */
  override applySetup(): void {
    if (this.sdk.adapter.portal.isPartners) this.isAvailable = true;
    else void this.request();
  }

  load(attempt: Attempt): void {
    attempt.tell(this.isAvailable && this.address ? AdStatus.LOADED : AdStatus.NOT_AVAILABLE);
  }

  show(attempt: Attempt): void {
    openWindow(this.address);
    this.sdk.stats.sendEvent('logo', 'Quillfen');
    attempt.tell(AdStatus.COMPLETED);
  }

  private async request(): Promise<void> {
    const { adapter, settings, storage } = this.sdk;
    const service = settings.ads.hosts.Corvane?.logo;
    const player = describePlayer(this.sdk, { domain: outermostHost(this.sdk) });
    if (adapter.portal.linksByGame) player.bundle = storage.getAppId();
    const reply =
      service && (await fetchDocument(service + toQuery(player, ['platform', 'bundle', 'language', 'domain'])));
    if (!reply) return;
    this.isAvailable = true;
    if (reply.logourl) this.address = String(reply.logourl);
  }
}
