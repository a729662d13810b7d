import { BaseControl } from './BaseControl';

const arrows = {
  down: ['_downInterval', 40],
  up: ['_upInterval', 38],
  left: ['_leftInterval', 37],
  right: ['_rightInterval', 39],
} as const;
export type Arrow = keyof typeof arrows;

/** A control that can stand in for arrow keys. It holds one at a time. */
export abstract class ArrowKeysControl extends BaseControl {
  private __heldArrow: Arrow | null = null;

  protected __holdArrow(arrow: Arrow | null): void {
    const held = this.__heldArrow;
    if (arrow === held) return;
    this.__heldArrow = arrow;
    if (held) this.__releaseKey(arrows[held][0]);
    if (arrow) this.__pressKey(arrows[arrow][0], arrows[arrow][1]);
  }
}
