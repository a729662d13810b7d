import { InternalEvent } from '../../core/events';
import { phone } from '../../phone';
import type { Sdk } from '../../Sdk';
import type { AdOverlay } from '../AdOverlay';
import { AdProviderBase } from '../AdProviderBase';
import type { AdSource, Attempt } from '../engine';
import { AdStatus, getConfigValue, PlacementType, type AdConfig } from '../provider';
import type { CrossPromoPlacement } from './CrossPromoPlacement';
import { ImageInterstitialPlacement } from './ImageInterstitialPlacement';
import { InterstitialPagePlacement } from './InterstitialPagePlacement';
import { LogoLinkPlacement } from './LogoLinkPlacement';
import { MoreGamesPlacement } from './MoreGamesPlacement';
import { fetchSetup, readSetup } from './setup';
import { StoreButtonsPlacement } from './StoreButtonsPlacement';

type Kind = new (sdk: Sdk, overlay: AdOverlay, channel: AdConfig) => CrossPromoPlacement;

function kindFor(type: unknown): Kind | null {
  switch (type) {
    case PlacementType.INTERSTITIAL:
    case PlacementType.REWARDED:
      return phone() ? ImageInterstitialPlacement : InterstitialPagePlacement;
    case PlacementType.MORE_APPS:
      return MoreGamesPlacement;
    case PlacementType.LOGO_URL:
      return LogoLinkPlacement;
    case PlacementType.STORE_BUTTONS:
      return StoreButtonsPlacement;
    default:
      return null;
  }
}

/** The partner's own ads: other games, pages and links from its servers. */
export class CrossPromoProvider extends AdProviderBase implements AdSource {
  readonly engine = this;
  /** By the channel's id. */
  private readonly placements = new Map<unknown, CrossPromoPlacement>();
  private current: CrossPromoPlacement | undefined;
  private closeDelay = -1;

  constructor(sdk: Sdk, overlay: AdOverlay) {
    super(sdk, overlay, 'Corvane');
    sdk.hub.on(InternalEvent.WINDOW_RESIZE, () => this.placements.forEach(placement => placement.resize()));
  }

  override configure(config: AdConfig): void {
    super.configure(config);
    const delay = parseInt(getConfigValue(config, 'closeBtnTimeout'), 10);
    this.closeDelay = delay >= 0 ? delay : -1;
    this.placements.clear();
    for (const channel of this.channels) {
      const Placement = kindFor(channel.gamePlacementType);
      const id = channel.gamePlacementChannelID;
      if (Placement && !this.placements.has(id))
        this.placements.set(id, new Placement(this.sdk, this.overlay, channel));
    }
    if (phone()) void fetchSetup(this.sdk).then(() => this.applySetup());
    else this.applySetup();
  }

  /** Each placement knows itself what it can show. */
  override canShow(): boolean {
    return true;
  }

  closeDelayOf(step: 'loading' | 'showing'): number {
    return step === 'loading' ? this.closeDelay : this.current!.wayOutMs;
  }

  request(attempt: Attempt): void {
    this.current = this.placements.get(attempt.channel.gamePlacementChannelID);
    if (this.current) this.current.load(attempt);
    else attempt.tell(AdStatus.COMPLETED);
  }

  start(attempt: Attempt): void {
    this.current!.show(attempt);
  }

  stop(): void {
    this.current?.hide();
  }

  private applySetup(): void {
    const { accounts, hosts } = this.sdk.settings.ads;
    const texts = { ...hosts.Corvane, ...accounts.Corvane };
    const isSet = Object.values(texts).some(Boolean);
    if (!isSet) this.tellLack('Corvane', ['server']);
    const setup = isSet && readSetup(this.sdk);
    if (setup) this.placements.forEach(placement => placement.applySetup(setup));
    this.setVendor(setup ? 'ready' : 'unusable');
  }
}
