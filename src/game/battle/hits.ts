/** Who is reached by a blow, a missile or a spell, and what a weapon does to him. */
import { Matrix } from '../../core/geom/Matrix';
import { Rectangle } from '../../core/geom/Rectangle';
import type { DisplayObject } from '../../display/DisplayObject';
import type { DisplayObjectContainer } from '../../display/DisplayObjectContainer';
import { DisplayObjectInternal } from '../../display/internal/DisplayObjectInternal';
import { draw } from '../chance';
import type { ATKDamageStat } from '../tables/ATKDamageStat';
import type { Character } from './Character';
import type { Mortal } from './health';

const nobody: readonly Character[] = [];
const area = new Rectangle();
const body = new Rectangle();
const placed = new Matrix();

/**
 * The bounds of a unit's or a missile's box on the battlefield, whose layers lie on each other. `hitTestObject` would go by way
 * of the stage, and it passes over what is scrolled out of view.
 */
function boundsOf(box: DisplayObject, out: Rectangle): Rectangle {
  const { transform } = box.parent!.__internal;
  DisplayObjectInternal.__calculateAbsoluteTransform(box.__internal.transform._matrix, transform._matrix, placed);
  box.__internal.__getBounds(out.__identity(), placed);
  return out;
}

/** How high a unit can be hit. Its clip is higher: hats, the health bar and the arrow above a target belong to that. */
export const heightOf = (unit: Mortal): number => boundsOf(unit.bodyBox, body).height;

/** From where a unit shoots, and its numbers rise. */
export const chestOf = (unit: Mortal): number => unit.y - 0.7 * heightOf(unit);

/** Whom a blow or a spell of that side is for. */
export type Choice = (unit: Character, side: string) => boolean;

/** The units in a box whom that side has chosen. Who came first to the battlefield is first, but for the favourite, if there is one. */
export function unitsIn(
  units: DisplayObjectContainer,
  side: string,
  box: DisplayObject,
  isMeant: Choice,
  favourite?: Character,
): readonly Character[] {
  let found: Character[] | undefined;
  boundsOf(box, area);
  for (let i = 0, { numChildren } = units; i < numChildren; i++) {
    const unit = units.getChildAt(i) as Character | null;
    if (!unit || !isMeant(unit, side) || !boundsOf(unit.bodyBox, body).__intersects(area)) continue;
    if (unit === favourite) (found ??= []).unshift(unit);
    else (found ??= []).push(unit);
  }
  return found ?? nobody;
}

/** Whom that side may strike. */
export const isFoe: Choice = (unit, side) => unit.isEnableHit(side);
/** Whom that side may heal and strengthen. */
export const isFriend: Choice = (unit, side) => unit.isEnableUnitBoost(side);

export const foesIn = (units: DisplayObjectContainer, side: string, box: DisplayObject): readonly Character[] =>
  unitsIn(units, side, box, isFoe);

/** The unit nearest to a place, if one stands nearer than that. */
export function unitAt(
  units: DisplayObjectContainer,
  side: string,
  place: number,
  distance: number,
  isMeant: Choice,
): Character | undefined {
  let found: Character | undefined;
  for (let i = 0, { numChildren } = units; i < numChildren; i++) {
    const unit = units.getChildAt(i) as Character;
    const way = Math.abs(unit.x - place);
    if (way >= distance || !isMeant(unit, side)) continue;
    found = unit;
    distance = way;
  }
  return found;
}

/** A blow, an arrow or a bolt lands. The damage that it does. */
export function strike(unit: Character, attack: ATKDamageStat): int {
  const damage = unit.hitCalculate(attack);
  if (draw() < attack.addMini) unit.hitEffect('mini');
  if (draw() < attack.addSlow) unit.hitEffect('slow');
  if (draw() < attack.addStop) unit.hitEffect('stop');
  return damage;
}

/** Battles are full of swings and hits, and no two are equally loud. Whatever is heard, the battle's own chance stays as it is. */
export const anyForce = (): number => 0.75 + 0.25 * Math.random();
