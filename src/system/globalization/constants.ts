/*
 * Defines the named values that the classes of this package take as arguments or report as status.
 * Code compares against these names, but callers may pass any text, so each place that reads a
 * value also has a branch for unknown ones.
 */
import { defineConstants } from '../../kernel/constants';
import { version } from '../../kernel/metaTags';

/**
 * One object serves all definitions below, so a change here reaches every one of them.
 */
const options = { final: true, tags: [version('10.1')], type: 'uint' };

/**
 * The Collator tests for SORTING alone: MATCHING and any unknown mode both lead to Intl's "search"
 * usage.
 */
export const CollatorMode = defineConstants(
  'flash.globalization::CollatorMode',
  { SORTING: 'sorting', MATCHING: 'matching' },
  options,
);

/** Only the first and the sixth are ever reported here. */
export const LastOperationStatus = defineConstants(
  'flash.globalization::LastOperationStatus',
  {
    NO_ERROR: 'noError',
    USING_FALLBACK_WARNING: 'usingFallbackWarning',
    USING_DEFAULT_WARNING: 'usingDefaultWarning',
    PARSE_ERROR: 'parseError',
    UNSUPPORTED_ERROR: 'unsupportedError',
    ERROR_CODE_UNKNOWN: 'errorCodeUnknown',
    PATTERN_SYNTAX_ERROR: 'patternSyntaxError',
    MEMORY_ALLOCATION_ERROR: 'memoryAllocationError',
    ILLEGAL_ARGUMENT_ERROR: 'illegalArgumentError',
    BUFFER_OVERFLOW_ERROR: 'bufferOverflowError',
    INVALID_ATTR_VALUE: 'invalidAttrValue',
    NUMBER_OVERFLOW_ERROR: 'numberOverflowError',
    INVALID_CHAR_FOUND: 'invalidCharFound',
    TRUNCATED_CHAR_FOUND: 'truncatedCharFound',
    INDEX_OUT_OF_BOUNDS_ERROR: 'indexOutOfBoundsError',
    PLATFORM_API_FAILED: 'platformAPIFailed',
    UNEXPECTED_TOKEN: 'unexpectedToken',
  },
  options,
);

/** Each script's digit zero. */
export const NationalDigitsType = defineConstants(
  'flash.globalization::NationalDigitsType',
  {
    EUROPEAN: 48,
    ARABIC_INDIC: 1632,
    EXTENDED_ARABIC_INDIC: 1776,
    NKO: 1984,
    DEVANAGARI: 2406,
    BENGALI: 2534,
    GURMUKHI: 2662,
    GUJARATI: 2790,
    ORIYA: 2918,
    TAMIL: 3046,
    TELUGU: 3174,
    KANNADA: 3302,
    MALAYALAM: 3430,
    THAI: 3664,
    LAO: 3792,
    TIBETAN: 3872,
    MYANMAR: 4160,
    MYANMAR_SHAN: 4240,
    KHMER: 6112,
    MONGOLIAN: 6160,
    LIMBU: 6470,
    NEW_TAI_LUE: 6608,
    BALINESE: 6992,
    SUNDANESE: 7088,
    LEPCHA: 7232,
    OL_CHIKI: 7248,
    VAI: 42528,
    SAURASHTRA: 43216,
    KAYAH_LI: 43264,
    CHAM: 43600,
    FULL_WIDTH: 65296,
    OSMANYA: 66720,
  },
  options,
);

/**
 * CUSTOM is a request to setDateTimeStyles to restore the initial style, and has no fields of its
 * own. NONE has none either, but with different effects: as a time style it leaves the time out,
 * as a date style it still gives a numeric date.
 */
export const DateTimeStyle = defineConstants(
  'flash.globalization::DateTimeStyle',
  { CUSTOM: 'custom', LONG: 'long', MEDIUM: 'medium', SHORT: 'short', NONE: 'none' },
  options,
);

/**
 * Both abbreviations lead to Intl's "short" width. FULL and unknown names lead to "long".
 */
export const DateTimeNameStyle = defineConstants(
  'flash.globalization::DateTimeNameStyle',
  { FULL: 'full', LONG_ABBREVIATION: 'longAbbreviation', SHORT_ABBREVIATION: 'shortAbbreviation' },
  options,
);

export const DateTimeNameContext = defineConstants(
  'flash.globalization::DateTimeNameContext',
  { FORMAT: 'format', STANDALONE: 'standalone' },
  options,
);
