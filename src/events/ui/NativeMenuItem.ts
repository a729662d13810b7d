/*
 * Lets menu items dispatch events and declares three of them; captions and flags are left to
 * subclasses.
 */
import { as3 } from '../../kernel/class';
import { api, native, sends } from '../../kernel/metaTags';
import { EventDispatcher } from '../EventDispatcher';

/** An item of a desktop window's menu, without any properties. */
export class NativeMenuItem extends EventDispatcher {
  static {
    as3(this, 'flash.display::NativeMenuItem', {
      meta: [
        native('MenuItemObject', 'MenuItemClass', { gc: 'exact' }),
        api('667'),
        ...['preparing', 'displaying', 'select'].map(type => sends(type, 'Event')),
      ],
    });
  }

  /**
   * Both arguments are accepted and dropped, so neither can be read back from the item.
   */
  constructor(label: string = '', isSeparator: boolean = false) {
    super();
  }
}
