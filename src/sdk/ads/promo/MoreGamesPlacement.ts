import { isSafeLink } from '../../core/addresses';
import { bundleOf, readMarket } from '../../core/bundle';
import { SdkLoader, SdkMethod } from '../../core/SdkLoader';
import { isPhoneOffline, phone } from '../../phone';
import { below } from '../../settings';
import type { Attempt } from '../engine';
import { AdStatus } from '../provider';
import { CrossPromoPlacement } from './CrossPromoPlacement';
import { typeOf } from './moreAppsType';
import { PageFrame } from './PageFrame';
import { describePlayer, getPromoPlatform, toQuery } from './requests';

const OFFLINE_CHECK_MS = 1000;
/** For five seconds after a press most browsers let a page open a window; Safari only for one. */
const PRESS_MS = 4000;

const isBackKey = ({ key, keyCode }: KeyboardEvent): boolean => key === 'BACK' || keyCode === 16777238;

/** The partner's page with other games. */
export class MoreGamesPlacement extends CrossPromoPlacement {
  /** The player has asked for it, and can have enough of it at once. */
  override readonly wayOutMs = 0;
  private readonly frame = new PageFrame(this.overlay, {
    stepsBack: getPromoPlatform() !== 'ios',
    stepsOnce: this.sdk.isPhoneBuild || /Firefox|Chrome|Opera/.test(this.sdk.storage.getBrowserName()),
  });
  private address = '';
  private offlineWatch = 0;
  private leave = (): void => {};

  load(attempt: Attempt): void {
    if (this.frame.isLoaded) attempt.tell(AdStatus.LOADED);
    else if (!this.server || this.isReplaceable) attempt.tell(AdStatus.NOT_AVAILABLE);
    else void this.request(attempt);
  }

  show(attempt: Attempt): void {
    this.leave = () => {
      this.hide();
      attempt.tell(AdStatus.COMPLETED);
    };
    const type = typeOf(this.config);
    if (type !== 'iframe') {
      this.openWindow(type);
      return this.leave();
    }
    this.sdk.stats.sendEvent('more_apps_request');
    this.frame.show(this.leave);
    document.addEventListener('keyup', this.onKey);
    this.offlineWatch = window.setInterval(() => this.closeIfOffline(), OFFLINE_CHECK_MS);
    attempt.tell(AdStatus.STARTED);
  }

  override hide(): void {
    clearInterval(this.offlineWatch);
    document.removeEventListener('keyup', this.onKey);
    this.frame.hide();
  }

  /**
   * The page is on its way, and the press that has asked for it can open a window with other games instead. So what didn't come with one press
   * isn't waited for with the next, but may be there by then.
   */
  private get isReplaceable(): boolean {
    return !!this.sdk.settings.ads.moreGames && this.frame.isLoading;
  }

  private async request(attempt: Attempt): Promise<void> {
    this.leave = () => attempt.tell(AdStatus.COMPLETED);
    if (this.closeIfOffline()) return;
    const { accounts } = this.sdk.settings.ads;
    const player = describePlayer(this.sdk, { more_apps_type: typeOf(this.config), logo: 'quillfen' });
    if (phone()?.config) {
      player.platform = (await readMarket(this.sdk)) || player.platform!;
      player.bundle = bundleOf(this.sdk, player.platform);
      player.market = accounts.Corvane?.market || player.market!;
    } else if (this.sendsProgress()) player.user_id = this.saveProgress();
    const keys = ['platform', 'bundle', 'language', 'more_apps_type', 'market', 'domain', 'logo'];
    if (player.user_id) keys.push('user_id');
    this.address = below(this.server, `/?${toQuery(player, keys)}`);
    if (typeOf(this.config) !== 'iframe') return attempt.tell(AdStatus.LOADED);
    setTimeout(() => this.isReplaceable && attempt.tell(AdStatus.NOT_AVAILABLE), PRESS_MS);
    const serverAnswer = this.sdk.settings.ads.moreGames ? this.findServer() : undefined;
    const isLoaded = await this.frame.load(this.address, serverAnswer);
    attempt.tell(isLoaded ? AdStatus.LOADED : AdStatus.NOT_AVAILABLE);
  }

  private findServer(): Promise<boolean> {
    return fetch(this.server, { method: 'HEAD', mode: 'no-cors' }).then(
      () => true,
      () => false,
    );
  }

  private sendsProgress(): boolean {
    const { adapter, settings, storage } = this.sdk;
    return !!settings.partnerCloud && (!!adapter.portal.sharesProgress || storage.getAdConfigType() === 'no_adsense');
  }

  private saveProgress(): string {
    const { settings, storage } = this.sdk;
    const player = storage.getUserId();
    new SdkLoader().load({
      url: below(settings.partnerCloud, '/set/'),
      method: SdkMethod.POST,
      contentType: 'application/x-www-form-urlencoded',
      data: new URLSearchParams({ user_id: player, user_data: storage.getDocumentText() }).toString(),
    });
    return player;
  }

  private openWindow(type: 'blank' | 'window' | 'self'): void {
    const { clientWidth, clientHeight } = this.overlay.adContainer;
    const size = type === 'window' ? `,width=${clientWidth},height=${clientHeight}` : '';
    if (!isSafeLink(this.address)) return;
    if (type === 'self') location.assign(this.address);
    else window.open(this.address, '_blank', `noopener${size}`);
  }

  private closeIfOffline(): boolean {
    if (!isPhoneOffline()) return false;
    this.leave();
    if (this.sdk.isPhoneBuild) this.sdk.offlineWindow.show();
    return true;
  }

  private readonly onKey = (event: KeyboardEvent): void => {
    if (!this.sdk.isPhoneBuild || !isBackKey(event)) return;
    event.preventDefault();
    this.leave();
  };
}
