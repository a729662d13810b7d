/*
 * Describes an event with one untyped payload, `info`, which is null unless one is given.
 */
import { defineEvent } from '../defineEvent';
import { Event } from '../Event';

export const NetStatusEvent = defineEvent('flash.events::NetStatusEvent', Event, {
  own: [['info', '*', null]],
  shows: 'info',
  constants: { NET_STATUS: 'netStatus' },
});
export type NetStatusEvent = InstanceType<typeof NetStatusEvent>;
