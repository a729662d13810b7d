import type { Sdk } from '../Sdk';
import { Event, InternalEvent } from './events';
import { untilOver } from './withLimit';

export const GameState = { LOAD: 'load', IDLE: 'idle', PLAY: 'play', PAUSE: 'pause' } as const;

/** What moves the game into which state, from any other. */
const transitions = [
  [InternalEvent.SDK_INITED, GameState.LOAD],
  [InternalEvent.GAME_STARTED, GameState.IDLE],
  [Event.PAUSE, GameState.PAUSE],
  [Event.RESUME, GameState.PLAY],
] as const;

/** Where the game tells of its rounds. */
export interface GameApi {
  start(): void;
  startAsync(): Promise<void>;
  /** "win", "lose" or what else the game calls its ends. Without a level the SDK counts them. */
  endAsync(result: string, score?: number, level?: number): Promise<void>;
  abandon(score?: number, level?: number): void;
  pause(): void;
  resume(): void;
  getState(): string;
  /** True where the portal or an ad may interrupt the game. */
  readonly pauseIsExpected: boolean;
}

export function makeGameApi(sdk: Sdk): GameApi {
  const { adapter, crashes, hub, storage } = sdk;
  let state = 'not_initialized';
  const setState = (next: string): void => {
    state = next;
    hub.dispatch(InternalEvent.GAME_STATE_CHANGED);
  };
  for (const [event, next] of transitions) hub.on(event, () => setState(next));

  const keepRound = (score: number, level: number): void => {
    if (score >= 0) storage.setScore(score);
    if (level < 0) storage.setLevelAutoIncrement();
    if (storage.isLevelAutoIncrement()) storage.setLevel(storage.getLevel() + 1);
    else storage.setLevel(level);
  };

  const end = async (result: string): Promise<void> => {
    await adapter.endRoundAsync(result);
    setState(GameState.IDLE);
    const ads = sdk.adManager;
    if (!ads) return Promise.reject();
    await untilOver(new Promise<void>(resolve => ads.showEndOfGame(resolve)), () => ads.isShowing);
    ads.afterEndOfGame();
  };

  return {
    start() {
      adapter.start();
      setState(GameState.PLAY);
    },
    startAsync: () => crashes.watch(adapter.startRoundAsync().then(() => setState(GameState.PLAY))),
    endAsync(result, score = 0, level = -1) {
      keepRound(score, level);
      return crashes.watch(end(result));
    },
    abandon(score = 0, level = -1) {
      keepRound(score, level);
      adapter.endRoundAsync('abandon').catch(() => {});
      setState(GameState.IDLE);
    },
    pause: () => setState(GameState.PAUSE),
    resume() {
      sdk.muting.clear();
      adapter.goOn();
      setState(GameState.PLAY);
    },
    getState: () => state,
    get pauseIsExpected() {
      return !!adapter.portal.pausesGame || adapter.isLeaderboardEnabled() || !!sdk.adManager?.isPauseExpected();
    },
  };
}
