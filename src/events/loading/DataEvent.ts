/*
 * Defines a text event that carries received data as a string of its own, apart from text.
 */
import { defineEvent } from '../defineEvent';
import { TextEvent } from '../TextEvent';

export const DataEvent = defineEvent('flash.events::DataEvent', TextEvent, {
  own: [['data', 'String', '']],
  shows: 'eventPhase data',
  constants: { DATA: 'data', UPLOAD_COMPLETE_DATA: 'uploadCompleteData' },
});
export type DataEvent = InstanceType<typeof DataEvent>;
