/*
 * Lists the fill type codes and sorts them into solid, gradient and bitmap fills for layouts that
 * depend on the type. The name table doubles as the list of valid codes: `fillName` and
 * `knownType` both ask it. A new type therefore needs an entry in both `FillType` and `names`.
 */
import { Error } from '../../kernel/errors';
import type { Part } from '../layout';

/** What a shape can be filled with. */
export const FillType = {
  SOLID: 0x00,
  LINEAR: 0x10,
  RADIAL: 0x12,
  FOCAL: 0x13,
  REPEATING_BITMAP: 0x40,
  CLIPPED_BITMAP: 0x41,
  ROUGH_REPEATING_BITMAP: 0x42,
  ROUGH_CLIPPED_BITMAP: 0x43,
} as const;

const names = new Map<uint, string>([
  [FillType.SOLID, 'solid'],
  [FillType.LINEAR, 'linear gradient'],
  [FillType.RADIAL, 'radial gradient'],
  [FillType.FOCAL, 'focal radial gradient'],
  [FillType.REPEATING_BITMAP, 'repeating bitmap'],
  [FillType.CLIPPED_BITMAP, 'clipped bitmap'],
  [FillType.ROUGH_REPEATING_BITMAP, 'non-smoothed repeating bitmap'],
  [FillType.ROUGH_CLIPPED_BITMAP, 'non-smoothed clipped bitmap'],
]);

interface Filled {
  type: uint;
}
export const isSolid = ({ type }: Filled): boolean => type === FillType.SOLID;
export const isFocal = ({ type }: Filled): boolean => type === FillType.FOCAL;
export const isPlainGradient = ({ type }: Filled): boolean => type === FillType.LINEAR || type === FillType.RADIAL;
export const isGradient = (fill: Filled): boolean => isPlainGradient(fill) || isFocal(fill);
/**
 * Dropping the low two bits accepts 0x40 to 0x43 in one comparison: 0x43 >> 2 is 0x10, while 0x44
 * >> 2 is 0x11.
 */
export const isBitmap = ({ type }: Filled): boolean => type >> 2 === 0x10;
/** " (solid)"; nothing for types that there aren't. */
export const fillName = (type: uint): string => (names.has(type) ? ` (${names.get(type)})` : '');

/**
 * Serves reading and writing alike and touches no data; it only throws for a code without a name,
 * such as 0x11. It looks at `type`, so that member must be set before this part runs.
 */
const check = ({ type }: Filled): void => {
  if (!names.has(type)) throw new Error(`Unknown fill style type: 0x${type.toString(16)}`);
};
/** Stands behind the type: what follows a type that there isn't, nobody knows. */
export const knownType: Part = { read: check, write: check, members: [] };
