/*
 * Defines the three state names of throttling as a final class of constants.
 */
import { defineConstants } from '../../kernel/constants';
import { api } from '../../kernel/metaTags';

export const ThrottleType = defineConstants(
  'flash.events::ThrottleType',
  { THROTTLE: 'throttle', PAUSE: 'pause', RESUME: 'resume' },
  { final: true, tags: [api('676')] },
);
