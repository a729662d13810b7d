import { defineConstants } from '../kernel/constants';

/** From where the focus enters an object. */
export const FocusDirection = defineConstants(
  'flash.display::FocusDirection',
  { TOP: 'top', BOTTOM: 'bottom', NONE: 'none' },
  { final: true },
);
