/*
 * Defines groups of named texts, each registered under its ActionScript name. Four of the groups
 * are marked final; the first three are not.
 */
import { defineConstants } from '../kernel/constants';

export const ImageDecodingPolicy = defineConstants('flash.system::ImageDecodingPolicy', {
  ON_DEMAND: 'onDemand',
  ON_LOAD: 'onLoad',
});

export const WorkerState = defineConstants('flash.system::WorkerState', {
  NEW: 'new',
  RUNNING: 'running',
  TERMINATED: 'terminated',
});

export const MessageChannelState = defineConstants('flash.system::MessageChannelState', {
  OPEN: 'open',
  CLOSING: 'closing',
  CLOSED: 'closed',
});

/**
 * `Capabilities.touchscreenType` takes its answers from this group.
 */
export const TouchscreenType = defineConstants(
  'flash.system::TouchscreenType',
  { FINGER: 'finger', STYLUS: 'stylus', NONE: 'none' },
  { final: true },
);

/**
 * Here each text is the same as its key, in capitals, unlike the other groups in this file.
 */
export const IMEConversionMode = defineConstants(
  'flash.system::IMEConversionMode',
  {
    ALPHANUMERIC_FULL: 'ALPHANUMERIC_FULL',
    ALPHANUMERIC_HALF: 'ALPHANUMERIC_HALF',
    CHINESE: 'CHINESE',
    JAPANESE_HIRAGANA: 'JAPANESE_HIRAGANA',
    JAPANESE_KATAKANA_FULL: 'JAPANESE_KATAKANA_FULL',
    JAPANESE_KATAKANA_HALF: 'JAPANESE_KATAKANA_HALF',
    KOREAN: 'KOREAN',
    UNKNOWN: 'UNKNOWN',
  },
  { final: true },
);

/**
 * The text of DEFAULT is also the default panel of `Security.showSettings`.
 */
export const SecurityPanel = defineConstants(
  'flash.system::SecurityPanel',
  {
    CAMERA: 'camera',
    DEFAULT: 'default',
    DISPLAY: 'display',
    LOCAL_STORAGE: 'localStorage',
    MICROPHONE: 'microphone',
    PRIVACY: 'privacy',
    SETTINGS_MANAGER: 'settingsManager',
  },
  { final: true },
);

/**
 * The texts can't be derived from the keys by one rule: FILE_PATHACCESS gives "filePathAccess",
 * but FILE_APPSTORE gives "fileAppstore". Keep them written out.
 */
export const SecurityPrivilege = defineConstants(
  'flash.system::SecurityPrivilege',
  {
    FILE: 'file',
    FILE_READ: 'fileRead',
    FILE_WRITE: 'fileWrite',
    FILE_APPSTORE: 'fileAppstore',
    FILE_PATHACCESS: 'filePathAccess',
    FILE_TEMP: 'fileTemp',
    FILE_WRITE_RESOURCE: 'fileWriteResource',
    HTTP_ALL: 'httpAll',
    HTML: 'html',
    WINDOW: 'window',
    SCREEN: 'screen',
  },
  { final: true },
);
