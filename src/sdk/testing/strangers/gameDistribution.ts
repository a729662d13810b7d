// Follows GameDistribution's HTML5 script as of December 2026.

interface Options {
  /** Hears whatever the game asks of the portal. */
  hear?: (name: string, value: unknown) => void;
}

/** So long after an ad there is no other one. */
const PAUSE_MS = 120_000;

/** The page's `gdsdk`. It tells everything to the listener that the page has put into `GD_OPTIONS`. */
export function gameDistribution({ hear = () => {} }: Options = {}) {
  let shownAt = -Infinity;
  let close = (): void => {};
  const tell = (name: string): void =>
    (globalThis as unknown as { GD_OPTIONS: { onEvent(event: { name: string }): void } }).GD_OPTIONS.onEvent({ name });
  return {
    AdType: { Interstitial: 'interstitial', Rewarded: 'rewarded' },
    async showAd(type: string): Promise<void> {
      hear('showAd', type);
      if (Date.now() - shownAt < PAUSE_MS) {
        // The game can go on all the same.
        tell('SDK_GAME_START');
        throw new Error('Too soon');
      }
      tell('SDK_GAME_PAUSE');
      await new Promise<void>(resolve => (close = resolve));
      shownAt = Date.now();
      tell('SDK_GAME_START');
    },
    /** For the test: the script has come. */
    begin: () => tell('SDK_READY'),
    /** For the test: the ad that is on the screen is over. */
    endAd: () => close(),
  };
}
