/**
 * What the SDK asks of its ads. The core knows only this: whoever shows ads gives `Sdk` a function that makes one (`makeAdManager`).
 * Each callback comes exactly once, whether an ad was shown or not, and at once where nothing is to be shown.
 */
export interface AdManager {
  /** Fetches what is to be shown. Never rejected because a server fails: then there are no ads. */
  initializeAsync(): Promise<void>;
  /** Before the game starts. */
  showPreroll(done: () => void): void;
  onGameStarted(done: () => void): void;
  /** After each round. */
  showEndOfGame(done: () => void): void;
  afterEndOfGame(): void;
  /** The portal has started the game, and can have its first ad ready before it is needed. */
  preload(): void;
  /** True when the game should expect to be interrupted. */
  isPauseExpected(): boolean;
  isPlacementAvailable(name: 'more_apps' | 'logo_url'): boolean;
  showMoreGames(): void;
  openLogoLink(): void;
  /** Phone application only. The answer "PERSONALIZED" allows ads that know the player. */
  askConsent(answered: (answer: string) => void, failed: (reason: string) => void): void;
  setPersonalized(isAllowed: boolean): void;
  /** While an ad is on the screen, the start waits for it; otherwise no longer than ten seconds. */
  readonly isShowing: boolean;
  /** For crash reports that come from within an ad. Times in milliseconds. */
  readonly providerName: string;
  readonly providerShowTime: number;
  readonly waterFallTime: number;
}

/** Serves a page without ads. */
export const makeNoAds = (): AdManager => ({
  initializeAsync: () => Promise.resolve(),
  showPreroll: done => done(),
  onGameStarted: done => done(),
  showEndOfGame: done => done(),
  afterEndOfGame() {},
  preload() {},
  isPauseExpected: () => false,
  isPlacementAvailable: () => false,
  showMoreGames() {},
  openLogoLink() {},
  askConsent: (_, failed) => failed('no consent wnd'),
  setPersonalized() {},
  isShowing: false,
  providerName: '',
  providerShowTime: 0,
  waterFallTime: 0,
});
