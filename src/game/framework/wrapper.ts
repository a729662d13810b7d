/** What the game asks of the mobile wrapper, which it finds by name: without one it is played all the same. */
import { definitionOf } from '../../kernel/class';
import { scheduler } from '../../kernel/scheduler';

export interface Wrapper {
  disableLeaderboard(): boolean;
  initializeAsync(bundleID: string): PromiseLike<unknown>;
  startGameAsync(): PromiseLike<unknown>;
  /** A text that the host keeps for the player. */
  user: { getData(): string | null; setData(text: string): void };
}

const soon = (): Promise<void> => new Promise(resolve => scheduler.setTimeout(resolve, 0));

const none: Wrapper = {
  disableLeaderboard: () => true,
  initializeAsync: soon,
  startGameAsync: soon,
  user: { getData: () => '', setData() {} },
};

export const wrapper = (): Wrapper => definitionOf<Wrapper>('com.quillfenlab::Quillfen') ?? none;
