import { isMobile } from '../../../kernel/isMobile';
import type { Attempt } from '../engine';
import { loadVendorObject } from '../loadVendorScript';
import { AdStatus } from '../provider';
import { VendorEngine } from '../VendorEngine';

interface YandexSdk {
  adv: {
    showFullscreenAdv(options: {
      callbacks: {
        onOpen(): void;
        onClose(wasShown: boolean): void;
        onError(error: unknown): void;
        onOffline(): void;
      };
    }): void;
  };
}

const findDivs = (): Element[] => Array.from(document.body.children).filter(child => child.tagName === 'DIV');

/** Full-screen ads of the portal. */
export class YandexGamesEngine extends VendorEngine {
  override readonly isUnstoppable = true;
  override readonly closeReport = '';
  override isOutside = true;
  private vendor!: YandexSdk;

  protected async load(): Promise<void> {
    const games = await loadVendorObject<{ init(): Promise<YandexSdk> }>(this.host.hosts.script!, 'YaGames');
    this.vendor = await games.init();
  }

  start(attempt: Attempt): void {
    const { surface } = this.host;
    const div = surface.makeDiv();
    const others = findDivs();
    const onOpen = (): void => {
      // On a computer the portal puts its ad beside the game, under what the SDK shows.
      const isOurs = !isMobile(navigator) && attempt.isWanted;
      const found = isOurs ? findDivs().filter(found => !others.includes(found)) : [];
      div.append(...found);
      this.isOutside = !found.length;
      attempt.tell(AdStatus.STARTED);
    };
    const onClose = (wasShown: boolean): void => {
      if (wasShown) attempt.tell(AdStatus.COMPLETED, 'ad shown succesfully');
      else attempt.tell(AdStatus.NOT_AVAILABLE, 'Unknown error');
    };
    const onError = (error: unknown): void => attempt.tell(AdStatus.NOT_AVAILABLE, error ?? '');
    const onOffline = (): void => attempt.tell(AdStatus.NOT_AVAILABLE, "ad isn't available");
    surface.show();
    this.vendor.adv.showFullscreenAdv({ callbacks: { onOpen, onClose, onError, onOffline } });
  }
}
