import type { DisplayObject } from '../../display/DisplayObject';
import type { GameFramework } from '../framework/GameFramework';
import type { SymbolName } from '../symbols/contract';
import { create } from '../symbols/create';

export interface GameScreen extends DisplayObject {
  init(mGF: GameFramework, ...values: any[]): void;
  destroy(): void;
}

/** Shows the screen of a symbol. The one that makes way for it opens it first, and then destroys itself. */
export function openScreen<S extends GameScreen>(symbol: SymbolName, mGF: GameFramework, ...values: any[]): S {
  const screen = create<S>(symbol);
  screen.init(mGF, ...values);
  return screen;
}
