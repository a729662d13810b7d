import { defineEvent, inherited, integer, text } from '../defineEvent';
import { TextEvent } from '../TextEvent';

export const ErrorEvent = defineEvent('flash.events::ErrorEvent', TextEvent, {
  own: [
    ['text', text, '', inherited],
    ['errorID', integer, 0, '_errorID', 'readonly'],
  ],
  base: (message: string) => [message],
  shows: 'eventPhase text errorID',
  constants: { ERROR: 'error' },
});
export type ErrorEvent = InstanceType<typeof ErrorEvent>;
