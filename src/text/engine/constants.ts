/*
 * Defines the text engine's named string values, a class for each group. A small helper registers
 * the plain groups under their package name with shared tags. `TextRotation` is written out as a
 * class, since it also turns its values into degrees for the line's transform.
 */
import { as3 } from '../../kernel/class';
import { defineConstants, type ConstantClass } from '../../kernel/constants';
import { version } from '../../kernel/metaTags';

const tags = [version('10')];
/**
 * The `const` type parameter keeps the literal types, so `ConstantClass` sees 'auto' and not just
 * string.
 */
const define = <const V extends Record<string, string>>(name: string, values: V): ConstantClass<V> =>
  defineConstants(`flash.text.engine::${name}`, values, { final: true, tags });

export const BreakOpportunity = define('BreakOpportunity', { AUTO: 'auto', ANY: 'any', NONE: 'none', ALL: 'all' });
export const CFFHinting = define('CFFHinting', { NONE: 'none', HORIZONTAL_STEM: 'horizontalStem' });
export const DigitCase = define('DigitCase', { DEFAULT: 'default', LINING: 'lining', OLD_STYLE: 'oldStyle' });
export const DigitWidth = define('DigitWidth', {
  DEFAULT: 'default',
  PROPORTIONAL: 'proportional',
  TABULAR: 'tabular',
});
export const FontLookup = define('FontLookup', { DEVICE: 'device', EMBEDDED_CFF: 'embeddedCFF' });
export const FontPosture = define('FontPosture', { NORMAL: 'normal', ITALIC: 'italic' });
export const FontWeight = define('FontWeight', { NORMAL: 'normal', BOLD: 'bold' });
export const JustificationStyle = define('JustificationStyle', {
  PUSH_IN_KINSOKU: 'pushInKinsoku',
  PUSH_OUT_ONLY: 'pushOutOnly',
  PRIORITIZE_LEAST_ADJUSTMENT: 'prioritizeLeastAdjustment',
});
export const Kerning = define('Kerning', { ON: 'on', OFF: 'off', AUTO: 'auto' });
export const LigatureLevel = define('LigatureLevel', {
  NONE: 'none',
  MINIMUM: 'minimum',
  COMMON: 'common',
  UNCOMMON: 'uncommon',
  EXOTIC: 'exotic',
});
/**
 * `SpaceJustifier` tests for UNJUSTIFIED and ALL_BUT_LAST only; with the other values it treats
 * the last line like the rest.
 */
export const LineJustification = define('LineJustification', {
  UNJUSTIFIED: 'unjustified',
  ALL_BUT_LAST: 'allButLast',
  ALL_INCLUDING_LAST: 'allIncludingLast',
  ALL_BUT_MANDATORY_BREAK: 'allButMandatoryBreak',
});
export const RenderingMode = define('RenderingMode', { NORMAL: 'normal', CFF: 'cff' });
export const TabAlignment = define('TabAlignment', {
  START: 'start',
  CENTER: 'center',
  END: 'end',
  DECIMAL: 'decimal',
});
/**
 * `TextLine.getBaselinePosition` has a case for each of these. A value added here without one
 * there ends in an ArgumentError.
 */
export const TextBaseline = define('TextBaseline', {
  ROMAN: 'roman',
  ASCENT: 'ascent',
  DESCENT: 'descent',
  IDEOGRAPHIC_TOP: 'ideographicTop',
  IDEOGRAPHIC_CENTER: 'ideographicCenter',
  IDEOGRAPHIC_BOTTOM: 'ideographicBottom',
  USE_DOMINANT_BASELINE: 'useDominantBaseline',
});
export const TextLineCreationResult = define('TextLineCreationResult', {
  SUCCESS: 'success',
  EMERGENCY: 'emergency',
  COMPLETE: 'complete',
  INSUFFICIENT_WIDTH: 'insufficientWidth',
});
/**
 * A line starts as INVALID and becomes so again when its block releases it. Only a VALID line can
 * be dumped.
 */
export const TextLineValidity = define('TextLineValidity', {
  VALID: 'valid',
  POSSIBLY_INVALID: 'possiblyInvalid',
  INVALID: 'invalid',
  STATIC: 'static',
});
export const TypographicCase = define('TypographicCase', {
  DEFAULT: 'default',
  TITLE: 'title',
  CAPS: 'caps',
  SMALL_CAPS: 'smallCaps',
  UPPERCASE: 'uppercase',
  LOWERCASE: 'lowercase',
  CAPS_AND_SMALL_CAPS: 'capsAndSmallCaps',
});

/**
 * The order carries the meaning: a place in this list times 90 is the angle, so entries must not
 * be moved or put in between.
 */
const turns: readonly string[] = ['rotate0', 'rotate90', 'rotate180', 'rotate270'];

export class TextRotation {
  static {
    as3(this, 'flash.text.engine::TextRotation', { final: true, meta: tags });
  }

  /**
   * The four turns must be spelled as in `turns`, or the conversion takes them for 0.
   */
  static readonly ROTATE_0: string = 'rotate0';
  static readonly ROTATE_90: string = 'rotate90';
  static readonly ROTATE_180: string = 'rotate180';
  static readonly ROTATE_270: string = 'rotate270';
  static readonly AUTO: string = 'auto';

  /** @internal In degrees; 0 for "auto". */
  static __convertToNumber(rotation: string | null): uint {
    // `indexOf` gives −1 for null, "auto" and unknown strings, which `Math.max` lifts to 0.
    // "rotate270" stands at 3 and gives 270, which `TextLine` then applies as −90.
    return Math.max(turns.indexOf(rotation!), 0) * 90;
  }
}
