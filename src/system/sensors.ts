/** Sensors, permissions and messages of a device. None of them is ever asked for. */
import { EventDispatcher } from '../events/EventDispatcher';
import { defineConstants } from '../kernel/constants';
import { api, native, sends, version } from '../kernel/metaTags';
import { defineSurface } from '../kernel/surface';

/**
 * Shared by Accelerometer and Geolocation, so a change here changes both. DeviceRotation declares
 * the same members in another way and does not use it.
 */
const sensor = {
  methods: { setRequestedUpdateInterval: ['void', 'Number'] },
  accessors: { muted: 'readonly Boolean' },
  static: { accessors: { isSupported: 'readonly Boolean' } },
} as const;

export const Accelerometer = defineSurface('flash.sensors::Accelerometer', EventDispatcher, sensor, {
  meta: [
    native('AccelerometerObject', 'AccelerometerClass'),
    sends('status', 'StatusEvent'),
    sends('update', 'AccelerometerEvent'),
    version('10.1'),
  ],
});

/**
 * The members have the names and types of those in sensor but answer differently. muted is
 * undefined here, where an Accelerometer gives false, and setRequestedUpdateInterval counts as not
 * implemented instead of doing nothing. Using sensor here would lose that difference.
 */
export const DeviceRotation = defineSurface(
  'flash.sensors::DeviceRotation',
  EventDispatcher,
  {
    missing: { setRequestedUpdateInterval: ['void', 'Number'] },
    empty: { muted: 'readonly Boolean' },
    static: { empty: { isSupported: 'readonly Boolean' } },
  },
  {
    meta: [
      api('723'),
      native('DeviceRotationObject', 'DeviceRotationClass'),
      sends('status', 'StatusEvent'),
      sends('update', 'DeviceRotationEvent'),
    ],
  },
);

/**
 * Takes its members from sensor, so muted is an accessor with a Boolean answer, not undefined as
 * in DeviceRotation.
 */
export const Geolocation = defineSurface('flash.sensors::Geolocation', EventDispatcher, sensor, {
  meta: [
    api('668'),
    native('GeolocationObject', 'GeolocationClass'),
    sends('permissionStatus', 'PermissionEvent'),
    sends('status', 'StatusEvent'),
    sends('update', 'GeolocationEvent'),
  ],
});

export const PermissionStatus = defineConstants(
  'flash.permissions::PermissionStatus',
  { UNKNOWN: 'unknown', GRANTED: 'granted', DENIED: 'denied' },
  { final: true },
);

/**
 * The vectors that hold such styles are typed as strings, so their type does not limit them to
 * these three.
 */
export const NotificationStyle = defineConstants(
  'flash.notifications::NotificationStyle',
  { ALERT: 'alert', SOUND: 'sound', BADGE: 'badge' },
  { final: true, tags: [api('683')] },
);

/**
 * Merely reading subscribe throws 'does not implement subscribe', before any call, so a program
 * cannot test for the method by looking at it. supportedNotificationStyles stands under empty
 * instead, and reading it does not throw.
 */
export const RemoteNotifier = defineSurface(
  'flash.notifications::RemoteNotifier',
  EventDispatcher,
  {
    missing: {
      subscribe: ['void', 'flash.notifications::RemoteNotifierSubscribeOptions?'],
      unsubscribe: ['void'],
    },
    static: { empty: { supportedNotificationStyles: 'readonly __AS3__.vec::Vector$String' } },
  },
  {
    meta: [
      api('683'),
      native('RemoteNotifierObject', 'RemoteNotifierClass'),
      sends('status', 'StatusEvent'),
      sends('token', 'RemoteNotificationEvent'),
      sends('notification', 'RemoteNotificationEvent'),
    ],
  },
);

/**
 * notificationStyles is declared without readonly, unlike the other members under empty in these
 * classes, since a program fills it in before handing the options to subscribe.
 */
export const RemoteNotifierSubscribeOptions = defineSurface(
  'flash.notifications::RemoteNotifierSubscribeOptions',
  Object,
  { empty: { notificationStyles: '__AS3__.vec::Vector$String' } },
  {
    final: true,
    meta: [api('683'), native('RemoteNotifierSubscribeOptionsObject', 'RemoteNotifierSubscribeOptionsClass')],
  },
);
