/** Letters as outlines, for words that are part of a picture. */
import { create, type Font } from 'fontkit';
import type { Outline } from '../../src/swf/author/Outline';

/** Writes words with a font: `write(pen, 'Thorn', 0, 20, 16)` has its baseline's middle at (0, 20); `align` names another point. */
export function letterer(file: Uint8Array<ArrayBuffer>, spacing = 0) {
  // Parsed once, for all words that the returned function writes.
  const font = create(file) as Font;
  return (
    pen: Outline,
    text: string,
    x: number,
    y: number,
    size: number,
    align: 'left' | 'center' | 'right' = 'center',
  ): void => {
    const em = font.unitsPerEm;
    const glyphs = Array.from(text, character => font.glyphForCodePoint(character.codePointAt(0)!));
    // Steps are shares of the font size: an advance of 500 in an em of 1000 is 0.5, plus the
    // spacing.
    const steps = glyphs.map(({ advanceWidth }) => advanceWidth / em + spacing);
    // No spacing follows the last letter: two steps of 0.6 with a spacing of 0.1 at size 20 make
    // 22 pixels, not 24.
    const width = size * (steps.reduce((sum, step) => sum + step, 0) - spacing);
    let left = x - { left: 0, center: width / 2, right: width }[align];
    glyphs.forEach(({ path }, i) => {
      let [startX, startY, endX, endY] = [0, 0, 0, 0];
      for (const { command, args } of path.commands) {
        // Even places hold x, odd ones y. Fonts count y upwards and pictures downwards, hence the
        // minus.
        const n = args.map((value, at) => (at % 2 ? y - size * (value / em) : left + size * (value / em)));
        if (command === 'moveTo') pen.moveTo(n[0]!, n[1]!);
        else if (command === 'lineTo') pen.lineTo(n[0]!, n[1]!);
        else if (command === 'quadraticCurveTo') pen.curveTo(n[0]!, n[1]!, n[2]!, n[3]!);
        else if (startX !== endX || startY !== endY) pen.lineTo(startX, startY);
        // The last pair is where the pen stands, also after a curve, whose control point comes
        // first.
        [endX, endY] = n.slice(-2) as [number, number];
        if (command === 'moveTo') [startX, startY] = [endX, endY];
      }
      left += size * steps[i]!;
    });
  };
}
