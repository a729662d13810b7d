/** What players of segmented streams tell and are told. Nothing here makes use of it. */
import { AVResult } from '../../events/media/AVResult';
import { defineRecord } from '../../kernel/defineRecord';

const fixed = { prefix: 'm_', readonly: true } as const;
const open = { prefix: 'm_' } as const;

export const AVABRParameters = defineRecord(
  'flash.media::AVABRParameters',
  Object,
  [
    ['policy', 'String'],
    ['startBitsPerSecond', 'int'],
    ['minBitsPerSecond', 'int'],
    ['maxBitsPerSecond', 'int'],
  ],
  { ...open, constants: { AGGRESSIVE: 'aggressive', MODERATE: 'moderate', CONSERVATIVE: 'conservative' } },
);

export const AVABRProfileInfo = defineRecord(
  'flash.media::AVABRProfileInfo',
  Object,
  [
    ['bitsPerSecond', 'int'],
    ['width', 'int'],
    ['height', 'int'],
  ],
  fixed,
);

export const AVCaptionStyle = defineRecord(
  'flash.media::AVCaptionStyle',
  Object,
  [
    ['font', 'String', ''],
    ['fontColor', 'String', ''],
    ['fontEdge', 'String', ''],
    ['edgeColor', 'String', ''],
    ['backgroundColor', 'String', ''],
    ['fillColor', 'String', ''],
    ['fontOpacity', 'String', ''],
    ['backgroundOpacity', 'String', ''],
    ['fillOpacity', 'String', ''],
    ['size', 'String', ''],
  ],
  {
    ...open,
    takes: false,
    constants: {
      DEFAULT: 'default',
      MONOSPACE_WITH_SERIFS: 'monospaced_with_serifs',
      PROPORTIONAL_WITH_SERIFS: 'proportional_with_serifs',
      MONOSPACED_WITHOUT_SERIFS: 'monospaced_without_serifs',
      PROPORTIONAL_WITHOUT_SERIFS: 'proportional_without_serifs',
      CASUAL: 'casual',
      CURSIVE: 'cursive',
      SMALL_CAPITALS: 'small_capitals',
      BLACK: 'black',
      GRAY: 'gray',
      WHITE: 'white',
      BRIGHT_WHITE: 'bright_white',
      DARK_RED: 'dark_red',
      RED: 'red',
      BRIGHT_RED: 'bright_red',
      DARK_GREEN: 'dark_green',
      GREEN: 'green',
      BRIGHT_GREEN: 'bright_green',
      DARK_BLUE: 'dark_blue',
      BLUE: 'blue',
      BRIGHT_BLUE: 'bright_blue',
      DARK_YELLOW: 'dark_yellow',
      YELLOW: 'yellow',
      BRIGHT_YELLOW: 'bright_yellow',
      DARK_MAGENTA: 'dark_magenta',
      MAGENTA: 'magenta',
      BRIGHT_MAGENTA: 'bright_magenta',
      DARK_CYAN: 'dark_cyan',
      CYAN: 'cyan',
      BRIGHT_CYAN: 'bright_cyan',
      NONE: 'none',
      RAISED: 'raised',
      DEPRESSED: 'depressed',
      UNIFORM: 'uniform',
      LEFT_DROP_SHADOW: 'drop_shadow_left',
      RIGHT_DROP_SHADOW: 'drop_shadow_right',
      SMALL: 'small',
      MEDIUM: 'medium',
      LARGE: 'large',
    },
  },
);

export const AVCuePoint = defineRecord(
  'flash.media::AVCuePoint',
  Object,
  [
    ['dictionary', 'flash.utils::Dictionary'],
    ['localTime', 'Number'],
  ],
  fixed,
);

export const AVInsertionResult = defineRecord(
  'flash.media::AVInsertionResult',
  AVResult,
  [
    ['periodIndex', 'int'],
    ['insertedBeforeReadHead', 'Boolean'],
  ],
  fixed,
);

export const AVNetworkingParams = defineRecord(
  'flash.media::AVNetworkingParams',
  Object,
  [
    ['forceNativeNetworking', 'Boolean', false],
    ['readSetCookieHeader', 'Boolean', true],
    ['useCookieHeaderForAllRequests', 'Boolean', false],
  ],
  open,
);

export const AVPeriodInfo = defineRecord(
  'flash.media::AVPeriodInfo',
  Object,
  [
    ['localStartTime', 'Number'],
    ['virtualStartTime', 'Number'],
    ['duration', 'Number'],
    ['firstCuePointIndex', 'int'],
    ['lastCuePointIndex', 'int'],
    ['firstSubscribedTagIndex', 'int'],
    ['lastSubscribedTagIndex', 'int'],
    ['userData', 'int'],
    ['supportsTrickPlay', 'Boolean'],
    ['targetDuration', 'Number'],
  ],
  fixed,
);

export const AVTagData = defineRecord(
  'flash.media::AVTagData',
  Object,
  [
    ['data', 'String'],
    ['localTime', 'Number'],
  ],
  fixed,
);

export const AVTimeline = defineRecord(
  'flash.media::AVTimeline',
  Object,
  [
    ['type', 'String'],
    ['virtualStartTime', 'Number'],
    ['virtualDuration', 'Number'],
    ['firstPeriodIndex', 'int'],
    ['lastPeriodIndex', 'int'],
    ['complete', 'Boolean'],
  ],
  fixed,
);

export const AVTrackInfo = defineRecord(
  'flash.media::AVTrackInfo',
  Object,
  [
    ['description', 'String'],
    ['language', 'String'],
    ['defaultTrack', 'Boolean'],
    ['autoSelect', 'Boolean'],
    ['forced', 'Boolean'],
    ['activity', 'Boolean'],
    ['dataTrackInfoServiceType', 'String'],
    ['pid', 'int'],
  ],
  {
    ...fixed,
    constants: {
      DTI_608_CAPTIONS: 'DTI608Captions',
      DTI_708_CAPTIONS: 'DTI708Captions',
      DTI_WEBVTT_CAPTIONS: 'DTIWebVTTCaptions',
    },
  },
);
