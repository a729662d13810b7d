/*
 * Defines a pooled event class that adds a `text` property, converted to a string when written and
 * taken as the fourth constructor argument.
 */
import { native } from '../kernel/metaTags';
import { defineEvent } from './defineEvent';
import { Event } from './Event';

export const TextEvent = defineEvent('flash.events::TextEvent', Event, {
  own: [['text', 'String', '', '_text']],
  shows: 'eventPhase text',
  constants: { LINK: 'link', TEXT_INPUT: 'textInput' },
  pooled: true,
  tags: [native('TextEventObject', 'TextEventClass', { gc: 'exact' })],
});
export type TextEvent = InstanceType<typeof TextEvent>;
