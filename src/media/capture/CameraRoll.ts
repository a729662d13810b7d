import { EventDispatcher } from '../../events/EventDispatcher';
import { api, native, sends } from '../../kernel/metaTags';
import { defineSurface } from '../../kernel/surface';

/** The pictures on the device, which a page doesn't see. */
export const CameraRoll = defineSurface(
  'flash.media::CameraRoll',
  EventDispatcher,
  {
    missing: {
      addBitmapData: ['void', 'flash.display::BitmapData'],
      browseForImage: ['void', 'flash.media::CameraRollBrowseOptions?'],
      requestPermission: ['void'],
    },
    static: {
      empty: {
        supportsAddBitmapData: 'readonly Boolean',
        supportsBrowseForImage: 'readonly Boolean',
        permissionStatus: 'readonly String',
      },
    },
  },
  {
    meta: [
      api('668'),
      native('CameraRollObject', 'CameraRollClass'),
      sends('cancel', 'Event'),
      sends('select', 'MediaEvent'),
      sends('error', 'ErrorEvent'),
      sends('permissionStatus', 'PermissionEvent'),
      sends('complete', 'Event'),
    ],
    memberMeta: {
      browseForImage: [api('669')],
      supportsBrowseForImage: [api('669')],
      requestPermission: [api('719')],
      permissionStatus: [api('719')],
    },
  },
);

export const CameraRollBrowseOptions = defineSurface(
  'flash.media::CameraRollBrowseOptions',
  Object,
  { empty: { width: 'Number', height: 'Number', origin: 'flash.geom::Rectangle' } },
  { meta: [api('675'), native('CameraRollBrowseOptionsObject', 'CameraRollBrowseOptionsClass')] },
);
