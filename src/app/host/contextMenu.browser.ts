import { afterEach, expect, test, vi } from 'vitest';
import { ContextMenu, type MenuItem } from './ContextMenu';
import { expectView, send, stageWith } from './testing/overlays';

const menu = new ContextMenu();
const parent = stageWith(menu);
afterEach(() => menu.close());

const item = (caption: string, more: Partial<MenuItem> = {}): MenuItem => ({
  caption,
  enabled: true,
  visible: true,
  separatorBefore: false,
  ...more,
});
const rowOf = (text: string): HTMLElement =>
  [...menu.body.children].find(row => row.textContent!.startsWith(text)) as HTMLElement;

test.each(['mouseup', 'touchend'])('%s chooses an item when the menu has closed', release => {
  const chosen: unknown[] = [];
  const click = (): void => void chosen.push(menu.opened);
  const others = [item('Stop', { click, enabled: false }), item('Gone', { click, visible: false })];
  menu.open(parent, [item('Play', { click }), ...others, item('Quiet')], 10, 10);
  for (const name of ['Stop', 'Gone']) {
    expect(send(rowOf(name), release)).toBe(false);
    expect([menu.opened, rowOf(name).style.background]).toEqual([true, '']);
  }
  // An item that comes and goes moves none of the others.
  expect([rowOf('Gone').style.visibility, rowOf('Gone').offsetHeight]).toEqual(['hidden', rowOf('Play').offsetHeight]);
  send(rowOf('Play'), release);
  expect([chosen, menu.opened, menu.body.isConnected]).toEqual([[false], false, false]);
  menu.open(parent, [item('Quiet')], 10, 10);
  send(rowOf('Quiet'), release);
  expect(menu.opened).toBe(false);
});

test('a release elsewhere closes, but not that of the click that opened', () => {
  menu.open(parent, [], 10, 10);
  expect(menu.opened).toBe(false);
  menu.open(parent, [item('Play')], 10, 10);
  send(menu.body, 'mouseup');
  send(parent, 'mouseup', 2);
  send(rowOf('Play'), 'mouseup', 2);
  expect(menu.opened).toBe(true);
  send(parent, 'mouseup');
  expect(menu.opened).toBe(false);
});

test('Escape closes, and nobody else hears of that key', () => {
  const heard: string[] = [];
  const hear = ({ key }: KeyboardEvent): unknown => heard.push(key);
  document.addEventListener('keydown', hear);
  menu.open(parent, [item('Play')], 10, 10);
  for (const key of ['a', 'Escape', 'Escape'])
    document.body.dispatchEvent(new window.KeyboardEvent('keydown', { key, bubbles: true }));
  document.removeEventListener('keydown', hear);
  expect([menu.opened, heard]).toEqual([false, ['a', 'Escape']]);
});

test('captions are texts with character references, in two columns', () => {
  const captions = ['Copy\tmiddle\tCtrl+C', 'Tom &amp; Jerry&#33; <img src=x onerror=alert(1)>'];
  menu.open(
    parent,
    captions.map(caption => item(caption)),
    0,
    0,
  );
  const rows = [...menu.body.children].map(row => [...row.children].map(label => label.textContent));
  expect(rows).toEqual([
    ['Copy', 'Ctrl+C'],
    ['Tom & Jerry! <img src=x onerror=alert(1)>', ''],
  ]);
});

test.each([1, 2])('keeps inside its parent at a pixel ratio of %s, also when that changes', async ratio => {
  vi.useFakeTimers();
  vi.stubGlobal('devicePixelRatio', ratio);
  const box = (): number[] => {
    const { left, top, right, bottom } = menu.body.getBoundingClientRect();
    return [left, top, 640 - right, 360 - bottom].map(value => Math.round(value * ratio));
  };
  menu.open(parent, [item('Play')], -5, 30);
  expect(box().slice(0, 2)).toEqual([0, 30]);
  menu.open(parent, [item('Play')], 5000, 5000);
  expect(box().slice(2)).toEqual([12, 12]);
  parent.style.width = '500px';
  vi.advanceTimersByTime(100);
  expect(box()[2]).toBe(140 * ratio + 12);
  parent.style.width = '640px';
});

test('looks like this', async () => {
  const items = [
    item('Copy\tCtrl+C'),
    item('Paste\tCtrl+V'),
    item('Select all\tCtrl+A', { enabled: false }),
    item('Settings', { separatorBefore: true }),
  ];
  menu.open(parent, items, 20, 20);
  send(rowOf('Paste'), 'mouseenter');
  await expectView(parent, 'menu', 1500);
});
