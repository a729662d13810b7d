/** Icons outside the page: there is no dock, tray or window frame to show them in. */
import { IllegalOperationError } from '../../core/errors/IllegalOperationError';
import { EventDispatcher } from '../../events/EventDispatcher';
import { as3 } from '../../kernel/class';
import { Error } from '../../kernel/errors';
import { api, native } from '../../kernel/metaTags';
import { defineSurface } from '../../kernel/surface';
import { strict } from '../../kernel/types';

export class Icon extends EventDispatcher {
  static {
    as3(this, 'flash.desktop::Icon', { meta: [api('661'), native('IconObject', 'IconClass')] });
  }

  private _bitmaps: any[] | null = null;

  constructor() {
    super();
  }

  get bitmaps(): any[] | null {
    return this._bitmaps;
  }
  set bitmaps(value: any[] | null) {
    // A value that is no array throws before the field is touched, so the old bitmaps stay.
    this._bitmaps = strict(value, Array);
  }
}

/**
 * Throws error 2071 for members that only descendants provide. Because it returns never, a getter
 * of any type can return it.
 */
const refuse = (): never => Error.throwError(IllegalOperationError, 2071);

/** The base of icons that can be clicked. Only what derives from it has bitmaps. */
export class InteractiveIcon extends Icon {
  static {
    as3(this, 'flash.desktop::InteractiveIcon', {
      meta: [api('661'), native('InteractiveIconObject', 'InteractiveIconClass', { construct: 'native' })],
    });
  }

  override get bitmaps(): any[] | null {
    return refuse();
  }
  override set bitmaps(value: any[] | null) {
    // The type is checked first, so a wrong value gets the conversion error, and only an array or
    // null goes on to error 2071.
    strict(value, Array);
    refuse();
  }

  get width(): int {
    return refuse();
  }

  get height(): int {
    return refuse();
  }
}

/**
 * Shared by the icons below, where these entries take the place of the refusing accessors of
 * InteractiveIcon: reading them gives undefined instead of throwing.
 */
const picture = { bitmaps: 'Array', width: 'readonly int', height: 'readonly int' } as const;

/**
 * A missing method throws as soon as it is got, so even testing whether bounce is there fails,
 * while menu can be read.
 */
export const DockIcon = defineSurface('flash.desktop::DockIcon', InteractiveIcon, {
  empty: { ...picture, menu: 'flash.display::NativeMenu' },
  missing: { bounce: ['void', 'String?'] },
});

export const SystemTrayIcon = defineSurface(
  'flash.desktop::SystemTrayIcon',
  InteractiveIcon,
  { empty: { ...picture, tooltip: 'String', menu: 'flash.display::NativeMenu' } },
  { constants: { MAX_TIP_LENGTH: 63 }, constantType: 'Number' },
);

export const NativeWindowIcon = defineSurface('flash.desktop::NativeWindowIcon', InteractiveIcon, { empty: picture });
