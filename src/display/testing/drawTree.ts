import type { TestContext } from '../../render2d/testing';
import { pixelsOf } from '../../testing/picture';
import type { DisplayObjectContainer } from '../DisplayObjectContainer';
import { TreePicture } from '../stage/TreePicture';

/** Draws the tree as the stage does, and reads the picture. In browser tests. */
export function drawTree({ ctx, canvas }: TestContext, stage: DisplayObjectContainer): Uint8ClampedArray {
  ctx.batchStart();
  new TreePicture().update(ctx, stage.__internal, 0xffffffff);
  return pixelsOf(canvas).data;
}
