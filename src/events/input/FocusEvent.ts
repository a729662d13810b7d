import type { InteractiveObject } from '../../display/InteractiveObject';
import { defineEvent, flag, object, text, unsigned } from '../defineEvent';
import { Event } from '../Event';

export const FocusEvent = defineEvent('flash.events::FocusEvent', Event, {
  bubbles: true,
  own: [
    ['relatedObject', object<InteractiveObject>('flash.display::InteractiveObject'), null],
    ['shiftKey', flag, false],
    ['keyCode', unsigned, 0],
    ['direction', text, 'none'],
  ],
  more: [['isRelatedObjectInaccessible', flag, false]],
  shows: 'eventPhase relatedObject shiftKey keyCode direction',
  constants: {
    FOCUS_IN: 'focusIn',
    FOCUS_OUT: 'focusOut',
    KEY_FOCUS_CHANGE: 'keyFocusChange',
    MOUSE_FOCUS_CHANGE: 'mouseFocusChange',
  },
});
export type FocusEvent = InstanceType<typeof FocusEvent>;
