/*
 * Shows a menu through the host's menu class, if there is one. `show` takes a mouse event,
 * suppresses the page's menu, collects the custom items and, in a debug build, the debug items,
 * and hands them to the host menu at the pointer's position. The host menu and the default item
 * sets are static, so all instances share them.
 */
import type { ContextMenu as HostMenu } from '../../app/host/ContextMenu';
import { debugItems } from '../../debug/debugItems';
import { as3, definitionOf, type Fn } from '../../kernel/class';
import { client } from '../../kernel/client';
import { current } from '../../kernel/current';
import type { DomMouseEvent } from '../../kernel/dom';
import { build } from '../../kernel/log';
import { native, sends } from '../../kernel/metaTags';
import { pixelRatio } from '../../kernel/pixelRatio';
import { strict } from '../../kernel/types';
import type { URLRequest } from '../../net/URLRequest';
import { ContextMenuEvent } from '../input/ContextMenuEvent';
import { MouseEvent } from '../input/MouseEvent';
import { ContextMenuBuiltInItems } from './ContextMenuBuiltInItems';
import { ContextMenuClipboardItems } from './ContextMenuClipboardItems';
import { ContextMenuItem } from './ContextMenuItem';
import { Mouse } from './Mouse';
import { NativeMenu } from './NativeMenu';

/** What a secondary click on an object offers. Phones have no such click: there it only keeps the page's menu away. */
export class ContextMenu extends NativeMenu {
  static {
    as3(this, 'flash.ui::ContextMenu', {
      meta: [
        native('ContextMenuObject', 'ContextMenuClass', { construct: 'check', gc: 'exact' }),
        sends('menuSelect', 'ContextMenuEvent'),
      ],
    });
  }

  /**
   * Each constructor call replaces it, so `show` and `isOpened` use the menu made last. It stays
   * undefined where the host class is not defined.
   */
  private static sMenu: HostMenu | undefined;
  private static sDefaultBuiltInItems: ContextMenuBuiltInItems | undefined;
  private static sDefaultClipboardItems: ContextMenuClipboardItems | undefined;

  builtInItems: ContextMenuBuiltInItems;
  clipboardItems: ContextMenuClipboardItems;
  clipboardMenu = false;
  customItems: any[] | null = [];
  link: URLRequest | null = null;

  constructor() {
    super();
    const Menu = definitionOf<typeof HostMenu>('asc.menu.ContextMenu');
    ContextMenu.sMenu = Menu && new Menu();
    // Created once and then shared: a change to this object shows in every menu that still uses
    // the default.
    this.builtInItems = ContextMenu.sDefaultBuiltInItems ??= new ContextMenuBuiltInItems();
    this.clipboardItems = ContextMenu.sDefaultClipboardItems ??= new ContextMenuClipboardItems();
  }

  static get isSupported(): boolean {
    return Mouse.supportsCursor;
  }

  static get isOpened(): boolean {
    return !!ContextMenu.sMenu?.opened;
  }

  /** The copy shares the items. */
  clone(): ContextMenu {
    const copy = new ContextMenu();
    copy.link = this.link;
    copy.clipboardMenu = this.clipboardMenu;
    // The list is copied, so adding to one menu leaves the other alone. A null list is skipped,
    // and the copy keeps the empty list from its constructor.
    if (this.customItems) copy.customItems = this.customItems.slice();
    return copy;
  }

  hideBuiltInItems(): void {}

  /** Opens at the pointer of an event that the page has made. */
  show(event: MouseEvent): void {
    const page = strict(event, MouseEvent)?._base as DomMouseEvent | undefined;
    if (!page) return;
    // Comes before the exits below, so the page's menu stays away on phones and for empty menus
    // too.
    event.preventDefault();
    if (!ContextMenu.sMenu || client.mobile) return;
    // A copy, because the debug items are appended to it and must not pile up in `customItems`.
    const items = this.customItems?.slice() ?? [];
    if (build.debug) this.__renderDebugItems(items);
    if (!items.length) return;
    const { stage } = current;
    // In full screen the menu goes into the stage's own body; otherwise, or without a stage, into
    // that of the document.
    const parent = stage?.__fullscreen ? stage.body : document.body;
    const ratio = pixelRatio();
    // Page positions are scaled by the pixel ratio: at a ratio of 2, a click at 10, 20 opens the
    // menu at 20, 40.
    ContextMenu.sMenu.open(parent, items, page.pageX * ratio, page.pageY * ratio);
    // Sent after opening, so a listener that adds to `customItems` affects only the next opening.
    this.dispatchEvent(new ContextMenuEvent(ContextMenuEvent.MENU_SELECT));
  }

  private __renderDebugItems(items: any[]): void {
    const hasItems = items.length > 0;
    debugItems().forEach(({ caption, run }, i, { length }) => {
      // The last item gets a separator, and the first does only if custom items precede it. With
      // nine debug items after one custom item, these are indexes 0 and 8.
      const separatorBefore = i === length - 1 || (i === 0 && hasItems);
      items.push(this.__createDebugItem(caption, separatorBefore, !!run, run));
    });
  }

  private __createDebugItem(caption: string, separator: boolean, enabled: boolean, run?: Fn): ContextMenuItem {
    const item = new ContextMenuItem(caption, separator, enabled);
    // An item without `run` is a disabled line of text and needs no listener. The arrow function
    // keeps the event from reaching `run` as an argument.
    if (enabled && run) item.addEventListener(ContextMenuEvent.MENU_ITEM_SELECT, () => run());
    return item;
  }
}
