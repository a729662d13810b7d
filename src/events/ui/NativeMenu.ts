import { as3 } from '../../kernel/class';
import { api, sends, tag } from '../../kernel/metaTags';
import { EventDispatcher } from '../EventDispatcher';

/** The menu of a desktop window. It has no items; context menus stand on it. */
export class NativeMenu extends EventDispatcher {
  static {
    as3(this, 'flash.display::NativeMenu', {
      meta: [
        tag('native', { instance: 'MenuObject', methods: 'auto', cls: 'MenuClass', construct: 'check', gc: 'exact' }),
        api('667'),
        ...['preparing', 'displaying', 'select'].map(type => sends(type, 'Event')),
      ],
    });
  }

  constructor() {
    super();
  }
}
