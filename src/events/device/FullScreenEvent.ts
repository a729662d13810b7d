/*
 * Defines an event with two flags, full screen and interactive, which are given to the
 * constructor, read-only afterwards and printed after the event phase.
 */
import { defineEvent } from '../defineEvent';
import { Event } from '../Event';

export const FullScreenEvent = defineEvent('flash.events::FullScreenEvent', Event, {
  own: [
    ['fullScreen', 'Boolean', false, '_fullscreen', 'readonly'],
    ['interactive', 'Boolean', false, '_interactive', 'readonly'],
  ],
  shows: 'eventPhase fullScreen interactive',
  constants: { FULL_SCREEN: 'fullScreen', FULL_SCREEN_INTERACTIVE_ACCEPTED: 'fullScreenInteractiveAccepted' },
});
export type FullScreenEvent = InstanceType<typeof FullScreenEvent>;
