import type { Matrix } from '../../core/geom/Matrix';
import { StageScaleMode } from './StageScaleMode';

const { EXACT_FIT, NO_BORDER, NO_SCALE, AUTO_SCALE } = StageScaleMode;

/** Fits a stage into a view (device pixels): `out` becomes the matrix from the stage's coordinates to those of the view. */
export function fitStage(
  out: Matrix,
  scaleMode: string,
  align: string,
  stageWidth: number,
  stageHeight: number,
  viewWidth: number,
  viewHeight: number,
  pixelRatio: number,
): void {
  let scaleX = viewWidth / stageWidth;
  let scaleY = viewHeight / stageHeight;
  if (scaleMode === NO_SCALE) scaleX = scaleY = 1;
  else if (scaleMode === AUTO_SCALE) scaleX = scaleY = pixelRatio;
  else if (scaleMode !== EXACT_FIT)
    scaleX = scaleY = scaleMode === NO_BORDER ? Math.max(scaleX, scaleY) : Math.min(scaleX, scaleY);
  const freeX = viewWidth - stageWidth * scaleX;
  const freeY = viewHeight - stageHeight * scaleY;
  const isFree = scaleMode !== EXACT_FIT;
  const x = isFree ? freeX * shareBefore(align, 'L', 'R') : 0;
  const y = isFree ? freeY * shareBefore(align, 'T', 'B') : 0;
  out.__setTo(scaleX, 0, 0, scaleY, x, y);
}

/** Which part of the free space lies on the first side. */
const shareBefore = (align: string, first: string, second: string): number =>
  align.includes(first) ? 0 : align.includes(second) ? 1 : 0.5;
