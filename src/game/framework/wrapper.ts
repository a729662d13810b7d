/** What the game asks of the mobile wrapper, which it finds by name: without one it is played all the same. */
import type { Point } from '../../core/geom/Point';
import type { Stage } from '../../display/Stage';
import { Event } from '../../events/Event';
import { definitionOf } from '../../kernel/class';
import { scheduler } from '../../kernel/scheduler';
import { fitRectangle } from './fit';

export interface Wrapper {
  disableLeaderboard(): boolean;
  initializeAsync(bundleID: string): PromiseLike<unknown>;
  startGameAsync(): PromiseLike<unknown>;
  /** A text that the host keeps for the player. */
  user: { getData(): string | null; setData(text: string): void };
  /** Hears when a battle begins and how it ends: "win" or "lose", a score, and the mission that is next. */
  game: { start(): void; endAsync(result: string, score?: number, level?: int): PromiseLike<unknown> };
  /** Without an argument: the host's page with more games. */
  ui: { isElementAvailable(element?: string): boolean; openElement(element?: string): void };
}

const soon = (): Promise<void> => new Promise(resolve => scheduler.setTimeout(resolve, 0));

const none: Wrapper = {
  disableLeaderboard: () => true,
  initializeAsync: soon,
  startGameAsync: soon,
  user: { getData: () => '', setData() {} },
  game: { start() {}, endAsync: soon },
  ui: { isElementAvailable: () => false, openElement() {} },
};

export const wrapper = (): Wrapper => definitionOf<Wrapper>('com.quillfenlab::Quillfen') ?? none;

interface WrapperGamepad {
  /** Sends "viewport" events with the game's area to the stage, the first one at once. */
  initialize(stage: Stage, gameSize: Point, controls: readonly object[]): void;
}

/** Without a wrapper the game has the whole stage. */
const noGamepad: WrapperGamepad = {
  initialize(stage, { x: gameWidth, y: gameHeight }) {
    const fit = (): void => {
      const { stageWidth, stageHeight } = stage;
      const data = fitRectangle(stageWidth, stageHeight, gameWidth, gameHeight);
      stage.dispatchEvent(Object.assign(new Event('viewport'), { data }));
    };
    stage.addEventListener(Event.RESIZE, fit);
    fit();
  },
};

export const wrapperGamepad = (): WrapperGamepad =>
  definitionOf<WrapperGamepad>('com.quillfenlab::Gamepad') ?? noGamepad;
