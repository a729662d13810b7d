import type { Json } from '../../core/DocumentStore';
import type { Sdk } from '../../Sdk';
import type { AdOverlay } from '../AdOverlay';
import type { Attempt } from '../engine';
import type { AdConfig } from '../provider';
import { applySetup, namesFor } from './setup';

/** A channel of the partner's own ads: one of several things that it can show. */
export abstract class CrossPromoPlacement {
  /** With what the setup says for it. */
  protected config: AdConfig;
  protected isConfigured = false;
  /** After so long the player gets a button that closes it, -1 for never. Pages may have no way out, or may not even have come. */
  readonly wayOutMs: number = 5000;

  constructor(
    protected readonly sdk: Sdk,
    protected readonly overlay: AdOverlay,
    channel: AdConfig,
  ) {
    this.config = channel;
  }

  applySetup(setup: Json): void {
    const config = applySetup(setup, this.config);
    if (config) {
      this.config = config;
      this.isConfigured = true;
      return;
    }
    const { gamePlacementName, plname } = this.config;
    const found = `the plname ${JSON.stringify(plname)} for Corvane in the placement "${String(gamePlacementName)}"`;
    const known = namesFor(setup, this.config).join(', ') || 'missing';
    this.sdk.log.log(`The ad configuration has ${found}; known are ${known}`);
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
