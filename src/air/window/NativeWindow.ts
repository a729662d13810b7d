/*
 * Keeps the ownership, geometry and stacking rules of desktop windows, and leaves the actual work
 * to the underscore hooks that `WindowLayer` declares. Setters and state changes first turn away
 * bad arguments and closed windows, then leave full screen or restore where that is needed, and
 * reach a hook last. An owner hears of its own state changes by event and passes showing and
 * hiding down to the windows it owns. Requests to reorder first work out which part of the
 * ownership tree moves, then move it window by window while the class-wide `_skipEnsureZOrder` is
 * set.
 */
import { IllegalOperationError } from '../../core/errors/IllegalOperationError';
import { Point } from '../../core/geom/Point';
import { Rectangle } from '../../core/geom/Rectangle';
import { VectorNativeWindow, type Vector } from '../../core/vector/vectors';
import { StageDisplayState } from '../../display/stage/StageDisplayState';
import { NativeWindowDisplayStateEvent } from '../../events/device/desktopEvents';
import { Event } from '../../events/Event';
import { as3, closure } from '../../kernel/class';
import { ArgumentError, Error } from '../../kernel/errors';
import { strict } from '../../kernel/types';
import { NativeWindowDisplayState, NativeWindowSystemChrome, NativeWindowType } from './constants';
import { NativeWindowInitOptions } from './NativeWindowInitOptions';
import { WindowLayer } from './windowLayer';

const { DISPLAY_STATE_CHANGE } = NativeWindowDisplayStateEvent;
const { MINIMIZED } = NativeWindowDisplayState;

/**
 * Refuses NaN alone: zero, negative and infinite values pass.
 */
const checkNumbers = (...values: number[]): void => {
  if (values.some(Number.isNaN)) Error.throwError(ArgumentError, 2004);
};

/** A window of a desktop. Owned windows stay in front of their owner, and come and go with it. */
export class NativeWindow extends WindowLayer {
  static {
    as3(this, 'flash.display::NativeWindow');
  }

  /** @internal A restored window gets its state with a later event, and its new bounds after that. */
  static _restoreIsAsync = false;
  /** @internal While windows are put in order here, nobody else needs to. */
  static _skipEnsureZOrder = false;

  /** @internal */
  _owner: NativeWindow | null = null;
  /** @internal */
  readonly _ownedWindows: Vector<NativeWindow> = new VectorNativeWindow();
  /** @internal What has been asked for, and what its owners let it be. */
  bRequestedVisibility = false;
  /**
   * The state that `_showHide` applied last. It differs from the request while an owner keeps the
   * window hidden.
   */
  private _visible = false;
  /**
   * Null until a maximum has been set.
   */
  private _maxSize: Point | null = null;

  /**
   * The settings are checked before `_init`, so a refused combination never reaches the desktop.
   * The link to the owner comes last, once the window has been set up.
   */
  constructor(initOptions: NativeWindowInitOptions | null) {
    const options = strict(initOptions, NativeWindowInitOptions);
    super();
    if (!options) Error.throwError(ArgumentError, 2007, 'initOptions');
    const owner = options.owner as NativeWindow | null;
    // Whatever is not "none" counts as chrome, undefined included. Options with `transparent` true
    // and no `systemChrome` are therefore refused.
    const hasChrome = options.systemChrome !== NativeWindowSystemChrome.NONE;
    const refuse = (reason: string): never => {
      throw new Error(`Illegal window settings.  ${reason}`);
    };
    if (options.transparent && hasChrome)
      refuse('Transparent windows are only supported when systemChrome is set to "none".');
    if (options.type === NativeWindowType.LIGHTWEIGHT && hasChrome)
      refuse('Lightweight windows are only supported when systemChrome is set to "none".');
    if (owner?.closed) refuse('Owner windows cannot be closed.');
    this._init(options, false);
    if (!owner) return;
    // Taken over from the owner before the two are linked, so no owner event can reach this window
    // yet.
    this.alwaysInFront = owner.alwaysInFront;
    this._owner = owner;
    owner.addOwnedWindow(this);
  }

  get owner(): NativeWindow | null {
    return this._owner;
  }

  private checkOpen(): void {
    if (this.closed) Error.throwError(IllegalOperationError, 3200);
  }

  // --- Place and size ------------------------------------------------------------------------------------------------

  get bounds(): Rectangle {
    return this._bounds as Rectangle;
  }
  /**
   * Arguments are checked before the window's state: a closed window that is given NaN reports the
   * invalid parameter, not that it is closed.
   */
  set bounds(value: Rectangle) {
    const rect = strict(value, Rectangle) ?? Error.throwError(ArgumentError, 2007, 'rect');
    checkNumbers(rect.x, rect.y, rect.width, rect.height);
    this.checkOpen();
    // True here means that the callback will store the rectangle after a later event. In the other
    // cases, a restore that happens at once included, it is stored on the next line.
    const isRestored = this.restoreOrLeaveFullScreen(rect.width, rect.height, () => (this._bounds = rect));
    if (!isRestored) this._bounds = rect;
  }

  get x(): number {
    return this._x;
  }
  set x(value: number) {
    // The right side runs first, so a minimised window is restored before the hook gets its
    // coordinate, and a rejected value leaves the old one in place.
    this._x = this.prepareCoordinate(value);
  }

  get y(): number {
    return this._y;
  }
  set y(value: number) {
    this._y = this.prepareCoordinate(value);
  }

  get width(): number {
    return this._width;
  }
  set width(value: number) {
    // The new width is paired with the present height to decide about restoring: 0 leaves a
    // minimised window minimised, though the 0 is still stored.
    this._width = this.prepareCoordinate(value, width => [width, this.bounds.height]);
  }

  get height(): number {
    return this._height;
  }
  set height(value: number) {
    this._height = this.prepareCoordinate(value, height => [this.bounds.width, height]);
  }

  /** Makes the window ready for a new coordinate or side; `sizeWith` tells its size then. */
  private prepareCoordinate(
    value: number,
    sizeWith: (value: number) => [width: number, height: number] = () => [this.bounds.width, this.bounds.height],
  ): number {
    // Converts as `Number` does: "12" becomes 12 and null becomes 0, while undefined becomes NaN
    // and is refused on the next line.
    const number = Number(value);
    checkNumbers(number);
    this.checkOpen();
    // No callback is passed, so the result is false even when restoring is asynchronous, and the
    // caller stores its value right after `restore()` returns.
    if (this.displayState === MINIMIZED) this.restoreOrLeaveFullScreen(...sizeWith(number));
    else this.leaveFullScreen();
    return number;
  }

  /** A window that gets a size again is shown. True when the rest has to wait for that. */
  private restoreOrLeaveFullScreen(width: number, height: number, whenRestored?: () => void): boolean {
    // A size with a side of 0 gives nothing to show, so it doesn't restore: 0 by 10 stays
    // minimised, 10 by 10 goes on to `restore()`.
    if (this.displayState !== MINIMIZED || width === 0 || height === 0) {
      this.leaveFullScreen();
      return false;
    }
    const isLater = NativeWindow._restoreIsAsync && !!whenRestored;
    if (isLater) {
      const follow = (): void => {
        // Removed before the callback runs, so one assignment of bounds is carried out once, at
        // the first display state event that follows.
        this.removeEventListener(DISPLAY_STATE_CHANGE, follow);
        whenRestored();
      };
      // Listening has to start before `restore()`, or an event sent during that call would be
      // missed.
      this.addEventListener(DISPLAY_STATE_CHANGE, follow);
    }
    this.restore();
    return isLater;
  }

  /**
   * Changes the stage in the two full-screen states alone, so callers may use it without looking
   * at the state first.
   */
  private leaveFullScreen(): void {
    const { stage } = this;
    const { FULL_SCREEN, FULL_SCREEN_INTERACTIVE, NORMAL } = StageDisplayState;
    if (stage.displayState === FULL_SCREEN || stage.displayState === FULL_SCREEN_INTERACTIVE)
      stage.displayState = NORMAL;
  }

  get maxSize(): Point | null {
    return this._maxSize;
  }
  /**
   * A new maximum shrinks the window at once if it is too large, but never enlarges it. With
   * bounds of 100 by 50 and a maximum of 80 by 60, the width becomes 80 and the height stays 50.
   */
  set maxSize(value: Point) {
    const size = strict(value, Point) ?? Error.throwError(ArgumentError, 2007, 'size');
    checkNumbers(size.x, size.y);
    this.checkOpen();
    this._maxSize = size;
    const { bounds } = this;
    if (bounds.width <= size.x && bounds.height <= size.y) return;
    bounds.width = Math.min(bounds.width, size.x);
    bounds.height = Math.min(bounds.height, size.y);
    // Goes through the setter, which also leaves full screen and restores a minimised window if
    // neither side is 0. A window that already fits returned above and keeps its state.
    this.bounds = bounds;
  }

  // --- States --------------------------------------------------------------------------------------------------------

  minimize(): void {
    this.checkOpen();
    this.leaveFullScreen();
    // Unlike maximising, restoring and activating, this doesn't ask whether the owners are
    // displayed.
    this.whileOrdering(() => this._minimize());
  }

  /**
   * A closed window throws, whereas one whose owners are not displayed is left as it is without an
   * error. `restore` and `activate` make the same distinction.
   */
  maximize(): void {
    this.checkOpen();
    if (!this._ownerChainIsDisplayed()) return;
    this.leaveFullScreen();
    this._maximize();
  }

  restore(): void {
    this.checkOpen();
    if (!this._ownerChainIsDisplayed()) return;
    this.leaveFullScreen();
    this._restore();
  }

  activate(): void {
    this.checkOpen();
    if (!this._ownerChainIsDisplayed()) return;
    this._activate();
    // The owned windows are shown at the first activation; later ones end here.
    if (this.bRequestedVisibility) return;
    this.bRequestedVisibility = true;
    this.showOwned(true);
  }

  /** @internal Shows or hides the window, and with it those that it owns. */
  _showHide(show: boolean): void {
    // Being shown takes both a request of the window's own and the consent of its owner. An owned
    // window that nobody asked for stays hidden when its owner appears.
    const isVisible = this.bRequestedVisibility && show;
    // Without a change the walk ends here, and the windows below are not visited either.
    if (isVisible === this._visible) return;
    const owner = this._owner;
    let reference = owner;
    // The window goes in front of the frontmost window of the same owner, or of the owner itself
    // if none is listed. With `tools` in front of `main`, a new `help` gives help, tools, main.
    // The search runs before `_visible` changes, so a hook that lists visible windows doesn't find
    // this one.
    if (isVisible && owner?._ownedWindows.length)
      reference = (this._getOwnedWindowsInFrontToBackZOrder(owner) as Vector<NativeWindow>)[0] ?? owner;
    this._visible = isVisible;
    if (isVisible && owner) this._orderInFrontOf(reference);
    this.showOwned(isVisible);
  }

  /**
   * Minimised windows are passed over, so showing or hiding an owner here doesn't touch them or
   * what they own.
   */
  private showOwned(show: boolean): void {
    for (const owned of this._ownedWindows) if (owned.displayState !== MINIMIZED) owned._showHide(show);
  }

  // --- Owned windows -------------------------------------------------------------------------------------------------

  /** @internal */
  addOwnedWindow(owned: NativeWindow): void {
    // The owner listens once for all its windows: the first one adds the two listeners, and the
    // last one to go takes them away. Removal needs `closure` to give the same function again for
    // the same object and name.
    if (!this._ownedWindows.length) {
      this.addEventListener(Event.CLOSE, closure(this, 'closedOwnerWindow'));
      this.addEventListener(DISPLAY_STATE_CHANGE, closure(this, 'displayStateChangeForOwnerWindow'));
    }
    owned.addEventListener(Event.CLOSE, () => this.removeOwnedWindow(owned));
    owned.addEventListener(DISPLAY_STATE_CHANGE, closure(owned, 'displayStateChangeForOwnedWindow'));
    this._ownedWindows.push(owned);
  }

  /** @internal */
  removeOwnedWindow(owned: NativeWindow): void {
    const index = this._ownedWindows.indexOf(owned);
    // Without the test, an index of -1 would make `splice` remove the last window of the list.
    if (index >= 0) this._ownedWindows.splice(index, 1);
    owned.removeEventListener(DISPLAY_STATE_CHANGE, closure(owned, 'displayStateChangeForOwnedWindow'));
    if (this._ownedWindows.length) return;
    this.removeEventListener(Event.CLOSE, closure(this, 'closedOwnerWindow'));
    this.removeEventListener(DISPLAY_STATE_CHANGE, closure(this, 'displayStateChangeForOwnerWindow'));
  }

  /** @internal Owned windows are minimised and restored with their owner. */
  displayStateChangeForOwnerWindow(event: NativeWindowDisplayStateEvent): void {
    // Decided by the state that was left, so going from minimised straight to maximised brings the
    // owned windows back too.
    if (event.beforeDisplayState === MINIMIZED) {
      const above = this._owner;
      // This window may itself be owned. If its owner is hidden or minimised, nothing below is
      // shown yet; an owner that is closed no longer counts.
      const isShown = !above || above.closed || (above.actualVisibility() && above.displayState !== MINIMIZED);
      if (!isShown) return;
      for (const owned of this._ownedWindows) {
        // A window that was minimised on its own is minimised again instead of shown, so it
        // doesn't pop up with its owner.
        if (owned.displayState === MINIMIZED) owned.minimize();
        else owned._showHide(true);
      }
    } else if (event.afterDisplayState === MINIMIZED) for (const owned of this._ownedWindows) owned._showHide(false);
  }

  // --- Order ---------------------------------------------------------------------------------------------------------

  /** Puts this window in front of another one, with those that move with it. False when that can't be. */
  orderInFrontOf(window: NativeWindow): boolean {
    const other = strict(window, NativeWindow)!;
    if (!this._isDisplayed() || !other._isDisplayed() || this.owns(other)) return false;
    // The common owner decides how much moves. If `main` owns `tools` and `help`, putting `tools`
    // before `help` moves `tools` alone; putting it before an unrelated window moves the whole
    // tree of `main`.
    const owner = this._findCommonOwner(this, other);
    const target = this._findWindowWithHighestZ(other, owner);
    const moving = this._getSubtreeInFrontToBackZOrder(this, owner) as Vector<NativeWindow>;
    // Each one goes directly before the target, so they keep their order.
    return this.whileOrdering(() => moving.every(each => each._orderInFrontOf(target)));
  }

  orderInBackOf(window: NativeWindow): boolean {
    const other = strict(window, NativeWindow)!;
    if (!this._isDisplayed() || !other._isDisplayed()) return false;
    // A window can't go behind one of its owners, however far up, since owned windows stay in
    // front.
    for (let owner = this._owner; owner; owner = owner._owner) if (owner === other) return false;
    const owner = this._findCommonOwner(this, other);
    const target = this._findWindowWithLowestZ(other, owner);
    const moving = this._getSubtreeInFrontToBackZOrder(this, owner) as Vector<NativeWindow>;
    // Each window goes directly behind the target, so the rearmost has to go first. For help,
    // tools, main the calls are main, tools, help, which leaves them in their old order. The first
    // hook that answers false ends the run.
    return this.whileOrdering(() => moving.reverse().every(each => each._orderInBackOf(target)));
  }

  /** Whether the other window is this one or below it. */
  private owns(other: NativeWindow): boolean {
    return this === other || this._ownedWindows.some(owned => owned.owns(other));
  }

  /**
   * The flag is shared by all windows; `finally` clears it even if a hook throws.
   */
  private whileOrdering<T>(order: () => T): T {
    NativeWindow._skipEnsureZOrder = true;
    try {
      return order();
    } finally {
      NativeWindow._skipEnsureZOrder = false;
    }
  }

  /** @internal Brings this window and its owners before the rest of their tree. What is in its place already stays. */
  _implOrderToFront(): void {
    const wanted = this.orderedTree('_buildWindowTreeRecursiveOrderToFront');
    const present = this._listDisplayedWindowsInFrontToBackZOrder() as Vector<NativeWindow>;
    this.whileOrdering(() => {
      // `wanted` runs from back to front and `present` from front to back, so the index counts
      // down. Three wanted windows belong in the front places 2, 1 and 0, and the comparison
      // starts at 2.
      let at = Math.min(wanted.length, present.length) - 1;
      let isInPlace = true;
      for (const window of wanted) {
        if (at < 0) break;
        // From the first mismatch on, each later window has to be raised as well, because a raised
        // window lands in front of those that were in place.
        isInPlace &&= window === present[at];
        at--;
        if (!isInPlace) window._orderToFront();
      }
    });
  }

  /** @internal */
  _implOrderToBack(): void {
    // Reversed, the list begins with the front window. Each is sent behind everything, so the root
    // goes last and ends up rearmost.
    const wanted = this.orderedTree('_buildWindowTreeRecursiveOrderToBack').reverse();
    this.whileOrdering(() => wanted.forEach(window => window._orderToBack()));
  }

  /** The windows on the screen that belong together with this one, from the back to the front. */
  private orderedTree(
    build: '_buildWindowTreeRecursiveOrderToFront' | '_buildWindowTreeRecursiveOrderToBack',
  ): NativeWindow[] {
    if (!this._isDisplayed()) return [];
    const chain: NativeWindow[] = [this];
    // The loop also walks through the owners that it adds, up to the window that has none.
    for (const window of chain) if (!window.closed && window._owner) chain.push(window._owner);
    // A closed window adds no owner to the chain, so the chain stops there and the closed root
    // makes the result empty.
    const root = chain[chain.length - 1]!;
    if (root.closed) return [];
    const list: NativeWindow[] = [];
    this[build](root, list, this._buildZOrderInfoDictionary(), chain);
    // Filtered after the walk, so a window that isn't displayed doesn't cut off those below it.
    return list.filter(window => window._isDisplayed());
  }

  /** @internal Every window comes before those that it owns, and the marked branch comes last. */
  _buildWindowTreeRecursiveOrderToFront(
    window: NativeWindow,
    list: NativeWindow[],
    order: unknown,
    chain: readonly NativeWindow[],
  ): void {
    list.push(window);
    const owned = this.ownedFromTheBack(window, order);
    for (const other of [...owned.filter(each => !chain.includes(each)), ...owned.filter(each => chain.includes(each))])
      this._buildWindowTreeRecursiveOrderToFront(other, list, order, chain);
  }

  /** @internal Here the marked branch comes first. */
  _buildWindowTreeRecursiveOrderToBack(
    window: NativeWindow,
    list: NativeWindow[],
    order: unknown,
    chain: readonly NativeWindow[],
  ): void {
    list.push(window);
    const owned = this.ownedFromTheBack(window, order);
    for (const other of [...owned.filter(each => chain.includes(each)), ...owned.filter(each => !chain.includes(each))])
      this._buildWindowTreeRecursiveOrderToBack(other, list, order, chain);
  }

  /**
   * Copied before it is reversed, so the list that the hook returned keeps its order.
   */
  private ownedFromTheBack(window: NativeWindow, order: unknown): NativeWindow[] {
    return Array.from(this._getOwnedWindowsInFrontToBackZOrder(window, order) as Vector<NativeWindow>).reverse();
  }
}
