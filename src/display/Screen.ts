import type { Rectangle } from '../core/geom/Rectangle';
import { EventDispatcher } from '../events/EventDispatcher';
import { as3 } from '../kernel/class';
import { api, native } from '../kernel/metaTags';

/** A page knows nothing of the screens that it might be on. */
export class Screen extends EventDispatcher {
  static {
    as3(this, 'flash.display::Screen', {
      final: true,
      meta: [api('661'), native('ScreenObject', 'ScreenClass', { construct: 'native' })],
    });
  }

  static readonly screens: any[] | null = null;
  static readonly mainScreen: Screen | null = null;
  declare static readonly getScreensForRectangle: (rect: Rectangle) => any[];

  get bounds(): Rectangle | null {
    return null;
  }

  get visibleBounds(): Rectangle | null {
    return null;
  }

  get colorDepth(): int | null {
    return null;
  }
}
