import { EventDispatcher } from '../../events/EventDispatcher';
import { api, native } from '../../kernel/metaTags';
import { defineSurface } from '../../kernel/surface';

/** A page knows nothing of the screens that it might be on. */
export const Screen = defineSurface(
  'flash.display::Screen',
  EventDispatcher,
  {
    empty: {
      bounds: 'readonly flash.geom::Rectangle',
      visibleBounds: 'readonly flash.geom::Rectangle',
      colorDepth: 'readonly int',
    },
    static: {
      empty: { screens: 'readonly Array', mainScreen: 'readonly flash.display::Screen' },
      missing: { getScreensForRectangle: ['Array', 'flash.geom::Rectangle'] },
    },
  },
  { final: true, meta: [api('661'), native('ScreenObject', 'ScreenClass', { construct: 'native' })] },
);
