/** What soldiers wear and hold. Frame N is look N; all have their origin where they are held, skins at the hips. */
import type { TimelineSymbolName } from '../../../src/game/symbols/contract';
import type { Character } from '../../../src/swf/author/Character';
import { Sheet } from '../../drawing/svg';
import type { GameMovie, Program } from '../GameMovie';

/** Skins and speakers, by names like "BODY_SKIN_231-13". */
export const skins = new Sheet('art/game/units/skins.svg');
/** Weapons and shields, by names like "WEAPON_BOW_279-6"; a "….icon" is 100 wide and high around its middle. */
export const weapons = new Sheet('art/game/units/weapons.svg');

/** Gloves are the same on both hands. */
const drawingOf: Partial<Record<TimelineSymbolName, TimelineSymbolName>> = {
  WEAPON_LEFT_HAND_244: 'WEAPON_RIGHT_HAND_245',
};

/** What a symbol shows on one of its frames. */
export function lookOf(movie: GameMovie, symbol: TimelineSymbolName, look: int): Character {
  const sheet = symbol === 'BODY_SKIN_231' ? skins : weapons;
  const id = `${drawingOf[symbol] ?? symbol}-${look}`;
  sheet.checkOrigin(id);
  return sheet.draw(movie, id);
}

const looks =
  (name: TimelineSymbolName): Program =>
  movie =>
    movie.clipOf(name, clip => {
      const placed = clip.place(lookOf(movie, name, 1));
      return frame => frame > 1 && placed.replace(lookOf(movie, name, frame));
    });

export const parts = {
  BODY_SKIN_231: looks('BODY_SKIN_231'),
  WEAPON_SWORD_228: looks('WEAPON_SWORD_228'),
  WEAPON_SHIELD_SWORD_232: looks('WEAPON_SHIELD_SWORD_232'),
  WEAPON_2HSWORD_234: looks('WEAPON_2HSWORD_234'),
  WEAPON_SPEAR_237: looks('WEAPON_SPEAR_237'),
  WEAPON_SHIELD_SPEAR_242: looks('WEAPON_SHIELD_SPEAR_242'),
  WEAPON_LEFT_HAND_244: looks('WEAPON_LEFT_HAND_244'),
  WEAPON_RIGHT_HAND_245: looks('WEAPON_RIGHT_HAND_245'),
  WEAPON_GUN_272: looks('WEAPON_GUN_272'),
  WEAPON_BOW_279: looks('WEAPON_BOW_279'),
  WEAPON_STAFF_283: looks('WEAPON_STAFF_283'),
};
