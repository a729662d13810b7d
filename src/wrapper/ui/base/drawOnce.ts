import type { Matrix } from '../../../core/geom/Matrix';
import type { DisplayObject } from '../../../display/DisplayObject';
import { StageQuality } from '../../../display/stage/StageQuality';
import { current } from '../../../kernel/current';
import type { BitmapData } from '../../../render2d/bitmap/BitmapData';

/** Phones draw large vector graphics coarsely, since they may change in every frame. These are drawn once, as finely as it goes. */
export function drawOnce(picture: BitmapData, artwork: DisplayObject, matrix: Matrix | null = null): void {
  const stage = current.stage!;
  const { quality } = stage;
  stage.quality = StageQuality.HIGH;
  picture.draw(artwork, matrix);
  stage.quality = quality;
}
