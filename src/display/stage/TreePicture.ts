import { debugFlags } from '../../render2d/debugFlags';
import { frame, shown } from '../../render2d/frame';
import type { WebGLContext2D } from '../../render2d/WebGLContext2D';
import { DRAWABLE_BACK_BUFFER, NEVER } from '../internal/bits';
import { isPassDue } from '../internal/childSteps';
import { DisplayObjectInternal } from '../internal/DisplayObjectInternal';
import { moveImages, moveOrWake, moving, passes } from '../internal/moving';

/** Keeps the picture of a tree up to date. */
export class TreePicture {
  /** Draws that are owed although nothing has changed: one follows each change. */
  drawsOwed: int = 1;
  /** When the last update had prepared the tree and came to draw it. */
  preparedAt = 0;
  private background: uint = 0;

  /**
   * Ends a frame that `batchStart` has begun: prepares what has changed in the tree and draws all of it, if there is a reason to.
   * True if anything had changed.
   */
  update(ctx: WebGLContext2D, root: DisplayObjectInternal, background: uint): boolean {
    if (this.moveImages(ctx, root, background)) return true;
    this.background = background;
    const scope = DisplayObjectInternal.__setPublicScope(0);
    let isChanged: boolean;
    let isDrawn = false;
    try {
      const isAnyMoved = moveOrWake(ctx.__render2D);
      root.__noticeMove();
      root.__drawable = 0;
      isChanged = root.__predraw(ctx, 0, 0) || isAnyMoved || ctx.dirty() || debugFlags.renderDebug;
      this.preparedAt = performance.now();
      if (isChanged || this.drawsOwed > 0) {
        draw(ctx, root, background);
        this.drawsOwed = isChanged ? 1 : this.drawsOwed - 1;
        isDrawn = true;
      }
    } finally {
      ctx.batchStop();
      DisplayObjectInternal.__setPublicScope(scope);
    }
    if (isDrawn) ctx.present();
    return isChanged;
  }

  /** When things have only moved, their images are moved too, and no pass over the tree is needed. False when one is. */
  private moveImages(ctx: WebGLContext2D, root: DisplayObjectInternal, background: uint): boolean {
    const { __render2D: renderer } = ctx;
    const isSame =
      moving.count > 0 &&
      passes.wasCalm &&
      root.__restsFrom !== NEVER &&
      background === this.background &&
      !debugFlags.renderDebug &&
      !ctx.dirty() &&
      !isPassDue() &&
      renderer.canRepeatScreen();
    if (!isSame || !moveImages(renderer)) return false;
    this.preparedAt = performance.now();
    ctx.fill(background);
    renderer.repeatScreen();
    ctx.batchStop();
    ctx.present();
    this.drawsOwed = 1;
    shown.repeatedIn = frame.number;
    return true;
  }
}

function draw(ctx: WebGLContext2D, root: DisplayObjectInternal, background: uint): void {
  ctx.enter((root.__drawable & DRAWABLE_BACK_BUFFER) !== 0);
  ctx.save();
  try {
    ctx.fill(background);
    root.__draw(ctx, false);
    root.__setDirty0();
  } finally {
    ctx.restore();
  }
}
