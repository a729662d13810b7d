import { ColorTransform } from '../../core/geom/ColorTransform';
import type { DisplayObject } from '../../display/DisplayObject';
import type { GameFramework } from '../framework/GameFramework';
import type { BattleSystem } from './BattleSystem';
import { heroSpell } from './SpellMgr';

const lit = new ColorTransform();
const dark = new ColorTransform(0.36, 0.36, 0.5);

/** Tells at a glance which soldiers and spells there is mana and room for. */
export function darkenWhatMustWait(mGF: GameFramework, bSys: BattleSystem): void {
  const { ui, charMgr, battleMana: mana } = bSys;
  const hasRoom = bSys.battleAllySoldierOnScreen < bSys.PLAYER_UNIT_CAP;
  for (const slot of [1, 2, 3, 4] as const) {
    const isReady = hasRoom && charMgr.getRequirmentManaUnit(slot) <= mana;
    light(ui.unit_cmd[`unit_${slot}`], isReady);
    light(ui.unit_cmd[`weapon_${slot}`], isReady);
  }
  for (const slot of [1, 2, 3, 4, 5, 6, 7] as const) {
    const { level, stat } = heroSpell(mGF, slot);
    light(ui.spell_cmd[`spell_${slot}`], level === 0 || stat.costMana <= mana);
  }
}

/** Darkens what can't be paid. A colour that is set has the button drawn anew, even if it is the same. */
export function light({ transform }: DisplayObject, isReady: boolean): void {
  const color = isReady ? lit : dark;
  if (transform.colorTransform.redMultiplier !== color.redMultiplier) transform.colorTransform = color;
}
