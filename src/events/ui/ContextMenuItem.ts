/*
 * Holds the caption and three flags of one menu entry and tells listeners when it is chosen. The
 * constructor normalises the values, clone() sends them through it again, and click() turns a
 * choice into an event.
 */
import { as3 } from '../../kernel/class';
import { native, sends } from '../../kernel/metaTags';
import { as } from '../../kernel/types';
import { ContextMenuEvent } from '../input/ContextMenuEvent';
import { NativeMenuItem } from './NativeMenuItem';

export class ContextMenuItem extends NativeMenuItem {
  static {
    as3(this, 'flash.ui::ContextMenuItem', {
      meta: [
        native('ContextMenuItemObject', 'ContextMenuItemClass', { construct: 'check', gc: 'exact' }),
        sends('menuItemSelect', 'ContextMenuEvent'),
      ],
    });
  }

  /** A tab sets what follows it to the right. */
  caption: string | null;
  separatorBefore: boolean;
  visible: boolean;
  enabled: boolean;

  constructor(
    caption: string | null,
    separatorBefore: boolean = false,
    enabled: boolean = true,
    visible: boolean = true,
  ) {
    super();
    this.caption = as(caption, String);
    // Turns whatever a caller passes into a real boolean, so null or 0 ends up as false.
    this.separatorBefore = !!separatorBefore;
    this.visible = !!visible;
    this.enabled = !!enabled;
  }

  clone(): ContextMenuItem {
    // The arguments follow the constructor's order, enabled before visible, which is not the order
    // of the fields. Listeners stay with the old item.
    return new ContextMenuItem(this.caption, this.separatorBefore, this.enabled, this.visible);
  }

  /** The menu calls it when somebody chooses the item. */
  click(): void {
    this.dispatchEvent(new ContextMenuEvent(ContextMenuEvent.MENU_ITEM_SELECT));
  }
}
