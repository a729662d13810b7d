/*
 * Defines the event of focus changes, with the related object and the key and direction involved.
 */
import type { InteractiveObject } from '../../display/InteractiveObject';
import { object } from '../../kernel/propertyTypes';
import { defineEvent } from '../defineEvent';
import { Event } from '../Event';

/**
 * Bubbles by default. `keyCode` is a uint, so 65.5 is stored as 65, and an omitted `direction`
 * reads 'none', not null.
 */
export const FocusEvent = defineEvent('flash.events::FocusEvent', Event, {
  bubbles: true,
  own: [
    ['relatedObject', object<InteractiveObject>('flash.display::InteractiveObject'), null],
    ['shiftKey', 'Boolean', false],
    ['keyCode', 'uint', 0],
    ['direction', 'String', 'none'],
  ],
  more: [['isRelatedObjectInaccessible', 'Boolean', false]],
  shows: 'eventPhase relatedObject shiftKey keyCode direction',
  constants: {
    FOCUS_IN: 'focusIn',
    FOCUS_OUT: 'focusOut',
    KEY_FOCUS_CHANGE: 'keyFocusChange',
    MOUSE_FOCUS_CHANGE: 'mouseFocusChange',
  },
});
export type FocusEvent = InstanceType<typeof FocusEvent>;
