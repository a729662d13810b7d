import { DevicePlatform } from './core/BrowserInfo';
import { json } from './core/EmbeddedFiles';
import type { LeaderboardEntry } from './core/LeaderboardService';
import { Event } from './core/events';
import { forwarding } from './core/forwarding';
import { GameState, type GameApi } from './core/GameApi';
import type { Listener } from './core/SdkEventSource';
import { makeUserApi, type UserApi } from './core/UserApi';
import { phone } from './phone';
import { ServiceProvider } from './portals/portals';
import type { Sdk } from './Sdk';
import { Theme, UIElements, type UiApi } from './ui/UiApi';

/** The page's global object: everything that the game may ask of the SDK. */
export interface Quillfen {
  setDevelop(log: boolean, debug: boolean, force?: boolean): Quillfen;
  /** The element over which the SDK shows its windows. */
  setRoot(element: HTMLElement): Quillfen | undefined;
  isStandalone(): boolean;
  /** Runs scripts; with an app id, starts the SDK at the same time. */
  downloadAsync(urls: string | string[], sizes?: number | number[], appId?: string): Promise<void>;
  initializeAsync(appId: string): Promise<void>;
  setLoadingProgress(percent: number): void;
  startGameAsync(): Promise<void>;
  getLocale(): string;
  getServiceProvider(): string;
  getDevicePlatform(): string;
  getSDKVersion(): string;
  logEvent(...values: unknown[]): void;
  /** Each listener gets a list of the event's values. */
  on(event: string, listener: Listener): void;
  getLeaderboard(count?: number): LeaderboardEntry[];
  /** True where there was one to switch off: only before the start. */
  disableLeaderboard(): boolean;
  moreGames(): void;
  user: UserApi;
  game: GameApi;
  ui: UiApi;
  Event: typeof Event;
  GameState: typeof GameState;
  ServiceProvider: typeof ServiceProvider;
  DevicePlatform: typeof DevicePlatform;
  Theme: typeof Theme;
  UIElements: typeof UIElements;
  /** While the preroll runs, downloaded scripts wait here. */
  isPrerollShowed: boolean;
  evalArray: string[];
  newRoot: HTMLElement | null;
  /** An ad has the sound. */
  isMuted: boolean;
}

export function makeQuillfen(sdk: Sdk): Quillfen {
  const { adapter, hub, leaderboard, log, starter, storage } = sdk;
  /** The clone answers these as soon as there is one. */
  const shared = forwarding(sdk, clone => clone, {
    isStandalone: () => !!phone(),
    setLoadingProgress: (percent: number) => adapter.setLoadingProgress(percent),
    startGameAsync: () => starter.startGameAsync(),
    getLocale: () => adapter.getLocale() || storage.getLanguage(),
    getServiceProvider: () => adapter.name,
    getLeaderboard: (count?: number) => leaderboard.getLeaderboard('top', count),
    disableLeaderboard: () => !sdk.adManager && adapter.setLeaderboardDisabled(1),
    moreGames: () => sdk.adManager?.showMoreGames(),
  });
  const { version = '1.2' } = json('config.json') as { version?: string };
  const face: Quillfen = {
    ...shared,
    setDevelop(isLogging, isDebugging, isForced) {
      log.setDevelop(isLogging === true, isDebugging === true, isForced === true);
      sdk.clone?.setDevelop(isLogging, isDebugging, true);
      return face;
    },
    setRoot(element) {
      if (!sdk.clone) return starter.setRoot(element);
      sdk.clone.setRoot(element);
      return face;
    },
    downloadAsync: (urls, sizes, appId) => starter.downloadAsync(urls, sizes, appId),
    initializeAsync: appId => starter.initializeAsync(appId),
    getDevicePlatform: () => storage.getPlatform(),
    getSDKVersion: () => version,
    logEvent() {},
    on: (event, listener) => hub.on(event, listener),
    user: forwarding(sdk, clone => clone.user, makeUserApi(sdk)),
    game: forwarding(sdk, clone => clone.game, sdk.game),
    ui: forwarding(sdk, clone => clone.ui, sdk.ui),
    Event,
    GameState,
    ServiceProvider,
    DevicePlatform,
    Theme,
    UIElements,
    isPrerollShowed: false,
    evalArray: [],
    newRoot: null,
    get isMuted() {
      return sdk.muting.has('ad');
    },
    set isMuted(isMuted) {
      sdk.muting.set('ad', isMuted);
    },
  };
  return face;
}
