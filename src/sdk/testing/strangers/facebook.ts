// Follows version 8.0 of Facebook's script for Instant Games, the only one that is let in since September 30th, 2026.

interface Player {
  id: string;
  name: string;
}

interface Options {
  player?: string;
  /** The best players, who are friends as well, with their scores. Earlier versions told of such, of names and photos. */
  best?: (Player & { score: number })[];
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

const told = ({ id, name }: Player) => ({ getID: () => id, getName: () => name, getPhoto: () => 'data:image/png,' });

const refuse = (code: string): Promise<never> => Promise.reject(Object.assign(new Error(code), { code }));

/** The page's `FBInstant`. It has no names and photos of players, and no leaderboards. */
export function facebook({ player = 'me', best, accounts = {}, showAsync, hear = () => {} }: Options = {}) {
  let isStoring = false;
  const step =
    (name: string) =>
    async (value?: unknown): Promise<void> =>
      hear(name, value);
  const getAd = async (placementId: string) => {
    hear('getAd', placementId);
    return { loadAsync: () => (showAsync ? Promise.resolve() : refuse('ADS_NO_FILL')), showAsync: showAsync! };
  };
  const board = best && {
    setScoreAsync: step('setScoreAsync'),
    getEntriesAsync: async () =>
      best.map((each, i) => ({
        getScore: () => each.score,
        getFormattedScore: () => String(each.score),
        getRank: () => i + 1,
        getPlayer: () => told(each),
      })),
  };
  return {
    initializeAsync: step('initializeAsync'),
    startGameAsync: step('startGameAsync'),
    setLoadingProgress: (percent: number) => hear('setLoadingProgress', percent),
    getLocale: () => 'de_DE',
    getSupportedAPIs: () => ['getInterstitialAdAsync', 'getRewardedVideoAsync', 'payments.purchaseAsync'],
    getInterstitialAdAsync: getAd,
    getRewardedVideoAsync: getAd,
    getLeaderboardAsync: async () => board ?? refuse('CLIENT_UNSUPPORTED_OPERATION'),
    payments: { onReady: (listener: () => void) => listener() },
    context: { createAsync: step('createAsync'), chooseAsync: step('chooseAsync') },
    updateAsync: step('updateAsync'),
    switchGameAsync: step('switchGameAsync'),
    player: {
      ...(best && told(best.find(({ id }) => id === player)!)),
      getID: () => player,
      getConnectedPlayersAsync: async () => (best ?? []).map(told),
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
