import { version } from '../../kernel/metaTags';
import { defineEvent } from '../defineEvent';
import { ErrorEvent } from './ErrorEvent';

/** What a listener threw; its text is that of the error, or of the error event. */
export const UncaughtErrorEvent = defineEvent('flash.events::UncaughtErrorEvent', ErrorEvent, {
  bubbles: true,
  cancelable: true,
  own: [['error', '*', null, '_error', 'readonly']],
  base: (error: any) => [error?.message || error?.text || ''],
  clones: false,
  constants: { UNCAUGHT_ERROR: 'uncaughtError' },
  tags: [version('10.1')],
});
export type UncaughtErrorEvent = InstanceType<typeof UncaughtErrorEvent>;
