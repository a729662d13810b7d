/*
 * Describes a security error event whose message and id go on to `ErrorEvent` through `base`, in
 * the order of the `own` entries.
 */
import { defineEvent, inherited } from '../defineEvent';
import { ErrorEvent } from './ErrorEvent';

export const SecurityErrorEvent = defineEvent('flash.events::SecurityErrorEvent', ErrorEvent, {
  own: [
    ['text', 'String', '', inherited],
    ['errorID', 'int', 0, inherited],
  ],
  base: (message: string, id: int) => [message, id],
  shows: 'eventPhase text',
  constants: { SECURITY_ERROR: 'securityError' },
});
export type SecurityErrorEvent = InstanceType<typeof SecurityErrorEvent>;
