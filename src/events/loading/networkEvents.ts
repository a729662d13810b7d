/** Events of connections and stored data that have no counterpart in a browser. */
import type { ByteArray } from '../../core/utils/ByteArray';
import { api, native } from '../../kernel/metaTags';
import { object } from '../../kernel/propertyTypes';
import { defineEvent } from '../defineEvent';
import { Event } from '../Event';

/**
 * Both strings start empty, not null, so a listener can compare them without a check first.
 */
export const StatusEvent = defineEvent('flash.events::StatusEvent', Event, {
  own: [
    ['code', 'String', ''],
    ['level', 'String', ''],
  ],
  shows: 'eventPhase code level',
  constants: { STATUS: 'status' },
});
export type StatusEvent = InstanceType<typeof StatusEvent>;

/**
 * `changeList` is null, not an empty array, until a list is given, so a listener must check it
 * before reading its length.
 */
export const SyncEvent = defineEvent('flash.events::SyncEvent', Event, {
  own: [['changeList', 'Array', null]],
  shows: 'eventPhase changeList',
  constants: { SYNC: 'sync' },
});
export type SyncEvent = InstanceType<typeof SyncEvent>;

/**
 * The counts are Number because an int would wrap above 2147483647.
 */
export const OutputProgressEvent = defineEvent('flash.events::OutputProgressEvent', Event, {
  own: [
    ['bytesPending', 'Number', 0, 'm_bytesPending'],
    ['bytesTotal', 'Number', 0, 'm_bytesTotal'],
  ],
  shows: 'eventPhase bytesPending bytesTotal',
  constants: { OUTPUT_PROGRESS: 'outputProgress' },
});
export type OutputProgressEvent = InstanceType<typeof OutputProgressEvent>;

/**
 * Both values are marked readonly: a listener reads them but has no setter to answer with.
 */
export const ThrottleEvent = defineEvent('flash.events::ThrottleEvent', Event, {
  own: [
    ['state', 'String', null, 'm_state', 'readonly'],
    ['targetFrameRate', 'Number', 0, 'm_targetFrameRate', 'readonly'],
  ],
  shows: 'eventPhase state targetFrameRate',
  constants: { THROTTLE: 'throttle' },
  tags: [native('ThrottleEventObject', 'ThrottleEventClass', { gc: 'exact' }), api('676')],
});
export type ThrottleEvent = InstanceType<typeof ThrottleEvent>;

/**
 * Addresses start empty and ports at 0, while `data` starts as null. `object<ByteArray>` joins the
 * run-time class name to the TypeScript type; the import is type-only, so naming the class here
 * does not load its module.
 */
export const DatagramSocketDataEvent = defineEvent('flash.events::DatagramSocketDataEvent', Event, {
  own: [
    ['srcAddress', 'String', '', '_srcAddress'],
    ['srcPort', 'int', 0, '_srcPort'],
    ['dstAddress', 'String', '', '_dstAddress'],
    ['dstPort', 'int', 0, '_dstPort'],
    ['data', object<ByteArray>('flash.utils::ByteArray'), null, '_data'],
  ],
  shows: 'srcAddress srcPort dstAddress dstPort data',
  constants: { DATA: 'data' },
});
export type DatagramSocketDataEvent = InstanceType<typeof DatagramSocketDataEvent>;

/**
 * A null `resourceRecords` means that no list was given, which differs from a list without
 * entries.
 */
export const DNSResolverEvent = defineEvent('flash.events::DNSResolverEvent', Event, {
  own: [
    ['host', 'String', '', '_host'],
    ['resourceRecords', 'Array', null, '_resourceRecords'],
  ],
  shows: 'host resourceRecords',
  constants: { LOOKUP: 'lookup' },
});
export type DNSResolverEvent = InstanceType<typeof DNSResolverEvent>;

/**
 * `info` takes a value of whatever type. It is left out of `shows`, so the text of the event gives
 * the timestamp but not the payload.
 */
export const NetDataEvent = defineEvent('flash.events::NetDataEvent', Event, {
  own: [
    ['timestamp', 'Number', 0, 'm_timestamp', 'readonly'],
    ['info', '*', null, 'm_info', 'readonly'],
  ],
  shows: 'eventPhase timestamp',
  constants: { MEDIA_TYPE_DATA: 'mediaTypeData' },
});
export type NetDataEvent = InstanceType<typeof NetDataEvent>;

/**
 * There is no `constants` entry, so code that creates or listens for this event has to bring the
 * type string itself. Header and data are separate and may each be null.
 */
export const NetFilterEvent = defineEvent('flash.events::NetFilterEvent', Event, {
  own: [
    ['header', object<ByteArray>('flash.utils::ByteArray'), null],
    ['data', object<ByteArray>('flash.utils::ByteArray'), null],
  ],
  shows: 'eventPhase header data',
});
export type NetFilterEvent = InstanceType<typeof NetFilterEvent>;

/**
 * The stream class is given by its qualified name alone, which spares this module an import of it.
 */
export const NetMonitorEvent = defineEvent('flash.events::NetMonitorEvent', Event, {
  own: [['netStream', 'flash.net::NetStream', null, 'm_netStream', 'readonly']],
  shows: 'eventPhase netStream',
  constants: { NET_STREAM_CREATE: 'netStreamCreate' },
});
export type NetMonitorEvent = InstanceType<typeof NetMonitorEvent>;

/**
 * As with the DNS event above, `shows` leaves out `eventPhase`, so the order and choice of names
 * there must be kept per class.
 */
export const ServerSocketConnectEvent = defineEvent('flash.events::ServerSocketConnectEvent', Event, {
  own: [['socket', 'flash.net::Socket', null, '_socket']],
  shows: 'socket',
  constants: { CONNECT: 'connect' },
});
export type ServerSocketConnectEvent = InstanceType<typeof ServerSocketConnectEvent>;
