import { Point } from '../core/geom/Point';
import { as3, definitionOf } from '../kernel/class';
import { ArgumentError, Error, RangeError, TypeError } from '../kernel/errors';
import { strict } from '../kernel/types';
import { DisplayObject } from './DisplayObject';
import { InteractiveObject } from './InteractiveObject';
import { DIRTY_TRANSFORM } from './internal/bits';
import { DisplayObjectContainerInternal } from './internal/DisplayObjectContainerInternal';
import { DisplayObjectInternal } from './internal/DisplayObjectInternal';

const ALL = 0x7fffffff;
/** How often a child is taken away from where a listener puts it. */
const MAX_TRIES = 16;

/**
 * An object with children. Every edit of the list goes through `__addChildAt`, `__removeChildAt` and `__swapChildrenAt`, which
 * timelines override to keep up with what code does to their objects.
 *
 * Listeners run in the middle of an edit and may edit the tree themselves. So each step after an event first looks where the
 * child is by now: what a listener has done meanwhile is complete, and counts.
 */
export class DisplayObjectContainer extends InteractiveObject {
  static {
    as3(this, 'flash.display::DisplayObjectContainer', { fields: { _textSnapshot: null } });
  }

  declare readonly __internal: DisplayObjectContainerInternal;
  /** @internal */
  declare _textSnapshot: object | null;

  override __createInternal(): DisplayObjectContainerInternal {
    return new DisplayObjectContainerInternal(this);
  }

  static override __internalKeys(names: string[]): string[] {
    super.__internalKeys(names).push('_textSnapshot');
    return names;
  }

  get numChildren(): int {
    return this.__internal._childrenLength;
  }

  /** Whether children can be targets of the mouse. Otherwise this container takes their place. */
  get mouseChildren(): boolean {
    return this.__internal._mouseChildren;
  }
  set mouseChildren(value: boolean) {
    this.__internal._mouseChildren = !!value;
  }

  get tabChildren(): boolean {
    return false;
  }
  set tabChildren(value: boolean) {}

  get textSnapshot(): object {
    const TextSnapshot = definitionOf<new () => object>('flash.text::TextSnapshot')!;
    return (this._textSnapshot ??= new TextSnapshot());
  }

  /** On top of all others. A child that is here already moves up, without events. */
  addChild<T extends DisplayObject>(child: T): T {
    return this.__addChildAt(given(child), this.numChildren, false, true);
  }

  /** An index outside the list counts as the nearest end. */
  addChildAt<T extends DisplayObject>(child: T, index: int): T {
    return this.__addChildAt(given(child), index | 0, false, true);
  }

  removeChild<T extends DisplayObject>(child: T): T {
    this.__removeChildAt(this.getChildIndex(child), false, false);
    return child;
  }

  /** Null when there is no such child. */
  removeChildAt(index: int): DisplayObject | null {
    return this.__removeChildAt(index | 0, false, false);
  }

  /** Removes the children from `beginIndex` to `endIndex`, both included. */
  removeChildren(beginIndex: int = 0, endIndex: int = ALL): void {
    const { numChildren } = this;
    const begin = beginIndex | 0;
    let end = endIndex | 0;
    if (end === ALL) end = numChildren - 1;
    if (numChildren === 0 || begin >= numChildren) return;
    if (begin < 0 || end < begin || end > numChildren) Error.throwError(RangeError, 2006);
    for (let count = Math.min(end, numChildren - 1) - begin; count >= 0; count--)
      this.__removeChildAt(begin, false, false);
  }

  getChildAt(index: int): DisplayObject | null {
    const i = index | 0;
    return i >= 0 && i < this.numChildren ? this.__internal._children[i]!.__external : null;
  }

  /** -1 for somebody else's child. */
  getChildIndex(child: DisplayObject): int {
    return this.__internal._children.indexOf(given(child).__internal);
  }

  setChildIndex(child: DisplayObject, index: int): void {
    if (this.getChildIndex(child) >= 0) this.__addChildAt(child, index | 0, false, true);
  }

  /** The first child with the name. */
  getChildByName(name: string): DisplayObject | null {
    const sought = typeof name === 'string' ? name : null;
    const { numChildren } = this;
    const { _children } = this.__internal;
    for (let i = 0; i < numChildren; i++)
      if (_children[i]!.__external.__name === sought) return _children[i]!.__external;
    return null;
  }

  /** True for this container and everything below it. */
  contains(child: DisplayObject): boolean {
    return this.__contains(given(child));
  }

  swapChildren(child1: DisplayObject, child2: DisplayObject): void {
    given(child1, 'child1');
    given(child2, 'child2');
    this.__swapChildrenAt(this.getChildIndex(child1), this.getChildIndex(child2));
  }

  swapChildrenAt(index1: int, index2: int): void {
    this.__swapChildrenAt(index1 | 0, index2 | 0);
  }

  /** Everything that draws at the point of the stage, the lowest first. */
  getObjectsUnderPoint(point: Point): DisplayObject[] {
    const internal = this.__internal;
    const hits: DisplayObject[] = [];
    const stagePoint = strict(point, Point) ?? Error.throwError(TypeError, 2007, 'point');
    const { x, y } = DisplayObjectInternal.__stageToCanvas(stagePoint.clone());
    internal.__hitTest(x, y, false, hits, false, internal);
    return hits.reverse();
  }

  areInaccessibleObjectsUnderPoint(point: Point): boolean {
    return false;
  }

  stopAllMovieClips(forUnload: boolean = false): void {
    this.__stopAllMovieClips(!!forUnload, -1);
  }

  /**
   * @internal Puts the child at the index, out of wherever it is. `suppress` keeps the events back; `attachMask` lets the
   * child join the masking layer that it lands on.
   */
  __addChildAt<T extends DisplayObject>(child: T, index: int, suppress: boolean, attachMask: boolean): T {
    const internal = this.__internal;
    const own = child.__internal;
    if (child === (this as DisplayObject)) Error.throwError(ArgumentError, 2024);
    if (this.__isInside(own)) Error.throwError(ArgumentError, 2150);
    if (this.__has(own)) {
      this.__moveChild(own, index, attachMask);
      return child;
    }
    // A listener that hears of the removal may place the child elsewhere. One that always does so wins in the end.
    for (let tries = 0; own.__parentInternal; tries++) {
      if (tries === MAX_TRIES) return child;
      const parent = own.__parentInternal;
      parent.__external.__removeChildAt(parent._children.indexOf(own), suppress, true);
    }
    if (this.__isInside(own)) {
      child.__broadcastSetStage(null, false, suppress);
      Error.throwError(ArgumentError, 2150);
    }

    const { _children } = internal;
    const place = Math.max(0, Math.min(index, internal._childrenLength));
    for (let i = internal._childrenLength++; i > place; i--) _children[i] = _children[i - 1]!;
    _children[place] = own;
    internal.__listChanged();
    own.__setDirty(DIRTY_TRANSFORM);
    child.__broadcastSetParent(this, suppress);
    // What stood in a button's state is on the stage already, but has never heard of it.
    const isUnaware = own._stage !== null && !own.__stageNotified;
    if (this.__has(own) && (own._stage !== internal._stage || isUnaware))
      child.__broadcastSetStage(internal._stage, internal.__stageInternal, suppress);
    if (attachMask && this.__has(own)) this.__attachToMaskingLayer(_children.indexOf(own), child);
    return child;
  }

  private __has(own: DisplayObjectInternal): boolean {
    return own.__parentInternal === this.__internal;
  }

  private __moveChild(own: DisplayObjectInternal, index: int, attachMask: boolean): void {
    const { _children, _childrenLength } = this.__internal;
    const from = _children.indexOf(own);
    const to = Math.max(0, Math.min(index, _childrenLength - 1));
    if (from === to) return;
    const step = from < to ? 1 : -1;
    for (let i = from; i !== to; i += step) _children[i] = _children[i + step]!;
    _children[to] = own;
    if (attachMask) this.__attachToMaskingLayer(to, own.__external);
    this.__internal.__listChanged();
  }

  /** Whether this container lies below the object, which then cannot become its child: every walk would be endless. */
  private __isInside(object: DisplayObjectInternal): boolean {
    let parted: DisplayObjectInternal | null = null;
    let node: DisplayObjectInternal | undefined = this.__internal;
    while (node && node !== object) {
      // The current state of a button hangs below it too.
      const above: DisplayObject | null = node.__parent ?? node.__stageParent;
      if (!above) parted = node;
      node = (above ?? node.__disposableParent)?.__internal;
    }
    if (!node) return false;
    if (!parted) return true;
    // They have just been parted, and only the event of that still goes from one to the other. It ends here.
    parted.__disposableParent = null;
    return false;
  }

  /**
   * @internal Takes a child out of the list. `skipStage` leaves it on its stage, for a caller that puts it elsewhere at once.
   */
  __removeChildAt(index: int, suppress: boolean, skipStage: boolean): DisplayObject | null {
    const internal = this.__internal;
    const { _children } = internal;
    if (index < 0 || index >= internal._childrenLength) return null;
    const own = _children[index]!;
    const child = own.__external;
    const last = --internal._childrenLength;
    for (let i = index; i < last; i++) _children[i] = _children[i + 1]!;
    (_children as (DisplayObjectInternal | null)[])[last] = null;
    internal.__listChanged();
    child.__broadcastSetParent(null, suppress);
    if (skipStage || own.__parentInternal) return child;
    own.__setDirty(DIRTY_TRANSFORM);
    if (!this.__isInside(own)) own.__disposableParent = this;
    child.__broadcastSetStage(null, internal.__stageInternal, suppress);
    own.__disposableParent = null;
    return child;
  }

  /** @internal */
  __swapChildrenAt(index1: int, index2: int): void {
    const { _children } = this.__internal;
    const child1 = _children[index1];
    const child2 = _children[index2];
    if (!child1 || !child2) return;
    _children[index1] = child2;
    _children[index2] = child1;
    this.__internal.__listChanged();
  }

  /** @internal A child that code puts on top of masked objects is masked like them. */
  __attachToMaskingLayer(index: int, child: DisplayObject): void {
    const own = child.__internal;
    if (own.__isMaskingLayer()) return;
    const below = index > 0 ? this.__internal._children[index - 1]! : null;
    const layer = below && (below.__mask?.__internal ?? below);
    own.__setMaskInternal(layer?.__isMaskingLayer() ? layer.__external : null);
  }

  /** @internal */
  __contains(child: DisplayObject): boolean {
    let node: DisplayObjectInternal | null = child.__internal;
    while (node && node !== this.__internal) node = node.__parentInternal;
    return node !== null;
  }

  override __stopAllMovieClips(forUnload: boolean, swfUID: int): void {
    const internal = this.__internal;
    for (let i = 0; i < internal._childrenLength; i++)
      internal._children[i]!.__external.__stopAllMovieClips(forUnload, swfUID);
    super.__stopAllMovieClips(forUnload, swfUID);
  }

  override __concatTotalFrames(frames: int): void {
    const internal = this.__internal;
    const before = internal._concatenatedTotalFrames;
    super.__concatTotalFrames(frames);
    const total = internal._concatenatedTotalFrames;
    if (total === before) return;
    for (let i = 0; i < internal._childrenLength; i++) internal._children[i]!.__external.__concatTotalFrames(total);
  }

  override __isDisposed(): boolean {
    return false;
  }

  override toString(): string {
    return '[object DisplayObjectContainer]';
  }
}

/** An argument that must be a display object, and not null. */
function given<T extends DisplayObject>(value: T, name: string = 'child'): T {
  return (strict(value, DisplayObject) as T | null) ?? Error.throwError(TypeError, 2007, name);
}
