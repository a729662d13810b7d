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
  const piece = popCanvas(Math.min(PIECE, texture.__width), Math.min(PIECE, texture.__height), false);
  piece.save();
  piece.globalCompositeOperation = 'copy';
  for (let y = 0; y <= height && y < texture.__height; y += PIECE)
    for (let x = 0; x <= width && x < texture.__width; x += PIECE) {
      piece.drawImage(drawingBoard!.canvas, -x, -y);
      texture.__uploadPart(piece.canvas, x, y);
    }
  piece.restore();
  pushCanvas(piece);
}
