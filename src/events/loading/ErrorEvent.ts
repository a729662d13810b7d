/*
 * Defines the text event that adds a read-only error number.
 */
import { defineEvent, inherited } from '../defineEvent';
import { TextEvent } from '../TextEvent';

export const ErrorEvent = defineEvent('flash.events::ErrorEvent', TextEvent, {
  own: [
    ['text', 'String', '', inherited],
    ['errorID', 'int', 0, '_errorID', 'readonly'],
  ],
  // TextEvent gets the message only; the number stays in _errorID.
  base: (message: string) => [message],
  shows: 'eventPhase text errorID',
  constants: { ERROR: 'error' },
});
export type ErrorEvent = InstanceType<typeof ErrorEvent>;
