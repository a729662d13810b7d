import type { Page } from 'playwright';

/** Leaves a save behind, as if somebody had played: a new game's, with this progress. */
export const saveProgress = (page: Page, progress: object): Promise<void> =>
  page.evaluate(values => {
    const { DataManager } = (window as any).__318ade40bc7865bd40725ee67b03f772.Game.Manager;
    const record = new DataManager();
    record.resetGameData();
    Object.assign(record, values).saveData();
  }, progress);
