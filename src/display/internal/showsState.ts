/*
 * Extends a display object class with one replaceable inner object, the state, which is drawn,
 * measured and hit-tested through its host. `__exchangeState` makes and cuts the links, so that
 * render parent, stage and frame total follow the state. In a drawing, `__predraw` prepares the
 * state ahead of the host's own pass, `__drawContent` draws it, and `__setDirty0` clears its marks
 * afterwards. A host without a state adds nothing to bounds and is hit at no point.
 */
import { Matrix } from '../../core/geom/Matrix';
import type { Rectangle } from '../../core/geom/Rectangle';
import { declares } from '../../kernel/class';
import { ArgumentError, Error } from '../../kernel/errors';
import type { BitmapData } from '../../render2d/bitmap/BitmapData';
import type { WebGLContext2D } from '../../render2d/WebGLContext2D';
import type { DisplayObject } from '../DisplayObject';
import type { DisplayObjectStats } from '../DisplayObjectStats';
import type { Stage } from '../Stage';
import { isInside } from './ancestry';
import { DRAWABLE_BACK_BUFFER, DRAWABLE_PREDRAWN, DRAWN, NEVER } from './bits';
import {
  clearChild,
  drawChild,
  isDrawn,
  isPredrawn,
  predrawChild,
  uniteVisibleBounds,
  worksOnLayer,
} from './childSteps';
import { DisplayObjectInternal } from './DisplayObjectInternal';

/**
 * For what shows one object at a time, its state, as a container with a single child would: buttons and morph shapes. The
 * state is nobody's child, but hangs from its host as render parent and stage parent.
 */
export const showsState = <Base extends new (...values: any[]) => DisplayObjectInternal>(base: Base) =>
  class StateHost extends base {
    static {
      declares(this);
    }

    __currentState: DisplayObject | null = null;

    get __state(): DisplayObjectInternal | null {
      return this.__currentState && this.__currentState.__internal;
    }

    /** Replaces the state and answers the former one. */
    __exchangeState(state: DisplayObject | null): DisplayObject | null {
      const host = this.__external;
      // A host inside its own state would close the chain of parents into a loop, so this is
      // refused before any link has changed.
      if (state && isInside(this, state.__internal)) Error.throwError(ArgumentError, 2150);
      const former = this.__currentState;
      // Code may have put the state into a container meanwhile.
      if (former?.__internal.__renderParent === host) {
        // Once a container has taken the state over, its links belong there, and cutting them
        // would take it off the stage under its new parent. Passing the current state again cuts
        // its links here and makes them anew below.
        former.__setRenderParent(null);
        former.__internal.__setStageParent(null);
        former.__broadcastSetStage(null, true, true);
      }
      // The state leaves its container before it is linked to the host, so that it never hangs
      // from both.
      state?.parent?.removeChild(state);
      if (state) {
        state.__setRenderParent(host);
        state.__internal.__setStageParent(host);
        state.__broadcastSetStage(this._stage, true, true);
        // The lifetime of a cache goes by this total, so a state that shows for only part of an
        // animation can keep what was drawn for it until its turn comes again.
        state.__concatTotalFrames(this._concatenatedTotalFrames);
      }
      this.__currentState = state;
      return former;
    }

    override __predraw(ctx: WebGLContext2D, scope: int, maskMode: int): boolean {
      const state = this.__state;
      if (this._blendModeLayer) this.__setLayerNeed(state !== null && worksOnLayer(state));
      const flags = this.__processScopeFlags(scope);
      this.__drawable &= ~DRAWABLE_BACK_BUFFER;
      // A state that is left out of the pass does not keep the host awake. One that never rests,
      // or that has a mask, does.
      let isResting = true;
      if (state && isPredrawn(this, state)) {
        state.__mask?.__internal.__predraw__mask(ctx, flags);
        predrawChild(this, state, ctx, flags, maskMode);
        isResting = state.__restsFrom !== NEVER && !state.__mask;
      }
      if (isResting) this.__rest(scope, maskMode);
      return this._cacheNeed ? this.__predraw__c(ctx, flags, maskMode) : this.__predraw__(ctx, flags, maskMode);
    }

    override __drawContent(ctx: WebGLContext2D, animated: boolean): void {
      const state = this.__state;
      if (state && isDrawn(this, state)) drawChild(state, ctx, animated);
    }

    override __setDirty0(): void {
      super.__setDirty0();
      const state = this.__state;
      if (state) clearChild(this, state);
    }

    override __stats(stats: DisplayObjectStats): void {
      const state = this.__state;
      if (state && isDrawn(this, state)) state.__stats(stats);
    }

    override __hitTestMask(x: number, y: number): boolean {
      return this.__state?.__hitTestMask(x, y) ?? false;
    }

    override __drawMaskShape(target: BitmapData, x: number, y: number): void {
      this.__state?.__drawMaskShape(target, x, y);
    }

    override __unionFilterBounds(margin: Rectangle, flags: int): Rectangle {
      super.__unionFilterBounds(margin, flags);
      const state = this.__state;
      // The state widens the margin only when bit 2 of the flags is set and it is both drawn and
      // in sight. Bit 1 is then added for the call on the state.
      if (flags & 2 && state?.__disableDraw === DRAWN && state.__drawable !== DRAWABLE_PREDRAWN)
        state.__unionFilterBounds(margin, flags | 1);
      return margin;
    }

    override __getBounds(out: Rectangle, matrix: Matrix | null): void {
      const state = this.__state;
      // An empty host leaves `out` as it was, without resetting it.
      if (!state) return;
      const combined = Matrix.__pool.get();
      // The result is wanted in the caller's space, so the state's own matrix is combined with the
      // one passed in. The pooled matrix may go back only after the state has used it.
      DisplayObjectInternal.__calculateAbsoluteTransform(state.transform._matrix, matrix, combined);
      state.__getBounds(out, combined);
      Matrix.__pool.release(combined);
    }

    override __getBounds__visible(out: Rectangle, matrix: Matrix | null): void {
      const state = this.__state;
      // A state scaled to 0 on either axis covers no area, so it is left out before any matrix is
      // taken from the pool.
      if (!state || !isPredrawn(this, state) || state.__place.scaleX === 0 || state.__place.scaleY === 0) return;
      const combined = Matrix.__pool.get();
      DisplayObjectInternal.__calculateAbsoluteTransform(state.transform._matrix, matrix, combined);
      uniteVisibleBounds(state, out, combined);
      Matrix.__pool.release(combined);
    }

    override __setStageChildren(stage: Stage | null, stageInternal: boolean, suppress: boolean): void {
      this.__currentState?.__broadcastSetStage(stage, true, true);
    }
  };
