/** Events of gestures. Nothing here recognises any, so their positions are never kept: they read as 0 whatever was written. */
import { current } from '../../kernel/current';
import { api, native, version } from '../../kernel/metaTags';
import { defineEvent, inherited, unkept } from '../defineEvent';
import { Event } from '../Event';
import { inheritedKeys } from './modifierKeys';

/**
 * Shared body for the private position methods below, which all answer 0.
 */
const zero = (): number => 0;

/**
 * The rows of own stand in the order of the constructor's arguments after type, bubbles and
 * cancelable. The base functions of the two events below rely on that order: phase, localX,
 * localY, then the three keys. The list in order is a different one and starts with localX.
 */
export const GestureEvent = defineEvent('flash.events::GestureEvent', Event, {
  bubbles: true,
  own: [
    ['phase', 'String', null, 'm_phase'],
    ['localX', 'Number', 0, unkept],
    ['localY', 'Number', 0, unkept],
    ['ctrlKey', 'Boolean', false, 'm_ctrlKey'],
    ['altKey', 'Boolean', false, 'm_altKey'],
    ['shiftKey', 'Boolean', false, 'm_shiftKey'],
  ],
  more: [
    ['stageX', 'Number', 0, unkept, 'readonly'],
    ['stageY', 'Number', 0, unkept, 'readonly'],
  ],
  order: ['localX', 'localY', 'phase', 'ctrlKey', 'altKey', 'shiftKey', 'stageX', 'stageY'],
  shows: 'phase localX localY stageX stageY ctrlKey altKey shiftKey',
  methods: [
    ['updateAfterEvent', 'void', () => current.stage?.__updateAfterEvent()],
    ['getStageX', 'Number', zero, 'private'],
    ['getStageY', 'Number', zero, 'private'],
  ],
  constants: { GESTURE_TWO_FINGER_TAP: 'gestureTwoFingerTap' },
  tags: [native('GestureEventObject', 'GestureEventClass'), version('10.1')],
});
/**
 * Types and values have separate names in TypeScript, so this alias lets the constant's name also
 * serve as the type of its instances.
 */
export type GestureEvent = InstanceType<typeof GestureEvent>;

/**
 * Leading parameters of both derived events, kept by the base class. The const assertion preserves
 * the literal names and types when the rows are spread into own.
 */
const inheritedPlace = [
  ['phase', 'String', null, inherited],
  ['localX', 'Number', 0, inherited],
  ['localY', 'Number', 0, inherited],
] as const;

/**
 * Velocity is listed under more, not own, so it isn't a constructor argument. It starts as NaN and
 * is marked as left out of copies.
 */
export const TransformGestureEvent = defineEvent('flash.events::TransformGestureEvent', GestureEvent, {
  bubbles: true,
  own: [
    ...inheritedPlace,
    ['scaleX', 'Number', 1, 'm_scaleX'],
    ['scaleY', 'Number', 1, 'm_scaleY'],
    ['rotation', 'Number', 0, 'm_rotation'],
    ['offsetX', 'Number', 0, 'm_offsetX'],
    ['offsetY', 'Number', 0, 'm_offsetY'],
    ...inheritedKeys,
  ],
  more: [['velocity', 'Number', NaN, 'm_velocity', 'uncopied']],
  // Picks the base class's arguments out of the own ones. For ('update', 0, 0, 2, 2, 90, 5, 5,
  // true, false, false) it returns ['update', 0, 0, true, false, false]. The rest parameter works
  // only while the keys are the last rows of own.
  base: (phase, x, y, scaleX, scaleY, rotation, offsetX, offsetY, ...keys) => [phase, x, y, ...keys],
  shows: 'phase localX localY stageX stageY scaleX scaleY rotation offsetX offsetY ctrlKey altKey shiftKey',
  constants: {
    GESTURE_ZOOM: 'gestureZoom',
    GESTURE_PAN: 'gesturePan',
    GESTURE_ROTATE: 'gestureRotate',
    GESTURE_DIRECTIONAL_TAP: 'gestureDirectionalTap',
    GESTURE_SWIPE: 'gestureSwipe',
  },
  tags: [native('TransformGestureEventObject', 'TransformGestureEventClass'), version('10.1')],
  memberTags: { GESTURE_DIRECTIONAL_TAP: [api('719')] },
});
export type TransformGestureEvent = InstanceType<typeof TransformGestureEvent>;

/**
 * The tap positions are constructor arguments without storage, and the stage ones can't be
 * written.
 */
export const PressAndTapGestureEvent = defineEvent('flash.events::PressAndTapGestureEvent', GestureEvent, {
  bubbles: true,
  own: [...inheritedPlace, ['tapLocalX', 'Number', 0, unkept], ['tapLocalY', 'Number', 0, unkept], ...inheritedKeys],
  more: [
    ['tapStageX', 'Number', 0, unkept, 'readonly'],
    ['tapStageY', 'Number', 0, unkept, 'readonly'],
  ],
  // tapX and tapY are named only to be skipped; otherwise they would be collected into keys and
  // reach the base class as ctrlKey and altKey.
  base: (phase, x, y, tapX, tapY, ...keys) => [phase, x, y, ...keys],
  shows: 'phase localX localY tapLocalX tapLocalY ctrlKey altKey shiftKey',
  methods: [
    ['getTapStageX', 'Number', zero, 'private'],
    ['getTapStageY', 'Number', zero, 'private'],
  ],
  constants: { GESTURE_PRESS_AND_TAP: 'gesturePressAndTap' },
});
export type PressAndTapGestureEvent = InstanceType<typeof PressAndTapGestureEvent>;
