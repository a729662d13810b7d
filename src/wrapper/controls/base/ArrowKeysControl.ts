import type { Rectangle } from '../../../core/geom/Rectangle';
import { BaseControl } from './BaseControl';

const arrows = {
  down: ['_downInterval', 40],
  up: ['_upInterval', 38],
  left: ['_leftInterval', 37],
  right: ['_rightInterval', 39],
} as const;
export type Arrow = keyof typeof arrows;

/** A control that comes to its finger and goes along with it. It can stand in for arrow keys, and holds one at a time. */
export abstract class ArrowKeysControl extends BaseControl {
  override readonly __isGrip = true;
  /** Where it rests, while its finger has it elsewhere. A new layout puts it to rest until the finger moves. */
  protected _oldControlBounds: Rectangle | null = null;
  private __heldArrow: Arrow | null = null;

  override updateRectScale(scale: number): void {
    super.updateRectScale(scale);
    this._oldControlBounds = null;
  }

  override onMouseUp(x: number, y: number, pointerID: int): void {
    super.onMouseUp(x, y, pointerID);
    if (this._oldControlBounds) this._controlModel.controlBounds = this._oldControlBounds;
    this._oldControlBounds = null;
  }

  protected __holdArrow(arrow: Arrow | null): void {
    const held = this.__heldArrow;
    if (arrow === held) return;
    this.__heldArrow = arrow;
    if (held) this.__releaseKey(arrows[held][0]);
    if (arrow) this.__pressKey(arrows[arrow][0], arrows[arrow][1]);
  }
}
