/*
 * Checks when a context menu opens, with which items and where, against a stub in place of the
 * host's menu. The stub records each call of `open`, so the tests read positions and items from
 * its arguments. Click events carry a minimal page event in `_base`, which `show` needs before it
 * does anything.
 */
import { beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { compiler } from '../../kernel/compiler';
import '../../debug/MemoryManager';
import { codecReady } from '../../kernel/codec/start';
import { build } from '../../kernel/log';
import { pretendDevice } from '../../kernel/testing/pretendDevice';
import { MouseEvent } from '../input/MouseEvent';
import { ContextMenu } from './ContextMenu';
import { ContextMenuItem } from './ContextMenuItem';

const open = vi.fn<(parent: unknown, items: ContextMenuItem[], x: number, y: number) => void>();
const body = {};
beforeEach(() => {
  const HostMenu = class {
    open = open;
  };
  // The constructor of `ContextMenu` looks this name up, so the stub must be in place before a
  // test makes a menu.
  vi.stubGlobal('asc', { menu: { ContextMenu: HostMenu } });
  vi.stubGlobal('document', { body });
  // All stub menus share one mock; without this, calls from earlier tests would be counted.
  open.mockClear();
});

/** A secondary click at page position 10, 20. */
function click(): MouseEvent {
  const event = new MouseEvent(MouseEvent.CONTEXT_MENU);
  // These are the only members of the page's event that the tests need.
  event._base = { pageX: 10, pageY: 20, preventDefault() {} } as never;
  return event;
}

test('a menu opens at the pointer with the items, and tells so', () => {
  const menu = new ContextMenu();
  const selected = vi.fn();
  menu.addEventListener('menuSelect', selected);
  const event = click();
  menu.show(event);
  // An empty menu does not open, yet the page's own menu is kept away.
  expect(open).not.toHaveBeenCalled();
  expect(event.isDefaultPrevented()).toBe(true);

  const item = new ContextMenuItem('Copy\tCtrl+C', true, false);
  menu.customItems!.push(item);
  menu.show(click());
  // The position arrives unchanged, so the pixel ratio is 1 here.
  expect(open).toHaveBeenCalledExactlyOnceWith(body, [item], 10, 20);
  // Two calls of `show` give one event, because the first had nothing to open.
  expect(selected).toHaveBeenCalledOnce();
});

test('phones only lose the menu of the page', () => {
  const menu = new ContextMenu();
  menu.customItems!.push(new ContextMenuItem('x'));
  onTestFinished(pretendDevice({ mobile: true }));
  const event = click();
  menu.show(event);
  expect(event.isDefaultPrevented()).toBe(true);
  // This event has no page event behind it, so `show` returns at once.
  menu.show(new MouseEvent('x'));
  expect(open).not.toHaveBeenCalled();
});

test('a debugger finds its own items below those of the program', async () => {
  await codecReady();
  build.debug = true;
  // Registered before the checks, so the flag is put back even if one of them fails.
  onTestFinished(() => void (build.debug = false));
  compiler.version = { player: '33.0', sdk: '4' };
  const menu = new ContextMenu();
  menu.customItems!.push(new ContextMenuItem('x'));
  menu.show(click());
  // Found by its caption, so the test does not depend on its place; the click turns the frame on
  // for the next menu.
  open.mock.calls[0]![1].find(item => item.caption!.includes('drawing frame (use'))!.click();
  menu.show(click());
  const rows = open.mock.calls[1]![1].map(
    item => `${item.separatorBefore ? '-' : ''}${item.enabled ? '' : '#'}${item.caption}`,
  );
  expect(rows).toEqual([
    'x',
    '-Show fps monitor.',
    'Start showing caches of effects and clipping.',
    'Start showing rasterized vector caches.',
    'Start showing vector objects drawn via WebGL.',
    'Show current WebGL batch atlas.',
    'x Hide current WebGL drawing frame (use arrows).',
    '#Show current WebGL drawing frame in batches (use arrows).',
    'Print memory usage statistics.',
    '-#player: 33.0, sdk: 4',
  ]);
  // Row 6 is the "Hide" entry; clicking it undoes the switch made above.
  open.mock.calls[1]![1][6]!.click();

  const log = vi.spyOn(console, 'log').mockReturnValue();
  open.mock.calls[1]![1][8]!.click();
  expect(log).toHaveBeenCalledWith('Memory statistics:');
  // The debug items went into a copy, so the program's list still has its one item.
  expect(menu.customItems).toHaveLength(1);
});

test('a copy has a list of its own with the same items', () => {
  const menu = new ContextMenu();
  menu.customItems!.push(new ContextMenuItem(null as never));
  const copy = menu.clone();
  expect(copy.customItems).toEqual(menu.customItems);
  expect(copy.customItems).not.toBe(menu.customItems);
  // The built-in items are one object shared by both menus, unlike the list of custom items.
  expect(copy.builtInItems).toBe(menu.builtInItems);
  menu.customItems = null;
  // A menu without a list still gives a copy with an empty one.
  expect(menu.clone().customItems).toEqual([]);
});
