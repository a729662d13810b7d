import { as3 } from '../kernel/class';
import { current } from '../kernel/current';
import type { DisplayObject } from './DisplayObject';
import { DisplayObjectInternal } from './internal/DisplayObjectInternal';

/** Behind everything that takes input. */
export class InteractiveObjectInternal extends DisplayObjectInternal {
  static {
    as3(this, 'flash.__native.display::InteractiveObjectInternal');
  }

  _mouseEnabled: boolean = true;

  override __isInteractive(): boolean {
    return true;
  }

  /** The on-screen keyboard is writing. */
  override __isKeyboardFocused(): boolean {
    return current.stage?.__nativeKeboardInstance?.isFocused() ?? false;
  }

  override __hitTest(
    x: number,
    y: number,
    shapeFlag: boolean,
    hits: DisplayObject[] | null,
    interactiveOnly: boolean,
    owner: DisplayObjectInternal,
  ): boolean {
    if (interactiveOnly && !this._mouseEnabled) return false;
    return super.__hitTest(x, y, shapeFlag, hits, interactiveOnly, owner);
  }
}
