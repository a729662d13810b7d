/*
 * Defines the event for an error raised asynchronously, which carries the error object and passes
 * its message and number to ErrorEvent.
 */
import type { Error } from '../../kernel/errors';
import { object } from '../../kernel/propertyTypes';
import { defineEvent, inherited } from '../defineEvent';
import { ErrorEvent } from './ErrorEvent';

export const AsyncErrorEvent = defineEvent('flash.events::AsyncErrorEvent', ErrorEvent, {
  own: [
    ['text', 'String', '', inherited],
    ['error', object<Error>('Error'), null],
  ],
  // Without an error the number is undefined, the same as leaving the argument out.
  base: (message: string, error: Error | null) => [message, error?.errorID],
  shows: 'text error',
  constants: { ASYNC_ERROR: 'asyncError' },
});
export type AsyncErrorEvent = InstanceType<typeof AsyncErrorEvent>;
