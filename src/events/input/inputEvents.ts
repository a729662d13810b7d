/** Events of input devices that a web page does not tell of. */
import type { InteractiveObject } from '../../display/InteractiveObject';
import { api, tag } from '../../kernel/metaTags';
import { object } from '../../kernel/propertyTypes';
import { defineEvent, inherited } from '../defineEvent';
import { Event } from '../Event';
import { TextEvent } from '../TextEvent';
import { inheritedKeys } from './modifierKeys';
import { MouseEvent } from './MouseEvent';

/**
 * Read when the module loads, so MouseEvent has to be initialised by then. ScreenMouseEvent
 * repeats these constants with the same strings, so a listener for 'click' fits both classes.
 */
const { CLICK, MOUSE_DOWN, MOUSE_UP, RIGHT_CLICK, RIGHT_MOUSE_DOWN, RIGHT_MOUSE_UP } = MouseEvent;

/** A click outside all windows, on the icon of the application. */
export const ScreenMouseEvent = defineEvent('flash.events::ScreenMouseEvent', MouseEvent, {
  own: [
    ['screenX', 'Number', undefined, 'm_screenX', 'readonly'],
    ['screenY', 'Number', undefined, 'm_screenY', 'readonly'],
    ...inheritedKeys,
    ['buttonDown', 'Boolean', false, inherited],
    ['commandKey', 'Boolean', false, inherited],
    ['controlKey', 'Boolean', false, inherited],
  ],
  // Lines the values up with the parameters of MouseEvent after cancelable: localX, localY,
  // relatedObject, three keys, buttonDown, delta, commandKey, controlKey. The constants 0, 0, null
  // and 0 fill the places that this event has no values for. As the local position is 0 and not
  // NaN, stageX is 0 without a target.
  base: (x, y, ctrl, alt, shift, down, command, control) => [0, 0, null, ctrl, alt, shift, down, 0, command, control],
  shows: 'screenX screenY ctrlKey altKey shiftKey buttonDown commandKey controlKey',
  constants: { CLICK, MOUSE_DOWN, MOUSE_UP, RIGHT_CLICK, RIGHT_MOUSE_DOWN, RIGHT_MOUSE_UP },
});
export type ScreenMouseEvent = InstanceType<typeof ScreenMouseEvent>;

/** Text under composition, of writing systems with more characters than keys. */
export const IMEEvent = defineEvent('flash.events::IMEEvent', TextEvent, {
  own: [
    ['text', 'String', '', inherited],
    ['imeClient', 'flash.text.ime::IIMEClient', null, 'm_imeClient'],
  ],
  // Only the text goes to TextEvent; the client is kept by this class in m_imeClient.
  base: (composed: string) => [composed],
  shows: 'eventPhase text imeClient',
  constants: { IME_COMPOSITION: 'imeComposition', IME_START_COMPOSITION: 'imeStartComposition' },
  tags: [tag('native', { friend: 'avmplus::EventDispatcherObject' })],
  memberTags: { imeClient: [api('667'), api('667')], IME_START_COMPOSITION: [api('667')] },
});
export type IMEEvent = InstanceType<typeof IMEEvent>;

/**
 * The related object can be replaced later, while the trigger type is fixed at construction. The
 * type is a plain string here, with no tie to the SoftKeyboardTrigger constants.
 */
export const SoftKeyboardEvent = defineEvent('flash.events::SoftKeyboardEvent', Event, {
  own: [
    ['relatedObject', object<InteractiveObject>('flash.display::InteractiveObject'), null, 'm_relatedObject'],
    ['triggerType', 'String', null, 'm_triggerType', 'readonly'],
  ],
  shows: 'relatedObject triggerType',
  constants: {
    SOFT_KEYBOARD_ACTIVATE: 'softKeyboardActivate',
    SOFT_KEYBOARD_DEACTIVATE: 'softKeyboardDeactivate',
    SOFT_KEYBOARD_ACTIVATING: 'softKeyboardActivating',
  },
});
export type SoftKeyboardEvent = InstanceType<typeof SoftKeyboardEvent>;

/**
 * The device is fixed at construction. Its type is given by name, so no module of game input
 * devices is imported here. Unlike the other events in this file, this one sets clones to false.
 */
export const GameInputEvent = defineEvent('flash.events::GameInputEvent', Event, {
  own: [['device', 'flash.ui::GameInputDevice', null, '_device', 'readonly']],
  clones: false,
  constants: { DEVICE_ADDED: 'deviceAdded', DEVICE_REMOVED: 'deviceRemoved', DEVICE_UNUSABLE: 'deviceUnusable' },
  final: true,
  tags: [api('688')],
});
export type GameInputEvent = InstanceType<typeof GameInputEvent>;
