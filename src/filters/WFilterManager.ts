import { as3 } from '../kernel/class';
import type { WBitmapFilter } from './WBitmapFilter';

/** Makes what draws for filters. `defineFilter` gives it a method for each: `createBlurFilter(blurX, blurY, quality)`. */
export class WFilterManager {
  static {
    as3(this, 'flash.__native.filters::WFilterManager');
  }

  [create: `create${string}`]: (...values: readonly unknown[]) => WBitmapFilter;
}

export class WGL20FilterManager extends WFilterManager {
  static {
    as3(this, 'flash.__native.filters.webgl.webgl20::WGL20FilterManager');
  }
}

export class WGL10FilterManager extends WFilterManager {
  static {
    as3(this, 'flash.__native.filters.webgl.webgl10::WGL10FilterManager');
  }
}
