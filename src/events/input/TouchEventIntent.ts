/*
 * Defines the strings for the kind of tool behind a touch.
 */
import { defineConstants } from '../../kernel/constants';

export const TouchEventIntent = defineConstants('flash.events::TouchEventIntent', {
  ERASER: 'eraser',
  PEN: 'pen',
  UNKNOWN: 'unknown',
});
