import { EventDispatcher } from '../events/EventDispatcher';
import { defineConstants } from '../kernel/constants';
import { api, native, sends } from '../kernel/metaTags';
import { defineSurface } from '../kernel/surface';

/** A video that the platform draws behind the stage. Here videos are drawn by `Video`. */
export const StageVideo = defineSurface(
  'flash.media::StageVideo',
  EventDispatcher,
  {
    methods: {
      attachNetStream: ['void', 'flash.net::NetStream'],
      attachCamera: ['void', 'flash.media::Camera'],
      attachAVStream: ['void', 'flash.media::AVStream'],
    },
    accessors: {
      viewPort: 'flash.geom::Rectangle',
      pan: 'flash.geom::Point',
      zoom: 'flash.geom::Point',
      depth: 'int',
      videoWidth: 'readonly int',
      videoHeight: 'readonly int',
      colorSpaces: 'readonly __AS3__.vec::Vector$String',
    },
  },
  {
    meta: [
      native('StageVideoObject', 'StageVideoClass', { construct: 'native' }),
      api('667'),
      sends('renderState', 'StageVideoEvent'),
    ],
  },
);

export const StageVideoAvailability = defineConstants(
  'flash.media::StageVideoAvailability',
  { AVAILABLE: 'available', UNAVAILABLE: 'unavailable' },
  { final: true, tags: [api('670')] },
);

export const StageVideoAvailabilityReason = defineConstants(
  'flash.media::StageVideoAvailabilityReason',
  {
    NO_ERROR: 'noError',
    WMODE_INCOMPATIBLE: 'wModeIncompatible',
    USER_DISABLED: 'userDisabled',
    DRIVER_TOO_OLD: 'driverTooOld',
    UNAVAILABLE: 'unavailable',
  },
  { final: true, tags: [api('688')] },
);
