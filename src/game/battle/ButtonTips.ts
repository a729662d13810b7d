import type { DisplayObject } from '../../display/DisplayObject';
import { MouseEvent } from '../../events/input/MouseEvent';
import type { GameFramework } from '../framework/GameFramework';
import type { PopInfoTip } from '../framework/PopInfoTip';
import { listen, unlisten } from '../listen';
import { pointer } from '../pointer';
import { statsOf, sumOf } from '../tables/soldier';
import type { BattleHud } from './BattleHud';
import { armySlot } from './CharacterMgr';
import { heroSpell } from './SpellMgr';

const DELAY = 8;
const GAP = 8;

/** Tells what a button sends, while the pointer or a finger rests on it. */
export class ButtonTips {
  private tip: PopInfoTip | null = null;

  constructor(
    private readonly mGF: GameFramework,
    private readonly ui: BattleHud,
  ) {
    listen(ui.unit_cmd, MouseEvent.MOUSE_OVER, this, this['overSoldiers']);
  }

  destroy(): void {
    unlisten(this.ui.unit_cmd, MouseEvent.MOUSE_OVER, this, this['overSoldiers']);
    this.tip?.destroy();
  }

  /** Whether a click presses the button. A long touch shows the button's tip; letting go then presses nothing. */
  isPressed(): boolean {
    if (!pointer.isFinger || !this.tip?.parent) return true;
    if (this.tip.visible) return false;
    this.tip.destroy();
    return true;
  }

  showSpell(slot: 1 | 2 | 3 | 4 | 5 | 6 | 7): void {
    const { stat } = heroSpell(this.mGF, slot);
    this.show(this.ui.spell_cmd[`spell_${slot}`], stat.name, stat.costMana, stat.desc);
  }

  private overSoldiers(event: MouseEvent): void {
    const { mGF, ui } = this;
    const slot = ([1, 2, 3, 4] as const).find(n => ui.unit_cmd[`unit_${n}`].contains(event.target as DisplayObject));
    if (!slot) return;
    const stats = statsOf(armySlot(mGF, slot));
    const [cls, skin, weapon] = stats;
    const text = `${cls.name} with ${weapon.name}\n\nHealth\t\t${sumOf(stats, 'health')}\nPower\t\t${sumOf(stats, 'power')}`;
    this.show(ui.unit_cmd[`unit_${slot}`], skin.name, sumOf(stats, 'costMana'), text);
  }

  /** Above the button, within the screen. */
  private show(button: DisplayObject, title: string, mana: int, text: string): void {
    const { mGF } = this;
    const tip = mGF.utilMgr.infoTip(button, DELAY, title, `Mana ${mana}`, text);
    const { x, y } = button.parent!;
    const middle = x + button.x + button.width / 2 - tip.width / 2;
    tip.x = Math.round(Math.min(Math.max(middle, GAP), mGF.screenWidth - tip.width - GAP));
    tip.y = Math.round(y - tip.height - GAP);
    this.tip = tip;
  }
}
