import type { Json } from '../../core/DocumentStore';
import type { Sdk } from '../../Sdk';
import type { AdOverlay } from '../AdOverlay';
import type { Attempt } from '../engine';
import type { AdConfig } from '../provider';
import { applySetup } from './setup';

/** A channel of the partner's own ads: one of several things that it can show. */
export abstract class CrossPromoPlacement {
  /** With what the setup says for it. */
  protected config: AdConfig;
  protected isConfigured = false;

  constructor(
    protected readonly sdk: Sdk,
    protected readonly overlay: AdOverlay,
    channel: AdConfig,
  ) {
    this.config = channel;
  }

  applySetup(setup: Json): void {
    const config = applySetup(setup, this.config);
    if (!config) return;
    this.config = config;
    this.isConfigured = true;
  }

  /** Answered with LOADED, NOT_AVAILABLE, or COMPLETED where the player has waited for nothing. */
  abstract load(attempt: Attempt): void;
  /** Answered with COMPLETED. */
  abstract show(attempt: Attempt): void;
  /** Closes what is shown or loading. */
  hide(): void {}
  resize(): void {}

  protected get server(): string {
    return this.sdk.settings.ads.hosts.Corvane?.server ?? '';
  }
}
