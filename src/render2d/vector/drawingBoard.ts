/**
 * Where shapes are painted before they go to the GPU: one canvas for all of them, as a new one of the screen's size takes ten times as long
 * to make as to paint on.
 */
import type { WTexture } from '../../gpu/WTexture';
import { newCanvas, popCanvas, pushCanvas } from './canvasPool';

/** Browsers copy what they upload, and they have memory at hand only for small pictures. So drawings go in pieces with sides like this. */
const PIECE = 256;
const toPieces = (length: number): int => Math.ceil(length / PIECE) * PIECE;

/** As large as the largest drawing so far. */
export let drawingBoard: CanvasRenderingContext2D | null = null;

/** The board, with room for a drawing of this size in its upper left corner. It is anybody's at the next call. */
export function cleanBoard(width: int, height: int): CanvasRenderingContext2D {
  // Smoothing looks a pixel beyond the edge.
  const fullWidth = toPieces(width + 1);
  const fullHeight = toPieces(height + 1);
  const old = drawingBoard?.canvas;
  if (drawingBoard && old && old.width >= fullWidth && old.height >= fullHeight) {
    drawingBoard.clearRect(0, 0, fullWidth, fullHeight);
    return drawingBoard;
  }
  drawingBoard = newCanvas(Math.max(fullWidth, old?.width ?? 0), Math.max(fullHeight, old?.height ?? 0));
  // Some browsers would hold its memory for long.
  if (old) old.width = old.height = 0;
  return drawingBoard;
}

/** Makes a drawing of this size on the board the upper left corner of a texture. */
export function uploadBoard(texture: WTexture, width: int, height: int): void {
  const lastX = Math.max(texture.__width - PIECE, 0);
  const lastY = Math.max(texture.__height - PIECE, 0);
  const piece = popCanvas(texture.__width - lastX, texture.__height - lastY, false);
  piece.save();
  piece.globalCompositeOperation = 'copy';
  for (let row = 0; row <= height && row < texture.__height; row += PIECE)
    for (let column = 0; column <= width && column < texture.__width; column += PIECE) {
      // The last pieces may overlap those before.
      const x = Math.min(column, lastX);
      const y = Math.min(row, lastY);
      piece.drawImage(drawingBoard!.canvas, -x, -y);
      texture.__uploadPart(piece.canvas, x, y);
    }
  piece.restore();
  pushCanvas(piece);
}
