import { getNextPowerOfTwo } from '../../core/utils/getNextPowerOfTwo';

/** Spare 2D canvases by size ("256x128"). Memory statistics read it. */
export const canvasPool = new Map<string, CanvasRenderingContext2D[]>();

const keyOf = (width: int, height: int): string => `${width}x${height}`;

/** Up to here it hardly matters how much of a canvas is used. */
const LARGE_AREA = 1 << 17;

function newCanvas(width: int, height: int): CanvasRenderingContext2D {
  const canvas = document.createElement('canvas');
  canvas.width = width;
  canvas.height = height;
  return canvas.getContext('2d', { willReadFrequently: true })!;
}

/**
 * A canvas for the corner of a texture that an image of this size fills. A large one is made to measure, as clearing and uploading what
 * is empty takes longer than the drawing.
 */
export function popCornerCanvas(width: int, height: int): CanvasRenderingContext2D {
  const fullWidth = getNextPowerOfTwo(width);
  const fullHeight = getNextPowerOfTwo(height);
  if (fullWidth * fullHeight <= LARGE_AREA) return popCanvas(fullWidth, fullHeight);
  // Smoothing looks a pixel beyond the edge.
  return newCanvas(Math.min(width + 1, fullWidth), Math.min(height + 1, fullHeight));
}

/** A canvas of exactly this size, its context in the initial state. Its taker gives it back with the size it had. */
export function popCanvas(width: int, height: int, clear: boolean = true): CanvasRenderingContext2D {
  const spare = canvasPool.get(keyOf(width, height))?.pop();
  if (!spare) return newCanvas(width, height);
  if (clear) spare.clearRect(0, 0, width, height);
  return spare;
}

export function pushCanvas(context: CanvasRenderingContext2D): void {
  const { canvas } = context;
  const { width, height } = canvas;
  if (getNextPowerOfTwo(width) !== width || getNextPowerOfTwo(height) !== height) {
    // Nobody else will need this size. Some browsers would hold its memory for long.
    canvas.width = canvas.height = 0;
    return;
  }
  const key = keyOf(width, height);
  const spares = canvasPool.get(key);
  if (spares) spares.push(context);
  else canvasPool.set(key, [context]);
}
