import type { DisplayObject } from '../../display/DisplayObject';
import type { PopInfoTip } from '../framework/PopInfoTip';
import type { GameFramework } from '../framework/GameFramework';
import { CHRClassStat } from '../tables/CHRClassStat';
import { CHRSkinStat } from '../tables/CHRSkinStat';
import { CHRWeaponStat } from '../tables/CHRWeaponStat';

export type ItemStat = CHRClassStat | CHRSkinStat | CHRWeaponStat;

/** The stats of an item by its number; null for what is none of the three. */
export function statOfItem(item: int): ItemStat | null {
  const isClass = item >= 2 && item <= 9;
  const stat = item > 80 ? new CHRWeaponStat() : item > 20 ? new CHRSkinStat() : isClass ? new CHRClassStat() : null;
  stat?.init2(item);
  return stat;
}

/** Of a share, as percent. */
const defense = (share: number): number => Math.min(Math.max(100 * share, -99), 99);

/** Tells what a class, a look or a weapon is good for, above its picture. The columns stand on the text's tabs. */
export function showItemTip(mGF: GameFramework, picture: DisplayObject, stat: ItemStat): PopInfoTip {
  const text = [
    `Health\t\t${stat.health}`,
    `Power\t\t${stat.power}${stat instanceof CHRWeaponStat ? `\t${stat.desc}` : ''}`,
    `Speed\t\t${stat.speed}`,
    `D.Melee\t\t${defense(stat.melee)}\t\tD.Slash\t   ${defense(stat.slash)}`,
    `D.Pierce\t\t${defense(stat.pierce)}\t\tD.Fire\t\t   ${defense(stat.fire)}`,
    `D.Ice\t\t\t${defense(stat.ice)}\t\tD.Thunder\t   ${defense(stat.thunder)}`,
    `Mana Cost\t\t${stat.costMana}`,
  ];
  return mGF.utilMgr.infoTip(picture, 10, stat.name, '', text.join('\n'));
}
