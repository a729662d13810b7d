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
  /** The page is on another site than the portal's own: the first call takes its time, and then all others throw. */
  isElsewhere?: boolean;
  /** What happens when an ad is asked for. */
  showAd?: (listeners: Listeners) => void;
  /** Hears whatever the game tells the portal. */
  hear?: (name: string, value?: unknown) => void;
}

const unfilled = { code: 'unfilled', message: 'No ad' };

/** The page's `CrazyGames`. */
export function crazyGames({
  isMuted = false,
  isElsewhere = false,
  showAd = ({ adError }) => adError?.(unfilled),
  hear = () => {},
}: Options = {}) {
  let settings: PlayerSettings = { disableChat: false, muteAudio: isMuted };
  const settingsListeners: ((settings: PlayerSettings) => void)[] = [];
  const enter = (): void => {
    if (isElsewhere) throw new Error('The SDK is disabled on this domain');
  };
  const told = (name: string) => (): void => {
    enter();
    hear(name);
  };
  return {
    SDK: {
      init: () => new Promise<void>(resolve => (isElsewhere ? setTimeout(resolve, 7000) : resolve())),
      ad: {
        requestAd(type: 'midgame' | 'rewarded', listeners: Listeners): void {
          enter();
          hear('requestAd', type);
          showAd(listeners);
        },
      },
      game: {
        get settings(): PlayerSettings {
          enter();
          return settings;
        },
        addSettingsChangeListener(listener: (settings: PlayerSettings) => void): void {
          enter();
          settingsListeners.push(listener);
        },
        gameplayStart: told('gameplayStart'),
        gameplayStop: told('gameplayStop'),
      },
    },
    /** For the test: the player presses the portal's button for the sound. */
    mute(muteAudio: boolean): void {
      settings = { ...settings, muteAudio };
      for (const listener of settingsListeners) listener(settings);
    },
  };
}
