import { defineEvent, flag, integer, list, text } from '../defineEvent';
import { Event } from '../Event';

export const HTTPStatusEvent = defineEvent('flash.events::HTTPStatusEvent', Event, {
  own: [
    ['status', integer, 0, '_status', 'readonly'],
    ['redirected', flag, false, '_redirected'],
  ],
  more: [
    ['responseURL', text, null, '_responseUrl'],
    ['responseHeaders', list, () => [], '_responseHeaders'],
  ],
  shows: 'eventPhase status redirected responseURL',
  constants: { HTTP_STATUS: 'httpStatus', HTTP_RESPONSE_STATUS: 'httpResponseStatus' },
});
export type HTTPStatusEvent = InstanceType<typeof HTTPStatusEvent>;
