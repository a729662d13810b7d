import type { Size } from '../core/LayerManager';
import type { Sdk } from '../Sdk';
import type { AdSurface } from './AdSurface';
import type { AdConfig, AdResult, AdStatus } from './provider';

/**
 * One way through "fetch an ad, show it, end". What a vendor answers late, after its attempt has ended, reaches nobody: whoever
 * listens to the vendor keeps the attempt that it was asked for, and tells that one.
 */
export interface Attempt {
  /** "preroll", "midroll", "rewarded", "interstitial" or a name of the game's own. */
  readonly placement: string;
  readonly isRewarded: boolean;
  readonly channel: AdConfig;
  /** Size of the screen in its own pixels. */
  readonly width: number;
  readonly height: number;
  tell(status: AdStatus): void;
}

/** What an engine gets of the SDK and of the layer on which ads are shown. */
export interface EngineHost {
  readonly sdk: Sdk;
  /** The name under which it reports. */
  readonly name: string;
  readonly surface: AdSurface;
  /** The owner's settings for this provider. */
  readonly hosts: Readonly<Record<string, string>>;
  /** The provider's channels in the ad configuration. */
  getChannels(): readonly AdConfig[];
  /** Whether the vendor can be used. A later "no" holds until the next `initialize`. */
  inited(isReady: boolean): void;
  /** The vendor's code couldn't be had. The next show calls `initialize` again. */
  unreachable(): void;
  /** "request_ad" without a message, or "complete_ad" with how it went: a text, or an error as it was caught. */
  report(type: 'request_ad' | 'complete_ad', message?: unknown): void;
  /** A text of the configuration or the settings is empty, and nothing can be shown without it. */
  lacks(key: string): void;
  /** An ad is on the screen that nobody waits for any more and that can't be closed; or it has gone. */
  intrudes(isThere: boolean): void;
}

/**
 * A vendor's code behind one interface. What it throws in `request` or `start` is reported and ends the attempt with LOAD_ERROR.
 */
export interface AdEngine {
  /**
   * Loads what the vendor needs, then calls `inited`. Gets the provider's entry in the ad configuration, with the owner's account
   * values where that has none. May come again with another configuration.
   */
  initialize(config: AdConfig): void;
  /** Answered with LOADED, NOT_AVAILABLE or LOAD_ERROR. */
  request(attempt: Attempt): void;
  /** Shows what was loaded. Answered with STARTED, then COMPLETED, USER_CLOSED or LOAD_ERROR. */
  start(attempt: Attempt): void;
  /**
   * Ends what is shown or loading. The attempt has ended already, so there is nothing to tell, and only with `isReported` something to
   * report: that the player has closed it.
   */
  close(isReported: boolean): void;
  resize?(width: number, height: number): void;
}

export interface ShowRules {
  /** A show while another one loads or runs ends at once. Otherwise both end with the one ad. */
  readonly failsSecondShow?: boolean;
  /** How an ad ends that is closed from outside: CLOSED, unless it says something else. */
  readonly abortResult?: AdResult;
}

/** A provider, as a row of the table from which all are made. */
export interface AdProviderRow extends ShowRules {
  /** As the configuration names it. */
  readonly name: string;
  /** Where it reports under another name. */
  readonly reportsAs?: string;
  /** Hosts and account values without which it can't work: then the log says so, and no request leaves the page. */
  readonly needs: readonly string[];
  /** Its vendor doesn't tell whether an ad has begun. */
  readonly isSilent?: true;
  /** Fetches the ad for "preroll" as soon as the vendor is ready. Others wait until an ad is to be shown. */
  readonly preparesFirst?: boolean;
  /**
   * From which ad on there is a close button, after the configured "closeBtnTimeout": while one is fetched, if the game has started, and
   * while one is shown.
   */
  readonly closeButton?: {
    readonly loading?: 'first' | 'second';
    readonly showing: 'first' | 'second';
    /** It never comes earlier than this. */
    readonly leastMs?: number;
  };
  /** What the engine gets when the window changes: the size of the window, unless it says something else. */
  readonly resizesTo?: (sdk: Sdk) => Size;
  makeEngine(host: EngineHost): AdEngine;
}
