import type { GameFramework } from '../framework/GameFramework';

/** Those who have been told. */
const warned = new WeakSet<GameFramework>();

/**
 * Saves what a board or a battle has changed: phones end a game at any moment, and nobody there saves by hand. Where that is in vain, the
 * player hears it once: on the first map, before there is anything to lose.
 */
export function keepProgress(mGF: GameFramework): void {
  mGF.requestSave();
  if (mGF.datMgr.__isKept || warned.has(mGF)) return;
  warned.add(mGF);
  mGF.utilMgr
    .confirmDialogOk('Nothing is saved', 'There is no place to save this game. It lasts as long as the page.')
    .showDialog();
}
