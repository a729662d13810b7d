/** The wrapper's maker in a word and a quill. */
import type { Outline } from '../../src/swf/author/Outline';
import { linear, type Color } from '../../src/swf/author/styles';
import merry from '../fonts/merry.ttf?bytes';
import wide from '../fonts/wide.ttf?bytes';
import { letterer } from '../drawing/lettering';

export const title = letterer(merry());
export const caption = letterer(wide(), 0.04);

/** A quill that writes, its tip at (x, y), 32 high. */
function quill(pen: Outline, x: number, y: number): void {
  const at = (dx: number, dy: number) => [x + dx, y + dy] as const;
  pen.fill(linear([0xffe9b0, 0xe09a3a], at(20, -32), at(4, -6)));
  pen.moveTo(...at(4, -7)).curveTo(...at(0, -22), ...at(21, -32));
  pen.curveTo(...at(23, -24), ...at(17, -19)).lineTo(...at(19.5, -19));
  pen.curveTo(...at(16, -13), ...at(10.5, -11.5)).lineTo(...at(13, -10.5));
  pen.curveTo(...at(9, -7), ...at(4, -7));
  pen.fill(null).line(1.2, 0x7c4a2a);
  pen
    .moveTo(...at(0, 0))
    .curveTo(...at(5, -14), ...at(16, -26))
    .line(null);
}

/** Quill and name, 150 × 34 about (x, y). */
export function wordmark(pen: Outline, x: number, y: number, color: Color): void {
  quill(pen, x - 74, y + 15);
  title(pen.fill(color), 'Quillfen', x + 12, y + 7.5, 25);
  pen.fill(null);
}
