import { as3 } from '../../kernel/class';
import type { DisplayObject } from '../DisplayObject';
import type { Sprite } from '../Sprite';
import { isDrawnBelow } from './ancestry';
import { DisplayObjectContainerInternal } from './DisplayObjectContainerInternal';
import type { DisplayObjectInternal } from './DisplayObjectInternal';

/** A container with vector graphics below its children, and with a hit area if it has been given one. */
export class SpriteInternal extends DisplayObjectContainerInternal {
  static {
    as3(this, 'flash.__native.display::SpriteInternal');
  }

  declare readonly __external: Sprite;

  /** The sprite whose shape stands for this one under the mouse. */
  _hitArea: Sprite | null = null;
  /** The sprite for which this one does that. */
  _hitAreaParent: Sprite | null = null;

  override __isInteractiveStrict(): boolean {
    return this._hitArea !== null || this._hitAreaParent !== null;
  }

  override __hitTest(
    x: number,
    y: number,
    shapeFlag: boolean,
    hits: DisplayObject[] | null,
    interactiveOnly: boolean,
    owner: DisplayObjectInternal,
  ): boolean {
    const targets = interactiveOnly && !this._mouseEnabled && !this._mouseChildren ? null : hits;
    if (this.__isHitPossible(x, y, owner)) {
      if (this.__hitTestChildren(x, y, shapeFlag, targets, interactiveOnly, owner)) return true;
      if (!this._hitArea && this.__isContentHit(x, y, shapeFlag)) {
        if (targets && (!interactiveOnly || this._mouseEnabled)) targets.push(owner.__external);
        return true;
      }
    }
    return this.__hitTestHitArea(x, y, shapeFlag, targets, owner);
  }

  /**
   * The hit test of the children. A sprite with a hit area is no target through them: their hits are dropped, except those of
   * text fields, buttons and sprites with a hit area of their own.
   */
  __hitTestChildren(
    x: number,
    y: number,
    shapeFlag: boolean,
    hits: DisplayObject[] | null,
    interactiveOnly: boolean,
    owner: DisplayObjectInternal,
  ): boolean {
    const start = hits?.length ?? 0;
    if (!this.__hitTestContent(x, y, shapeFlag, hits, interactiveOnly, owner)) return false;
    if (!interactiveOnly || !hits || !this._hitArea) return true;
    let kept = hits.length;
    while (kept > start) {
      const { __internal } = hits[kept - 1]!;
      if (__internal !== this && __internal.__isInteractiveStrict()) {
        // Such a sprite has chosen among its own children already.
        if (__internal instanceof SpriteInternal) return true;
        break;
      }
      kept--;
    }
    hits.length = kept;
    return kept > start;
  }

  /**
   * Tests the hit area in the sprite's name, where the ordinary walk would not find it: when it is hidden, lets the mouse
   * through or lies below the sprite.
   */
  __hitTestHitArea(
    x: number,
    y: number,
    shapeFlag: boolean,
    hits: DisplayObject[] | null,
    owner: DisplayObjectInternal,
  ): boolean {
    const area = this._hitArea?.__internal;
    if (!area || (area._mouseEnabled && area.__visible && !isDrawnBelow(area, this))) return false;
    const { _mouseEnabled, __visible } = area;
    area._mouseEnabled = area.__visible = true;
    const isHit = area.__hitTest(x, y, shapeFlag, null, true, owner);
    area._mouseEnabled = _mouseEnabled;
    area.__visible = __visible;
    if (isHit && hits) hits.push(owner.__external);
    return isHit;
  }

  override __hitTestMask(x: number, y: number): boolean {
    return super.__hitTestMask(x, y) || this.__isContentHit(x, y, true);
  }

  /** A sprite is the hit area of one other at most. */
  __setHitArea(area: Sprite | null): void {
    if (area === this._hitArea) return;
    this._hitArea?.__setHitAreaParent(null);
    area?.__internal._hitAreaParent?.__setHitArea(null);
    this._hitArea = area;
    area?.__setHitAreaParent(this.__external);
  }
}
