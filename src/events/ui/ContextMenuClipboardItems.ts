import { as3 } from '../../kernel/class';
import { version } from '../../kernel/metaTags';

/** Switches that scripts set; the menu has no such items. */
export class ContextMenuClipboardItems {
  static {
    as3(this, 'flash.ui::ContextMenuClipboardItems', { meta: [version('10')] });
  }

  clear = false;
  copy = false;
  cut = false;
  paste = false;
  selectAll = false;
}
