/** Filters for placed characters. Lengths are in pixels, angles in degrees; `quality` is the number of passes, 1 to 15. */
import { Error } from '../../kernel/errors';
import { FilterBevel, FilterBlur, FilterColorMatrix, FilterDropShadow, FilterGlow, type Filter } from '../data/filters';
import { argb, type Color } from './styles';

interface Blur {
  blurX?: number;
  blurY?: number;
  quality?: uint;
}
interface Light extends Blur {
  strength?: number;
  isInner?: boolean;
  /** The object itself is cut out. */
  isKnockout?: boolean;
}

/**
 * The check is negated so that NaN, which fails both comparisons, throws as well; 0 and 16 throw,
 * 1 and 15 pass.
 */
function passesOf(quality: uint): uint {
  if (!(quality >= 1 && quality <= 15)) throw new Error(`A filter has 1 to 15 passes, not ${quality}.`);
  return quality;
}

/**
 * Fills the given filter in place and returns that same object, so callers must hand in a fresh
 * one.
 */
const make = <F extends Filter>(filter: F, members: Partial<F>): F => Object.assign(filter, members);

export const blur = ({ blurX = 4, blurY = 4, quality = 1 }: Blur = {}): FilterBlur =>
  make(new FilterBlur(1), { blurX, blurY, passes: passesOf(quality) });

export function glow(
  color: Color,
  { blurX = 6, blurY = 6, strength = 2, quality = 1, ...light }: Light = {},
): FilterGlow {
  // The remaining options are only read for `isInner` and `isKnockout`; both fall back to false.
  return make(new FilterGlow(2), {
    glowColor: argb(color),
    blurX,
    blurY,
    strength,
    passes: passesOf(quality),
    innerGlow: light.isInner ?? false,
    knockout: light.isKnockout ?? false,
    compositeSource: true,
  });
}

/**
 * Direction is given in degrees here, but `cast` turns it into radians for the filter: the default
 * of 45 becomes about 0.785.
 */
interface Directed extends Light {
  distance?: number;
  angle?: number;
}

/** What shadows and bevels have in common. */
const cast = ({
  distance = 4,
  angle = 45,
  blurX = 4,
  blurY = 4,
  strength = 1,
  quality = 1,
  isKnockout = false,
}: Directed) => ({
  blurX,
  blurY,
  angle: (angle * Math.PI) / 180,
  distance,
  strength,
  passes: passesOf(quality),
  knockout: isKnockout,
});

export function dropShadow(
  color: Color = 0,
  { isInner = false, hidesObject = false, ...light }: Directed & { hidesObject?: boolean } = {},
): FilterDropShadow {
  // `cast` knows nothing of inner shadows or of hiding the object, so both are set here.
  // `hidesObject` is inverted: hiding the object means leaving the source out of the result.
  return make(new FilterDropShadow(0), {
    ...cast(light),
    dropShadowColor: argb(color),
    innerShadow: isInner,
    compositeSource: !hidesObject,
  });
}

export function bevel(
  highlight: Color = 0xffffff,
  shadow: Color = 0,
  { isInner = true, isFull = false, ...light }: Directed & { isFull?: boolean } = {},
): FilterBevel {
  // Unlike a drop shadow, a bevel is inner by default, and its source is kept in every case.
  return make(new FilterBevel(3), {
    ...cast(light),
    highlightColor: argb(highlight),
    shadowColor: argb(shadow),
    innerShadow: isInner,
    compositeSource: true,
    onTop: isFull,
  });
}

/** Four rows, for red, green, blue and alpha: what each takes of the four channels, and a constant. */
export function colorMatrix(matrix: readonly number[]): FilterColorMatrix {
  if (matrix.length !== 20) throw new Error(`A colour matrix has 20 numbers, not ${matrix.length}.`);
  // The numbers are copied, so later changes to the caller's array don't reach the filter.
  return make(new FilterColorMatrix(6), { colorMatrix: [...matrix] });
}
