/*
 * Defines the string values that windows use for state, rendering, resizing, chrome and kind, each
 * set under its `flash.display` name. `NativeWindow` compares against some of them directly, so a
 * changed string changes which options it refuses and when it restores.
 */
import { defineConstants } from '../../kernel/constants';
import { api } from '../../kernel/metaTags';

/**
 * Makes the options that the sets share: final, with the given version as an `api` tag.
 * `NativeWindowRenderMode` passes 675, the others 661.
 */
const since = (version: string) => ({ final: true, tags: [api(version)] });

export const NativeWindowDisplayState = defineConstants(
  'flash.display::NativeWindowDisplayState',
  { NORMAL: 'normal', MAXIMIZED: 'maximized', MINIMIZED: 'minimized' },
  since('661'),
);

export const NativeWindowRenderMode = defineConstants(
  'flash.display::NativeWindowRenderMode',
  { AUTO: 'auto', CPU: 'cpu', DIRECT: 'direct', GPU: 'gpu' },
  since('675'),
);

/** The edge or corner by which a window is resized. */
export const NativeWindowResize = defineConstants(
  'flash.display::NativeWindowResize',
  {
    TOP: 'T',
    LEFT: 'L',
    BOTTOM: 'B',
    RIGHT: 'R',
    TOP_LEFT: 'TL',
    TOP_RIGHT: 'TR',
    BOTTOM_LEFT: 'BL',
    BOTTOM_RIGHT: 'BR',
    NONE: '',
  },
  since('661'),
);

export const NativeWindowSystemChrome = defineConstants(
  'flash.display::NativeWindowSystemChrome',
  { NONE: 'none', STANDARD: 'standard', ALTERNATE: 'alternate' },
  since('661'),
);

export const NativeWindowType = defineConstants(
  'flash.display::NativeWindowType',
  { NORMAL: 'normal', LIGHTWEIGHT: 'lightweight', UTILITY: 'utility' },
  since('661'),
);
