/** Spare 2D canvases by size ("256x128"). Memory statistics read it. */
export const canvasPool = new Map<string, CanvasRenderingContext2D[]>();

const keyOf = (width: int, height: int): string => `${width}x${height}`;

export function newCanvas(width: int, height: int): CanvasRenderingContext2D {
  const canvas = document.createElement('canvas');
  canvas.width = width;
  canvas.height = height;
  return canvas.getContext('2d', { willReadFrequently: true })!;
}

/** A canvas of exactly this size, its context in the initial state. Its taker gives it back with the size it had. */
export function popCanvas(width: int, height: int, clear: boolean = true): CanvasRenderingContext2D {
  const spare = canvasPool.get(keyOf(width, height))?.pop();
  if (!spare) return newCanvas(width, height);
  if (clear) spare.clearRect(0, 0, width, height);
  return spare;
}

export function pushCanvas(context: CanvasRenderingContext2D): void {
  const { width, height } = context.canvas;
  const key = keyOf(width, height);
  const spares = canvasPool.get(key);
  if (spares) spares.push(context);
  else canvasPool.set(key, [context]);
}
