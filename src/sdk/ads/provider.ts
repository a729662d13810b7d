/** What ad providers, their vendors' engines and the ad manager tell each other. */

/** Told by an engine to its provider. */
export const AdStatus = {
  INIT_FAILED: 0,
  INITED: 1,
  NOT_AVAILABLE: 2,
  LOADED: 3,
  LOAD_ERROR: 4,
  STARTED: 5,
  USER_CLOSED: 6,
  COMPLETED: 7,
  CLICKED: 8,
  CREATED: 9,
} as const;
export type AdStatus = (typeof AdStatus)[keyof typeof AdStatus];

/** Asked of the overlay on which ads are shown. */
export const AdVisibility = {
  SHOW: 0,
  HIDE: 1,
  HIDE_SPINNER: 2,
  REMOVE_CLOSE_BUTTON: 3,
  HIDE_AFTER_END: 4,
  SHOW_SPINNER: 5,
} as const;
export type AdVisibility = (typeof AdVisibility)[keyof typeof AdVisibility];

export const AdProviderState = {
  IDLE: 0,
  INIT_FAILED: 1,
  INITED: 2,
  LOADING: 3,
  LOADED: 4,
  DONE: 5,
  SHOWING: 6,
} as const;
export type AdProviderState = (typeof AdProviderState)[keyof typeof AdProviderState];

/** How a show ended. */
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

/** A provider's entry in the ad configuration, or one of its channels with the placement that it belongs to. */
export type AdConfig = Readonly<Record<string, unknown>>;

/** One source of ads. Each show ends with exactly one call of its callback. */
export interface AdProvider {
  readonly name: string;
  /** The channels come first: `configure` may read them. */
  setChannels(channels: readonly AdConfig[]): void;
  configure(config: AdConfig): void;
  show(channel: AdConfig, done: (result: AdResult) => void): void;
  abort(): void;
  getProviderName(): string;
}
