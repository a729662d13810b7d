import { native } from '../kernel/metaTags';
import { defineSurface } from '../kernel/surface';

/** Settings for smoothing letters, which fonts here need not. */
export const TextRenderer = defineSurface(
  'flash.text::TextRenderer',
  Object,
  {
    static: {
      methods: { setAdvancedAntiAliasingTable: ['void', 'String', 'String', 'String', 'Array'] },
      accessors: { antiAliasType: 'String', maxLevel: 'int', displayMode: 'String' },
    },
  },
  { final: true, meta: [native(null, 'TextRendererClass')] },
);
