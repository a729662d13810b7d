import type { DisplayObject } from '../../display/DisplayObject';
import type { TextField } from '../../text/TextField';
import { TextFormat } from '../../text/TextFormat';
import type { PopInfoTip } from '../framework/PopInfoTip';
import type { GameFramework } from '../framework/GameFramework';
import { CHRClassStat } from '../tables/CHRClassStat';
import { CHRSkinStat } from '../tables/CHRSkinStat';
import { CHRWeaponStat } from '../tables/CHRWeaponStat';
import { items, kinds, type Kind } from '../tables/items';
import type { Outfit, Stat } from '../tables/soldier';

/** Where the columns after the first begin, in pixels. */
const COLUMNS = [94, 131, 224];
/** What stays between two columns when the first of them is too wide. */
const GAP = 6;

/** Large enough for phones, and close enough for the tip to hold all lines. */
const LETTERS = Object.assign(new TextFormat(), { size: 17, leading: -3 });
/** What an item doesn't change steps back behind what it does. */
const FAINT = Object.assign(new TextFormat(), { color: 0x9d8fca });

/** The stats of an item by its number; null for what is none of the three. */
export function statOfItem(item: int): Stat | null {
  const kind = items.get(item)?.kind;
  if (!kind) return null;
  const stat = kind === 'class' ? new CHRClassStat() : kind === 'look' ? new CHRSkinStat() : new CHRWeaponStat();
  stat.init2(item);
  return stat;
}

/** What the shop says of an item: of a look, who wears such; of a weapon, how strong it is beside those that it could take the place of. */
export function saidOf(item: int, army: readonly Outfit[]): string {
  const stat = statOfItem(item)!;
  if (!(stat instanceof CHRWeaponStat)) return stat.desc;
  const { classId }: Kind = kinds[items.get(item)!.kind];
  const { name } = new CHRClassStat(classId);
  const carriers = army.filter(([soldier]) => soldier === classId);
  const powers = carriers.map(([, , weapon]) => new CHRWeaponStat(classId, weapon).power);
  const inHand = [...new Set([Math.min(...powers), Math.max(...powers)])].join(' to ');
  const beside = carriers.length ? `Your ${name}'s: ${inHand}` : `No ${name} in your army`;
  // The element often decides more than the power, and names mislead.
  return `Power: ${stat.power}. ${beside}\n${[`Element: ${stat.getElementName()}`, stat.desc].filter(Boolean).join('. ')}`;
}

/** Of a share, as percent. */
const defense = (share: number): number => Math.min(Math.max(100 * share, -99), 99);

/** Tells what a class, a look or a weapon is good for, above its picture. The columns stand on the text's tabs. */
export function showItemTip(mGF: GameFramework, picture: DisplayObject, stat: Stat): PopInfoTip {
  const text = [
    `Health\t\t${stat.health}`,
    `Power\t\t${stat.power}${stat instanceof CHRWeaponStat ? `\t${stat.desc}` : ''}`,
    `Speed\t\t${stat.speed}`,
    `D.Melee\t\t${defense(stat.melee)}\t\tD.Slash\t   ${defense(stat.slash)}`,
    `D.Pierce\t\t${defense(stat.pierce)}\t\tD.Fire\t\t   ${defense(stat.fire)}`,
    `D.Ice\t\t\t${defense(stat.ice)}\t\tD.Thunder\t   ${defense(stat.thunder)}`,
    `Mana Cost\t\t${stat.costMana}`,
  ];
  const tip = mGF.utilMgr.infoTip(picture, 10, stat.name, '', text.join('\n'));
  tip.info.setTextFormat(LETTERS);
  for (const zero of tip.info.text.matchAll(/[^\t\r\n]+\t[\t ]*0(?![^\t\r\n])/g))
    tip.info.setTextFormat(FAINT, zero.index, zero.index + zero[0].length);
  setColumns(tip.info);
  tip.place();
  return tip;
}

/** A text has no tab stops: the last blank before each column is made as wide as it takes. */
function setColumns(field: TextField): void {
  const blanks: [index: int, letterSpacing: number][] = [];
  let start = 0;
  for (const line of field.text.split(/[\r\n]/)) {
    let shift = 0;
    [...line.matchAll(/\t[\t ]*/g)].forEach(({ index, 0: { length } }, column) => {
      const first = field.getCharBoundaries(start + index);
      const next = start + index + length;
      const last = field.getCharBoundaries(next - 1);
      // Nothing can be measured before the fonts are there.
      if (!first || !last) return;
      const spacing = Math.max(COLUMNS[column]!, first.x + shift + GAP) - (last.x + last.width + shift);
      blanks.push([next - 1, spacing]);
      shift += spacing;
    });
    start += line.length + 1;
  }
  for (const [index, letterSpacing] of blanks)
    field.setTextFormat(Object.assign(new TextFormat(), { letterSpacing }), index, index + 1);
}
