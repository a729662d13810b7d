import type { GameFramework } from '../framework/GameFramework';

/** So many pixels above the middle of the screen, a message leaves the fight to be seen. */
const ABOVE = 108;

export function tell({ utilMgr }: GameFramework, text: string, frames?: int): void {
  utilMgr.messagePop(text, frames).y = -ABOVE;
}
