/*
 * Runs the real `NativeWindow` logic on a desktop made of one array. `TestWindow` supplies the
 * hooks and works on `screen`, whose order stands for the stacking, while `moves` records which
 * windows were raised. Before each test both lists are emptied and four windows are built again,
 * so the tests start from the same order and may change it freely.
 */
import { beforeEach, expect, test } from 'vitest';
import { Point } from '../../core/geom/Point';
import { Rectangle } from '../../core/geom/Rectangle';
import { NativeWindowDisplayStateEvent } from '../../events/device/desktopEvents';
import { Event } from '../../events/Event';
import { NativeWindow } from './NativeWindow';
import { NativeWindowInitOptions } from './NativeWindowInitOptions';

/** The windows of a pretended desktop, from the front to the back. */
const screen: TestWindow[] = [];
/**
 * Names in the order of the `_orderToFront` calls. The final order alone wouldn't tell whether a
 * window in its place was moved needlessly.
 */
const moves: string[] = [];

/**
 * The window is taken out first, so `at` counts in the shortened list. An index past its end puts
 * the window last, which `_orderToBack` makes use of.
 */
const place = (window: TestWindow, at: number): true => {
  screen.splice(screen.indexOf(window), 1);
  screen.splice(at, 0, window);
  return true;
};
/**
 * Begins with the window itself and ends with the one that has no owner; null gives an empty list.
 */
const chainOf = (window: TestWindow | null): TestWindow[] => (window ? [window, ...chainOf(window._owner)] : []);

/** One window on it. */
class TestWindow extends (NativeWindow as unknown as new (options: unknown) => any) {
  /**
   * Plain writable properties hide the inherited declarations, so simple assignments work. This
   * has to be ready before an instance exists, because the base constructor already writes
   * `alwaysInFront` and `_init` writes `_bounds`.
   */
  static {
    for (const name of ['closed', 'displayState', 'stage', 'alwaysInFront', '_bounds', '_x'])
      Object.defineProperty(this.prototype, name, { writable: true, value: undefined });
  }

  /**
   * These initialisers run after the base constructor has returned and overwrite what it set under
   * the same names, such as `alwaysInFront`.
   */
  name = '';
  closed = false;
  displayState = 'normal';
  stage = { displayState: 'normal' };
  alwaysInFront = false;

  constructor(name: string, owner: TestWindow | null = null) {
    // The owner is put on an object derived from real options, so it still passes the type check
    // of the constructor.
    super(Object.create(new NativeWindowInitOptions(), { owner: { value: owner } }));
    this.name = name;
    // Takes the place of `activate()`: the request has to be set first, or `_showHide` would find
    // nothing to show.
    this.bRequestedVisibility = true;
    this._showHide(true);
  }

  /**
   * Called from inside the base constructor. The size of 100 by 50 is what the test of sizes
   * starts from.
   */
  _init(): void {
    this._bounds = new Rectangle(0, 0, 100, 50);
    screen.unshift(this);
  }
  /**
   * The state changes before the event goes out, so listeners already read the new one.
   */
  private change(state: string): void {
    const before = this.displayState;
    this.displayState = state;
    this.dispatchEvent(new NativeWindowDisplayStateEvent('displayStateChange', false, false, before, state));
  }
  _minimize(): void {
    this.change('minimized');
  }
  _restore(): void {
    this.change('normal');
  }
  _activate(): void {}
  _isDisplayed(): boolean {
    return true;
  }
  _ownerChainIsDisplayed(): boolean {
    return true;
  }
  actualVisibility(): boolean {
    return this._visible as boolean;
  }
  closedOwnerWindow(): void {}
  displayStateChangeForOwnedWindow(): void {}
  _buildZOrderInfoDictionary(): void {}
  _getOwnedWindowsInFrontToBackZOrder(owner: TestWindow): TestWindow[] {
    // Leaves out hidden windows, and so also a new one that `_showHide` is just placing.
    return screen.filter(window => window._owner === owner && window._visible);
  }
  _listDisplayedWindowsInFrontToBackZOrder(): TestWindow[] {
    return screen.slice();
  }
  _findCommonOwner(a: TestWindow, b: TestWindow): TestWindow | null {
    return chainOf(a).find(window => chainOf(b).includes(window)) ?? null;
  }
  /**
   * Picks the branch directly below the common owner. For the chain tools, main and the owner
   * `main`, the index is 1 - 1 = 0, which is `tools`; without an owner it is the last entry,
   * `main`, and so the whole tree.
   */
  _getSubtreeInFrontToBackZOrder(window: TestWindow, owner: TestWindow | null): TestWindow[] {
    const chain = chainOf(window);
    const top = chain[(owner ? chain.indexOf(owner) : chain.length) - 1]!;
    return screen.filter(each => chainOf(each).includes(top));
  }
  _findWindowWithHighestZ(window: TestWindow, owner: TestWindow): TestWindow {
    return this._getSubtreeInFrontToBackZOrder(window, owner)[0]!;
  }
  _findWindowWithLowestZ(window: TestWindow, owner: TestWindow): TestWindow {
    return this._getSubtreeInFrontToBackZOrder(window, owner).pop()!;
  }
  _orderInFrontOf(target: TestWindow): boolean {
    // Removed before the target is looked up, so the index fits the shortened list. The insertion
    // removes nothing, its result is empty, and the answer is true.
    screen.splice(screen.indexOf(this), 1);
    return !screen.splice(screen.indexOf(target), 0, this).length;
  }
  _orderInBackOf(target: TestWindow): boolean {
    screen.splice(screen.indexOf(this), 1);
    return !screen.splice(screen.indexOf(target) + 1, 0, this).length;
  }
  _orderToFront(): void {
    moves.push(this.name);
    place(this, 0);
  }
  _orderToBack(): void {
    place(this, screen.length);
  }
}

const order = (): string => screen.map(({ name }) => name).join(' ');

let main: TestWindow;
let tools: TestWindow;
let help: TestWindow;
let other: TestWindow;
beforeEach(() => {
  // Emptied in place, since the hooks hold on to these two arrays.
  screen.length = moves.length = 0;
  main = new TestWindow('main');
  tools = new TestWindow('tools', main);
  help = new TestWindow('help', main);
  other = new TestWindow('other');
});

test('options that can’t be are refused', () => {
  const options = (values: PropertyDescriptorMap): any =>
    Object.defineProperties(new NativeWindowInitOptions(), values);
  expect(new NativeWindowInitOptions().transparent).toBe(undefined);
  expect(() => new NativeWindow(null)).toThrow('Parameter initOptions must be non-null.');
  const isTransparent = { transparent: { value: true } };
  expect(() => new NativeWindow(options(isTransparent))).toThrow('Transparent windows are only supported when');
  // This combination is allowed, so the constructor gets as far as `_init`, which `NativeWindow`
  // alone doesn't have. The error shows that the checks were passed.
  expect(() => new NativeWindow(options({ ...isTransparent, systemChrome: { value: 'none' } }))).toThrow(
    'does not implement _init',
  );
  main.closed = true;
  expect(() => new TestWindow('late', main)).toThrow('Owner windows cannot be closed.');
});

test('windows change places with those that belong to them', () => {
  expect(order()).toBe('other help tools main');
  expect(tools.orderInFrontOf(other)).toBe(true);
  expect(order()).toBe('help tools main other');
  expect(tools.orderInFrontOf(help)).toBe(true);
  expect(order()).toBe('tools help main other');
  // Here `other` goes in front of the whole tree of `main`, not between its windows: the target is
  // `tools`, the frontmost. Going back, the target is `main`, the rearmost.
  expect(other.orderInFrontOf(help)).toBe(true);
  expect(other.orderInBackOf(help)).toBe(true);
  expect(order()).toBe('tools help main other');
  // Owned windows stay in front of their owners.
  expect([main.orderInFrontOf(tools), main.orderInFrontOf(main), tools.orderInBackOf(main)]).toEqual([
    false,
    false,
    false,
  ]);
});

test('a window comes to the front with its owners, and only what has to moves', () => {
  // Wanted from the back are main, help, tools. Place 2 holds `tools` instead of `main`, so all
  // three are raised.
  tools._implOrderToFront();
  expect([order(), moves]).toEqual(['tools help main other', ['main', 'help', 'tools']]);
  moves.length = 0;
  help._implOrderToFront();
  expect(order()).toBe('help tools main other');
  moves.length = 0;
  help._implOrderToFront();
  expect(moves).toEqual([]);
  tools._implOrderToBack();
  expect(order()).toBe('other help tools main');
});

test('owned windows are hidden and shown with their owner, until they are closed', () => {
  // `help` is minimised on its own before its owner is, and so must stay minimised when `main` is
  // restored.
  help.minimize();
  main.minimize();
  expect([tools._visible, help._visible]).toEqual([false, false]);
  main.restore();
  expect([tools._visible, help.displayState]).toEqual([true, 'minimized']);
  tools.dispatchEvent(new Event(Event.CLOSE));
  expect([...main._ownedWindows]).toEqual([help]);
  main.closed = true;
  expect(() => main.activate()).toThrow('Cannot perform operation on closed window.');
  // `main` is closed here too, yet NaN is reported, as arguments are checked first.
  expect(() => (main.bounds = new Rectangle(NaN))).toThrow('One of the parameters is invalid.');
});

test('a window gets its new size when it is restored', () => {
  other.stage.displayState = 'fullScreen';
  other.maxSize = new Point(80, 60);
  expect([other.bounds.width, other.bounds.height, other.stage.displayState]).toEqual([80, 50, 'normal']);
  other.minimize();
  other.bounds = new Rectangle(0, 0, 0, 10);
  expect(other.displayState).toBe('minimized');
  other.bounds = new Rectangle(0, 0, 10, 10);
  expect(other.displayState).toBe('normal');
  other.minimize();
  // A coordinate restores at once, with the present size deciding.
  other.x = 5;
  expect([other.displayState, other.x]).toEqual(['normal', 5]);
  other.minimize();
  NativeWindow._restoreIsAsync = true;
  // Nothing happens on restoring, so the event can be sent by hand, and the old width of 10 is
  // seen until then.
  other._restore = () => {};
  other.bounds = new Rectangle(0, 0, 20, 20);
  expect(other.bounds.width).toBe(10);
  other.dispatchEvent(new NativeWindowDisplayStateEvent('displayStateChange'));
  expect([other.bounds.width, other.hasEventListener('displayStateChange')]).toEqual([20, false]);
  // The flag is static and would otherwise stay set for whatever runs next.
  NativeWindow._restoreIsAsync = false;
});
