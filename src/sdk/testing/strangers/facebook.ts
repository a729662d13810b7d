// Follows version 8.0 of Facebook's script for Instant Games, the only one that is let in since September 30th, 2026.

interface Options {
  player?: string;
  /** What the portal keeps, by the players' ids, each as the object that was handed in. */
  accounts?: Record<string, Record<string, unknown>>;
  /** Whether it has ads. They last as long as `showAsync` isn't settled. */
  showAsync?: () => Promise<void>;
  /** Hears whatever the game tells the portal. */
  hear?: (name: string, value?: unknown) => void;
}

/** Texts that are JSON come back as what they say. */
function readBack(value: unknown): unknown {
  try {
    return JSON.parse(value as string);
  } catch {
    return value;
  }
}

const refuse = (code: string): Promise<never> => Promise.reject(Object.assign(new Error(code), { code }));

/** The page's `FBInstant`. It has no names and photos of players, and no leaderboards. */
export function facebook({ player = 'me', accounts = {}, showAsync, hear = () => {} }: Options = {}) {
  let isStoring = false;
  const told =
    (name: string) =>
    async (value?: unknown): Promise<void> =>
      hear(name, value);
  const getAd = async (placementId: string) => {
    hear('getAd', placementId);
    return { loadAsync: () => (showAsync ? Promise.resolve() : refuse('ADS_NO_FILL')), showAsync: showAsync! };
  };
  return {
    initializeAsync: told('initializeAsync'),
    startGameAsync: told('startGameAsync'),
    setLoadingProgress: (percent: number) => hear('setLoadingProgress', percent),
    getLocale: () => 'de_DE',
    getSupportedAPIs: () => ['getInterstitialAdAsync', 'getRewardedVideoAsync'],
    getInterstitialAdAsync: getAd,
    getRewardedVideoAsync: getAd,
    getLeaderboardAsync: () => refuse('CLIENT_UNSUPPORTED_OPERATION'),
    payments: { onReady: (listener: () => void) => listener() },
    context: { createAsync: told('createAsync'), chooseAsync: told('chooseAsync') },
    updateAsync: told('updateAsync'),
    switchGameAsync: told('switchGameAsync'),
    player: {
      getID: () => player,
      getConnectedPlayersAsync: async () => [],
      async getDataAsync(keys: string[]): Promise<Record<string, unknown>> {
        const kept = accounts[player] ?? {};
        return Object.fromEntries(keys.filter(key => key in kept).map(key => [key, readBack(kept[key])]));
      },
      async setDataAsync(data: Record<string, unknown>): Promise<void> {
        // One at a time.
        if (isStoring) return refuse('PENDING_REQUEST');
        isStoring = true;
        await Promise.resolve();
        accounts[player] = { ...accounts[player], ...data };
        isStoring = false;
      },
    },
  };
}
