import { WContext3DBlendEquation as Equation, WContext3DBlendFactor as Factor } from '../../gpu/constants';
import { BlendMode } from '../blendModes';

/** Source factor, destination factor and equation, then the same for alpha; null: alpha blends like the colours. */
type Factors = readonly [Factor | null, Factor | null, Equation | null, Factor | null, Factor | null, Equation | null];

const { ADD, REVERSE_SUBTRACT } = Equation;
const { ONE, ZERO, SOURCE_ALPHA, ONE_MINUS_SOURCE_ALPHA, DESTINATION_ALPHA } = Factor;
const { ONE_MINUS_DESTINATION_ALPHA, ONE_MINUS_DESTINATION_COLOR } = Factor;

const NORMAL: Factors = [ONE, ONE_MINUS_SOURCE_ALPHA, ADD, null, null, null];

/** How the GPU blends each mode. Colours are multiplied by alpha, so a normal source counts in full. */
const blendFactors: Readonly<Record<int, Factors>> = {
  [BlendMode.SCREEN]: [ONE_MINUS_DESTINATION_COLOR, ONE, ADD, ONE, ONE_MINUS_SOURCE_ALPHA, ADD],
  [BlendMode.ADD]: [ONE, ONE, ADD, null, null, null],
  [BlendMode.SUBTRACT]: [ONE, ONE, REVERSE_SUBTRACT, ONE, ONE, ADD],
  [BlendMode.ALPHA]: [ZERO, SOURCE_ALPHA, ADD, null, null, null],
  [BlendMode.ERASE]: [ZERO, ONE_MINUS_SOURCE_ALPHA, ADD, null, null, null],
  [BlendMode.DISABLED]: [null, null, null, null, null, null],
  [BlendMode.INTERSECT_INTERCHANGE]: [ONE_MINUS_DESTINATION_ALPHA, SOURCE_ALPHA, ADD, ZERO, ONE, ADD],
  [BlendMode.ALPHA_RGB]: [ZERO, SOURCE_ALPHA, ADD, ONE, ONE, ADD],
  [BlendMode.ERASE_RGB]: [ZERO, ONE_MINUS_SOURCE_ALPHA, ADD, ONE, ONE, ADD],
  [BlendMode.INTERSECT]: [DESTINATION_ALPHA, SOURCE_ALPHA, ADD, null, null, null],
  [BlendMode.XOR]: [ONE_MINUS_DESTINATION_ALPHA, ONE_MINUS_SOURCE_ALPHA, ADD, null, null, null],
};

/** Modes without an entry blend like the normal one. */
export const blendFactorsOf = (mode: int): Factors => blendFactors[mode] ?? NORMAL;
