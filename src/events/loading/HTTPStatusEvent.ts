/*
 * Describes an HTTP status event to `defineEvent`, then exports the instance type under the same
 * name, so one import serves as class and as type.
 */
import { defineEvent } from '../defineEvent';
import { Event } from '../Event';

export const HTTPStatusEvent = defineEvent('flash.events::HTTPStatusEvent', Event, {
  own: [
    ['status', 'int', 0, '_status', 'readonly'],
    ['redirected', 'Boolean', false, '_redirected'],
  ],
  more: [
    ['responseURL', 'String', null, '_responseUrl'],
    ['responseHeaders', 'Array', () => [], '_responseHeaders'],
  ],
  shows: 'eventPhase status redirected responseURL',
  constants: { HTTP_STATUS: 'httpStatus', HTTP_RESPONSE_STATUS: 'httpResponseStatus' },
});
export type HTTPStatusEvent = InstanceType<typeof HTTPStatusEvent>;
