/** How a placed character looks, and how a movie says so. */
import type { ColorTransform } from '../../core/geom/ColorTransform';
import type { Matrix } from '../../core/geom/Matrix';
import { Error } from '../../kernel/errors';
import { BlendMode } from '../../render2d/blendModes';
import { SWFColorTransformWithAlpha } from '../data/colorTransforms';
import type { IFilter } from '../data/filters';
import { SWFMatrix } from '../data/SWFMatrix';

/** Lengths are in pixels, angles in degrees clockwise. */
export interface Look {
  x?: number;
  y?: number;
  /** Both axes; `scaleX` and `scaleY` count on top of it. */
  scale?: number;
  scaleX?: number;
  scaleY?: number;
  rotation?: number;
  /** In place of all of the above. */
  matrix?: Matrix;
  alpha?: number;
  /** `alpha` counts on top of it. */
  color?: ColorTransform;
  blendMode?: string;
  filters?: readonly IFilter[];
  visible?: boolean;
  /** Of a morph: 0 is its start, 1 its end. */
  ratio?: number;
}

export function matrixOf({ x = 0, y = 0, scale = 1, scaleX = 1, scaleY = 1, rotation = 0, matrix }: Look): SWFMatrix {
  const result = new SWFMatrix();
  if (matrix) return result.__copyFrom(matrix);
  result.createBox(scale * scaleX, scale * scaleY, 0, 0, 0);
  return result.__rotate((rotation * Math.PI) / 180).__translate(x, y);
}

const terms = ['redMultiplier', 'greenMultiplier', 'blueMultiplier', 'alphaMultiplier'] as const;
const offsets = ['redOffset', 'greenOffset', 'blueOffset', 'alphaOffset'] as const;

export function colorOf({ alpha = 1, color }: Look): SWFColorTransformWithAlpha {
  const result = new SWFColorTransformWithAlpha();
  if (color) result.__copyFrom(color);
  result.alphaMultiplier *= alpha;
  result.hasMultTerms = terms.some(term => result[term] !== 1);
  result.hasAddTerms = offsets.some(offset => result[offset] !== 0);
  return result;
}

export function blendCodeOf({ blendMode = 'normal' }: Look): uint {
  const code = BlendMode.AMF.get(blendMode);
  if (code === undefined) throw new Error(`There is no blend mode "${blendMode}".`);
  return code;
}
