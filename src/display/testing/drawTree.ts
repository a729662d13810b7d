import { pixelsOf } from '../../testing/picture';
import type { TestContext } from '../../render2d/testing';
import { DRAWABLE_BACK_BUFFER } from '../internal/bits';
import type { DisplayObjectContainer } from '../DisplayObjectContainer';
import { DisplayObjectInternal } from '../internal/DisplayObjectInternal';

/** Draws the tree as the stage does, and reads the picture. In browser tests. */
export function drawTree({ ctx, canvas }: TestContext, stage: DisplayObjectContainer): Uint8ClampedArray {
  const internal = stage.__internal;
  const scope = DisplayObjectInternal.__setPublicScope(0);
  ctx.batchStart();
  internal.__drawable = 0;
  internal.__predraw(ctx, 0, 0);
  ctx.enter((internal.__drawable & DRAWABLE_BACK_BUFFER) !== 0);
  ctx.save().fill(0xffffffff);
  internal.__draw(ctx, false);
  internal.__setDirty0();
  ctx.restore();
  ctx.batchStop();
  ctx.present();
  DisplayObjectInternal.__setPublicScope(scope);
  return pixelsOf(canvas).data;
}
