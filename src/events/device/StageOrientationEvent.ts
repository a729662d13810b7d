/*
 * Defines an event that carries the orientation before and after a change as two read-only
 * strings, null when not given. One class serves the changing, change and mismatch types.
 */
import { defineEvent } from '../defineEvent';
import { Event } from '../Event';

export const StageOrientationEvent = defineEvent('flash.events::StageOrientationEvent', Event, {
  own: [
    ['beforeOrientation', 'String', null, 'mBeforeOrientation', 'readonly'],
    ['afterOrientation', 'String', null, 'mAfterOrientation', 'readonly'],
  ],
  shows: 'eventPhase beforeOrientation afterOrientation',
  constants: {
    ORIENTATION_CHANGE: 'orientationChange',
    ORIENTATION_CHANGING: 'orientationChanging',
    ORIENTATION_MISMATCH: 'orientationMismatch',
  },
});
export type StageOrientationEvent = InstanceType<typeof StageOrientationEvent>;
