/*
 * Lists the texts for touch input that arrives not at all, as gestures or as touch points.
 */
import { defineConstants } from '../../kernel/constants';
import { version } from '../../kernel/metaTags';

export const MultitouchInputMode = defineConstants(
  'flash.ui::MultitouchInputMode',
  { NONE: 'none', GESTURE: 'gesture', TOUCH_POINT: 'touchPoint' },
  { final: true, tags: [version('10.1')] },
);
