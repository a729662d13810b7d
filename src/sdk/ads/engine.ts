import type { Sdk } from '../Sdk';
import type { AdConfig, AdStatus, AdVisibility } from './provider';

/**
 * One way through "fetch an ad, show it, end". What a vendor answers late, after its attempt has ended, reaches nobody: whoever
 * listens to the vendor keeps the attempt that it was asked for, and tells that one.
 */
export interface Attempt {
  /** "preroll", "midroll", "rewarded", "interstitial" or a name of the game's own; some providers ask for all alike, under "". */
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
  readonly adContainer: HTMLElement;
  readonly videoElement: HTMLVideoElement;
  /** The owner's settings for this provider, empty texts where nothing was filled in. */
  readonly hosts: Readonly<Record<string, string>>;
  readonly accounts: Readonly<Record<string, string>>;
  /** INITED or INIT_FAILED, once. */
  inited(isReady: boolean): void;
  /** Shows, hides or clears what lies over the game. */
  show(visibility: AdVisibility): void;
  /** "request_ad" without a message, or "complete_ad" with how it went. */
  report(type: 'request_ad' | 'complete_ad', message?: unknown): void;
}

/** A vendor's code behind one interface. One is made for each provider; `initialize` may come again with another configuration. */
export interface AdEngine {
  /** Loads what the vendor needs. */
  initialize(config: AdConfig): void;
  /** Answered with LOADED, NOT_AVAILABLE or LOAD_ERROR. */
  request(attempt: Attempt): void;
  /** Shows what was loaded, maybe for an earlier attempt. Answered with STARTED, then COMPLETED, USER_CLOSED or LOAD_ERROR. */
  start(attempt: Attempt): void;
  /** Ends what is shown or loading. */
  close(): void;
  resize(width: number, height: number): void;
}

/** A provider, as a row of the table from which all are made. */
export interface AdProviderRow {
  /** As the configuration names it. */
  readonly name: string;
  /** Where it reports under another name. */
  readonly reportsAs?: string;
  /** "prepare" fetches the first ad as soon as the vendor is ready; "direct" waits until one is to be shown. */
  readonly flow: 'direct' | 'prepare';
  /** Milliseconds until the close button, as text, "-1" for none: while an ad is fetched, and while it is shown. */
  closeTimeouts(
    config: AdConfig,
    engine: AdEngine,
  ): { readonly request: string; readonly start: string; readonly isForced: boolean };
  /** A show while another one loads or runs: takes its place, or fails at once. */
  readonly secondShow: 'replaces' | 'fails';
  /** Asks for all placements alike. */
  readonly hasNoPlacementNames?: boolean;
  makeEngine(host: EngineHost): AdEngine;
}
