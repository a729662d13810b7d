/** Events of sensors, permissions and notifications. Nothing here sends them; scripts name them. */
import { api } from '../../kernel/metaTags';
import { defineEvent } from '../defineEvent';
import { Event } from '../Event';

/**
 * The sensor events share the type string 'update', so the string alone does not tell which class
 * a listener receives. The timestamp is the first argument after the flags, before the three axes.
 */
export const AccelerometerEvent = defineEvent('flash.events::AccelerometerEvent', Event, {
  own: [
    ['timestamp', 'Number', 0, 'm_timestamp'],
    ['accelerationX', 'Number', 0, 'm_accelerationX'],
    ['accelerationY', 'Number', 0, 'm_accelerationY'],
    ['accelerationZ', 'Number', 0, 'm_accelerationZ'],
  ],
  shows: 'timestamp accelerationX accelerationY accelerationZ',
  constants: { UPDATE: 'update' },
  tags: [api('667')],
});
export type AccelerometerEvent = InstanceType<typeof AccelerometerEvent>;

/**
 * `quaternion` is null unless given, while the angles default to 0. In the text the array prints
 * as its joined items, so 5 and 6 show as quaternion=5,6.
 */
export const DeviceRotationEvent = defineEvent('flash.events::DeviceRotationEvent', Event, {
  own: [
    ['timestamp', 'Number', 0, 'm_timestamp'],
    ['roll', 'Number', 0, 'm_roll'],
    ['pitch', 'Number', 0, 'm_pitch'],
    ['yaw', 'Number', 0, 'm_yaw'],
    ['quaternion', 'Array', null, 'm_quaternion'],
  ],
  shows: 'timestamp roll pitch yaw quaternion',
  constants: { UPDATE: 'update' },
});
export type DeviceRotationEvent = InstanceType<typeof DeviceRotationEvent>;

/**
 * Here the timestamp comes last, not first as in the two events above, so argument lists cannot be
 * carried over. Omitted values read 0, which cannot be told from a measured 0.
 */
export const GeolocationEvent = defineEvent('flash.events::GeolocationEvent', Event, {
  own: [
    ['latitude', 'Number', 0, 'm_latitude'],
    ['longitude', 'Number', 0, 'm_longitude'],
    ['altitude', 'Number', 0, 'm_altitude'],
    ['horizontalAccuracy', 'Number', 0, 'm_horizontalAccuracy'],
    ['verticalAccuracy', 'Number', 0, 'm_verticalAccuracy'],
    ['speed', 'Number', 0, 'm_speed'],
    ['heading', 'Number', 0, 'm_heading'],
    ['timestamp', 'Number', 0, 'm_timestamp'],
  ],
  shows: 'latitude longitude altitude horizontalAccuracy verticalAccuracy speed heading timestamp',
  constants: { UPDATE: 'update' },
  tags: [api('668')],
});
export type GeolocationEvent = InstanceType<typeof GeolocationEvent>;

/**
 * The argument is converted to Boolean, so 1 reads as true.
 */
export const ActivityEvent = defineEvent('flash.events::ActivityEvent', Event, {
  own: [['activating', 'Boolean', false, 'm_activating']],
  shows: 'eventPhase activating',
  constants: { ACTIVITY: 'activity' },
});
export type ActivityEvent = InstanceType<typeof ActivityEvent>;

/**
 * An omitted status reads 'denied', so an event built from its type alone never reports a granted
 * permission.
 */
export const PermissionEvent = defineEvent('flash.events::PermissionEvent', Event, {
  own: [['status', 'String', 'denied', 'm_status', 'readonly']],
  shows: 'status',
  constants: { PERMISSION_STATUS: 'permissionStatus' },
});
export type PermissionEvent = InstanceType<typeof PermissionEvent>;

/**
 * `data` is of type '*', so a 5 stays the number 5. Clones are plain Events and carry neither
 * property.
 */
export const RemoteNotificationEvent = defineEvent('flash.events::RemoteNotificationEvent', Event, {
  own: [
    ['data', '*', null, 'm_data', 'readonly'],
    ['tokenId', 'String', null, 'm_tokenId', 'readonly'],
  ],
  clones: false,
  constants: { NOTIFICATION: 'notification', TOKEN: 'token' },
});
export type RemoteNotificationEvent = InstanceType<typeof RemoteNotificationEvent>;
