/** Skins and weapons of soldiers, in the units of their clips, as plain boxes. */
import { timelineSymbols } from '../../../src/game/symbols/contract';
import { box, colorOf } from '../boxes';
import type { Program, Programs } from '../GameMovie';

type Box = readonly [x: number, y: number, width: number, height: number];

/** Frame N is look N; all have their origin where they are held, skins at the hips. */
const looks =
  (name: keyof typeof timelineSymbols, shape: Box, letter = ''): Program =>
  movie =>
    movie.clipOf(name, clip => {
      const { frames } = timelineSymbols[name];
      const drawn = Array.from({ length: frames }, (_, i) =>
        box(movie, shape, colorOf(i + name.length), { label: letter + (i + 1), size: 30 }),
      );
      const placed = clip.place(drawn[0]!);
      return frame => frame > 1 && placed.replace(drawn[frame - 1]!);
    });

const upright: Box = [-9, -130, 18, 150];
const shield: Box = [-28, -36, 56, 72];
const glove: Box = [-8, -20, 44, 40];

export const parts = {
  BODY_SKIN_231: looks('BODY_SKIN_231', [-45, -208, 90, 232]),
  WEAPON_SWORD_228: looks('WEAPON_SWORD_228', upright),
  WEAPON_SHIELD_SWORD_232: looks('WEAPON_SHIELD_SWORD_232', shield),
  WEAPON_2HSWORD_234: looks('WEAPON_2HSWORD_234', [-12, -170, 24, 200]),
  WEAPON_SPEAR_237: looks('WEAPON_SPEAR_237', [-6, -150, 12, 240]),
  WEAPON_SHIELD_SPEAR_242: looks('WEAPON_SHIELD_SPEAR_242', shield),
  WEAPON_LEFT_HAND_244: looks('WEAPON_LEFT_HAND_244', glove),
  WEAPON_RIGHT_HAND_245: looks('WEAPON_RIGHT_HAND_245', glove),
  WEAPON_GUN_272: looks('WEAPON_GUN_272', [-20, -16, 130, 32]),
  WEAPON_BOW_279: looks('WEAPON_BOW_279', [-6, -92, 20, 184]),
  WEAPON_STAFF_283: looks('WEAPON_STAFF_283', [-7, -150, 14, 230]),
  BODY_TANK_273: looks('BODY_TANK_273', [-80, -60, 160, 60], 'tank '),
  WHEELS_274: looks('WHEELS_274', [-70, -30, 140, 30], 'wheels '),
  HAND_275: looks('HAND_275', [-14, -14, 28, 28], 'h'),
  zombie_HAND1_333: looks('zombie_HAND1_333', [-14, -14, 28, 28], 'z'),
} satisfies Partial<Programs>;
