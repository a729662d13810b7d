/** Events of sensors, permissions and notifications. Nothing here sends them; scripts name them. */
import { api } from '../../kernel/metaTags';
import { anything, defineEvent, flag, list, number, text } from '../defineEvent';
import { Event } from '../Event';

export const AccelerometerEvent = defineEvent('flash.events::AccelerometerEvent', Event, {
  own: [
    ['timestamp', number, 0, 'm_timestamp'],
    ['accelerationX', number, 0, 'm_accelerationX'],
    ['accelerationY', number, 0, 'm_accelerationY'],
    ['accelerationZ', number, 0, 'm_accelerationZ'],
  ],
  shows: 'timestamp accelerationX accelerationY accelerationZ',
  constants: { UPDATE: 'update' },
  tags: [api('667')],
});
export type AccelerometerEvent = InstanceType<typeof AccelerometerEvent>;

export const DeviceRotationEvent = defineEvent('flash.events::DeviceRotationEvent', Event, {
  own: [
    ['timestamp', number, 0, 'm_timestamp'],
    ['roll', number, 0, 'm_roll'],
    ['pitch', number, 0, 'm_pitch'],
    ['yaw', number, 0, 'm_yaw'],
    ['quaternion', list, null, 'm_quaternion'],
  ],
  shows: 'timestamp roll pitch yaw quaternion',
  constants: { UPDATE: 'update' },
});
export type DeviceRotationEvent = InstanceType<typeof DeviceRotationEvent>;

export const GeolocationEvent = defineEvent('flash.events::GeolocationEvent', Event, {
  own: [
    ['latitude', number, 0, 'm_latitude'],
    ['longitude', number, 0, 'm_longitude'],
    ['altitude', number, 0, 'm_altitude'],
    ['horizontalAccuracy', number, 0, 'm_horizontalAccuracy'],
    ['verticalAccuracy', number, 0, 'm_verticalAccuracy'],
    ['speed', number, 0, 'm_speed'],
    ['heading', number, 0, 'm_heading'],
    ['timestamp', number, 0, 'm_timestamp'],
  ],
  shows: 'latitude longitude altitude horizontalAccuracy verticalAccuracy speed heading timestamp',
  constants: { UPDATE: 'update' },
  tags: [api('668')],
});
export type GeolocationEvent = InstanceType<typeof GeolocationEvent>;

export const ActivityEvent = defineEvent('flash.events::ActivityEvent', Event, {
  own: [['activating', flag, false, 'm_activating']],
  shows: 'eventPhase activating',
  constants: { ACTIVITY: 'activity' },
});
export type ActivityEvent = InstanceType<typeof ActivityEvent>;

export const PermissionEvent = defineEvent('flash.events::PermissionEvent', Event, {
  own: [['status', text, 'denied', 'm_status', 'readonly']],
  shows: 'status',
  constants: { PERMISSION_STATUS: 'permissionStatus' },
});
export type PermissionEvent = InstanceType<typeof PermissionEvent>;

export const RemoteNotificationEvent = defineEvent('flash.events::RemoteNotificationEvent', Event, {
  own: [
    ['data', anything, null, 'm_data', 'readonly'],
    ['tokenId', text, null, 'm_tokenId', 'readonly'],
  ],
  clones: false,
  constants: { NOTIFICATION: 'notification', TOKEN: 'token' },
});
export type RemoteNotificationEvent = InstanceType<typeof RemoteNotificationEvent>;
