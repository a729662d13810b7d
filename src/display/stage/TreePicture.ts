import { debugFlags } from '../../render2d/debugFlags';
import type { WebGLContext2D } from '../../render2d/WebGLContext2D';
import { DRAWABLE_BACK_BUFFER } from '../internal/bits';
import { DisplayObjectInternal } from '../internal/DisplayObjectInternal';
import { wakeWhatMoved } from '../internal/moving';

/** Keeps the picture of a tree up to date. */
export class TreePicture {
  /** Draws that are owed although nothing has changed: one follows each change. */
  drawsOwed: int = 1;
  /** When the last update had prepared the tree and came to draw it. */
  preparedAt = 0;

  /**
   * Ends a frame that `batchStart` has begun: prepares what has changed in the tree and draws all of it, if there is a reason to.
   * True if anything had changed.
   */
  update(ctx: WebGLContext2D, root: DisplayObjectInternal, background: uint): boolean {
    const scope = DisplayObjectInternal.__setPublicScope(0);
    let isChanged: boolean;
    let isDrawn = false;
    try {
      wakeWhatMoved();
      root.__noticeMove();
      root.__drawable = 0;
      isChanged = root.__predraw(ctx, 0, 0) || ctx.dirty() || debugFlags.renderDebug;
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
