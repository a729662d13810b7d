/*
 * Describes a progress event whose two byte counts are of type Number, so totals above 2147483647
 * do not wrap.
 */
import { defineEvent } from '../defineEvent';
import { Event } from '../Event';

export const ProgressEvent = defineEvent('flash.events::ProgressEvent', Event, {
  own: [
    ['bytesLoaded', 'Number', 0, '_bytesLoaded'],
    ['bytesTotal', 'Number', 0, '_bytesTotal'],
  ],
  shows: 'eventPhase bytesLoaded bytesTotal',
  constants: { PROGRESS: 'progress', SOCKET_DATA: 'socketData' },
});
export type ProgressEvent = InstanceType<typeof ProgressEvent>;
