/** What soldiers wear and hold. Frame N is look N; all have their origin where they are held, skins at the hips. */
import { timelineSymbols, type TimelineSymbolName } from '../../../src/game/symbols/contract';
import { Sheet } from '../../drawing/svg';
import type { Program } from '../GameMovie';
import skinSource from './skins.svg?raw';
import weaponSource from './weapons.svg?raw';

/** Skins and speakers, by names like "BODY_SKIN_231-13". */
export const skins = new Sheet(skinSource);
/** Weapons and shields, by names like "WEAPON_BOW_279-6"; those with a long pole also have a "….head". */
export const weapons = new Sheet(weaponSource);

const looks =
  (name: TimelineSymbolName, sheet: Sheet, drawing: string = name): Program =>
  movie =>
    movie.clipOf(name, clip => {
      const drawn = Array.from({ length: timelineSymbols[name].frames }, (_, i) =>
        sheet.draw(movie, `${drawing}-${i + 1}`),
      );
      const placed = clip.place(drawn[0]!);
      return frame => frame > 1 && placed.replace(drawn[frame - 1]!);
    });

export const parts = {
  BODY_SKIN_231: looks('BODY_SKIN_231', skins),
  WEAPON_SWORD_228: looks('WEAPON_SWORD_228', weapons),
  WEAPON_SHIELD_SWORD_232: looks('WEAPON_SHIELD_SWORD_232', weapons),
  WEAPON_2HSWORD_234: looks('WEAPON_2HSWORD_234', weapons),
  WEAPON_SPEAR_237: looks('WEAPON_SPEAR_237', weapons),
  WEAPON_SHIELD_SPEAR_242: looks('WEAPON_SHIELD_SPEAR_242', weapons),
  WEAPON_LEFT_HAND_244: looks('WEAPON_LEFT_HAND_244', weapons, 'WEAPON_RIGHT_HAND_245'),
  WEAPON_RIGHT_HAND_245: looks('WEAPON_RIGHT_HAND_245', weapons),
  WEAPON_GUN_272: looks('WEAPON_GUN_272', weapons),
  WEAPON_BOW_279: looks('WEAPON_BOW_279', weapons),
  WEAPON_STAFF_283: looks('WEAPON_STAFF_283', weapons),
};
