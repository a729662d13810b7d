/*
 * Defines the strings that tell what caused a soft keyboard event.
 */
import { defineConstants } from '../../kernel/constants';

export const SoftKeyboardTrigger = defineConstants('flash.events::SoftKeyboardTrigger', {
  CONTENT_TRIGGERED: 'contentTriggered',
  USER_TRIGGERED: 'userTriggered',
});
