import type { DisplayObject } from '../../display/DisplayObject';
import { MouseEvent } from '../../events/input/MouseEvent';
import { Capabilities } from '../../system/Capabilities';
import type { GameFramework } from '../framework/GameFramework';
import type { PopInfoTip } from '../framework/PopInfoTip';
import { listen, unlisten } from '../listen';
import { CHRClassStat } from '../tables/CHRClassStat';
import { CHRSkinStat } from '../tables/CHRSkinStat';
import { CHRWeaponStat } from '../tables/CHRWeaponStat';
import type { SpellKey } from '../tables/spells';
import type { BattleHud } from './BattleHud';
import { armySlot } from './CharacterMgr';
import { heroSpell } from './SpellMgr';

/** What a spell does, to whoever stands where it lands. */
const deeds: Readonly<Record<SpellKey, string>> = {
  arrow: 'Arrows rain on foes.',
  fire: 'Burns foes and throws them into the air.',
  ice: 'Hits foes again and again, and may freeze them.',
  tornado: 'A storm that walks on and throws foes about.',
  thunder: 'Three bolts for foes. The first one strikes where you point.',
  meteor: 'Falls on foes. Nothing hits harder.',
  poison: 'Bad air that makes foes weaker and weaker.',
  heal: 'Heals your soldiers at once.',
  regen: 'Your soldiers get well again, little by little.',
  resurrect: 'Wakes those who fell asleep, wherever they lie. They fight for you.',
  haste: 'Your soldiers are faster for a while.',
  slow: 'Foes are slower for a while.',
  stop: 'Foes cannot walk for a while.',
  rage: 'Your soldiers hit harder for a while.',
  shield: 'Your soldiers take less harm for a while.',
  mini: 'Foes are small and weak for a while.',
  giant: 'One of your soldiers is a giant for a while.',
  super: 'One of your soldiers is larger than a giant for a while.',
};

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

  /** Whether a click presses the button. A finger that has read what the button does was not there for that. */
  isPressed(): boolean {
    if (!Capabilities.isMobile || !this.tip?.parent) return true;
    if (this.tip.visible) return false;
    this.tip.destroy();
    return true;
  }

  showSpell(slot: 1 | 2 | 3 | 4 | 5 | 6 | 7): void {
    const { name, stat } = heroSpell(this.mGF, slot);
    this.show(this.ui.spell_cmd[`spell_${slot}`], stat.name, stat.costMana, deeds[name as SpellKey]);
  }

  private overSoldiers(event: MouseEvent): void {
    const { mGF, ui } = this;
    const slot = ([1, 2, 3, 4] as const).find(n => ui.unit_cmd[`unit_${n}`].contains(event.target as DisplayObject));
    if (!slot) return;
    const [classId, skinId, weaponId] = armySlot(mGF, slot);
    const [cls, skin, weapon] = [
      new CHRClassStat(classId),
      new CHRSkinStat(skinId),
      new CHRWeaponStat(classId, weaponId),
    ];
    const sum = (value: 'health' | 'power' | 'costMana'): int => cls[value] + skin[value] + weapon[value];
    const text = `${cls.name} with ${weapon.name}\n\nHealth\t\t${sum('health')}\nPower\t\t${sum('power')}`;
    this.show(ui.unit_cmd[`unit_${slot}`], skin.name, sum('costMana'), text);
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
