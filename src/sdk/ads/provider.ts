/** What ad providers, their vendors' engines and the ad manager tell each other. */

/** How an ad gets on, told by an engine to its provider. */
export const AdStatus = {
  NOT_AVAILABLE: 2,
  LOADED: 3,
  LOAD_ERROR: 4,
  STARTED: 5,
  USER_CLOSED: 6,
  COMPLETED: 7,
  CLICKED: 8,
} as const;
export type AdStatus = (typeof AdStatus)[keyof typeof AdStatus];

/** How a show ended. A rewarded ad is CLOSED only when it was seen to its end; who leaves it before gets ABORTED. */
export const AdResult = {
  INIT_FAILED: 0,
  LOAD_FAILED: 1,
  NOT_AVAILABLE: 2,
  CLOSED: 3,
  ABORTED: 4,
  PLACEMENT_NOT_READY: 5,
  NO_PLACEMENT: 6,
  ENDED: 7,
} as const;
export type AdResult = (typeof AdResult)[keyof typeof AdResult];

/** With these results there was no ad. The next provider may have one. */
export const failures: readonly AdResult[] = [AdResult.NOT_AVAILABLE, AdResult.INIT_FAILED, AdResult.LOAD_FAILED];

/** What a placement is for. Vendors' ads are interstitial or rewarded. */
export const PlacementType = {
  BANNER_TOP: 'banner_top',
  BANNER_BOTTOM: 'banner_bottom',
  INTERSTITIAL: 'interstitial',
  REWARDED: 'rewarded',
  VIDEO: 'video',
  MORE_APPS: 'more_apps',
  TASK_INSTALL: 'task_install',
  LOGO_URL: 'logo_url',
  STORE_BUTTONS: 'store_buttons',
  UNKNOWN: 'unknown',
} as const;
export type PlacementType = (typeof PlacementType)[keyof typeof PlacementType];

/**
 * A provider's entry in the ad configuration, or one of its channels. The ad manager adds to a channel what it belongs to:
 * "gamePlacementChannelID", "gamePlacementName" and "gamePlacementType".
 */
export type AdConfig = Readonly<Record<string, unknown>>;

/** A value of the configuration as text. Nothing, an empty text, 0 and false all mean that the other one counts. */
export function getConfigValue(config: AdConfig, key: string, otherwise = ''): string {
  const value = Object.prototype.hasOwnProperty.call(config, key) && config[key];
  return value && String(value) ? String(value) : otherwise;
}

/**
 * One source of ads. Each show ends with exactly one call of `done`, maybe before `show` returns; a vendor who says nothing is waited for
 * until `giveUp`. Where an ad comes onto the screen, `started` tells that first.
 */
export interface AdProvider {
  readonly name: string;
  /** The channels come first: `configure` may read them. */
  setChannels(channels: readonly AdConfig[]): void;
  configure(config: AdConfig): void;
  show(channel: AdConfig, done: (result: AdResult) => void, started?: () => void): void;
  /** Fetches an ad before somebody wants to see it. */
  prepare(channel: AdConfig): void;
  /** Ends a show that the player has waited for, or looked at, for too long. */
  giveUp(waitedMs: number): void;
  abort(): void;
}
