// Follows version 3 of CrazyGames' script, as its guide tells of it in December 2026.

interface PlayerSettings {
  disableChat: boolean;
  muteAudio: boolean;
}

interface Listeners {
  adStarted?: () => void;
  adFinished?: () => void;
  adError?: (error: { code: string; message: string }) => void;
}

interface Options {
  /** The player has switched off the sound before the game began. */
  isMuted?: boolean;
  /** What happens when an ad is asked for. */
  showAd?: (listeners: Listeners) => void;
  /** Hears whatever the game tells the portal. */
  hear?: (name: string, value?: unknown) => void;
}

const unfilled = { code: 'unfilled', message: 'No ad' };

/** The page's `CrazyGames`. */
export function crazyGames({
  isMuted = false,
  showAd = ({ adError }) => adError?.(unfilled),
  hear = () => {},
}: Options = {}) {
  let settings: PlayerSettings = { disableChat: false, muteAudio: isMuted };
  const settingsListeners: ((settings: PlayerSettings) => void)[] = [];
  return {
    SDK: {
      init: async () => {},
      ad: {
        requestAd(type: 'midgame' | 'rewarded', listeners: Listeners): void {
          hear('requestAd', type);
          showAd(listeners);
        },
      },
      game: {
        get settings(): PlayerSettings {
          return settings;
        },
        addSettingsChangeListener: (listener: (settings: PlayerSettings) => void) => settingsListeners.push(listener),
        gameplayStart: () => hear('gameplayStart'),
        gameplayStop: () => hear('gameplayStop'),
      },
    },
    /** For the test: the player presses the portal's button for the sound. */
    mute(muteAudio: boolean): void {
      settings = { ...settings, muteAudio };
      for (const listener of settingsListeners) listener(settings);
    },
  };
}
