import { defineConstants } from '../kernel/constants';

/** Accepted, but bitmaps are always drawn as with NEVER. */
export const PixelSnapping = defineConstants('flash.display::PixelSnapping', {
  ALWAYS: 'always',
  AUTO: 'auto',
  NEVER: 'never',
});
