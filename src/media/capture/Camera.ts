import { EventDispatcher } from '../../events/EventDispatcher';
import { as3 } from '../../kernel/class';
import { defineConstants } from '../../kernel/constants';
import { api, native, sends } from '../../kernel/metaTags';
import { surface } from '../../kernel/surface';

/** There is never a camera. */
export class Camera extends surface(EventDispatcher, {
  methods: {
    setCursor: ['void', 'Boolean'],
    setKeyFrameInterval: ['void', 'int'],
    setLoopback: ['void', 'Boolean?'],
    setMode: ['void', 'int', 'int', 'Number', 'Boolean?'],
    setMotionLevel: ['void', 'int', 'int?'],
    setQuality: ['void', 'int', 'int'],
    drawToBitmapData: ['void', 'flash.display::BitmapData'],
    copyToByteArray: ['void', 'flash.geom::Rectangle', 'flash.utils::ByteArray'],
    copyToVector: ['void', 'flash.geom::Rectangle', '__AS3__.vec::Vector$uint'],
  },
  accessors: {
    activityLevel: 'readonly Number',
    bandwidth: 'readonly int',
    currentFPS: 'readonly Number',
    fps: 'readonly Number',
    height: 'readonly int',
    index: 'readonly int',
    keyFrameInterval: 'readonly int',
    loopback: 'readonly Boolean',
    motionLevel: 'readonly int',
    motionTimeout: 'readonly int',
    muted: 'readonly Boolean',
    name: 'readonly String',
    position: 'readonly String',
    quality: 'readonly int',
    width: 'readonly int',
  },
  static: {
    methods: { getCamera: ['flash.media::Camera', 'String?'] },
    accessors: { names: 'readonly Array', isSupported: 'readonly Boolean' },
  },
}) {
  static {
    as3(this, 'flash.media::Camera', {
      final: true,
      meta: [
        native('CameraObject', 'CameraClass', { construct: 'check' }),
        sends('videoFrame', 'Event'),
        sends('status', 'StatusEvent'),
        sends('permissionStatus', 'PermissionEvent'),
        sends('activity', 'ActivityEvent'),
      ],
    });
  }
}

export const CameraPosition = defineConstants(
  'flash.media::CameraPosition',
  { FRONT: 'front', BACK: 'back', UNKNOWN: 'unknown' },
  { final: true, tags: [api('675')] },
);
