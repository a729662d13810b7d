/** A movie with one of everything that the tool writes, for tests and measurements. */
import { ColorTransform } from '../../core/geom/ColorTransform';
import { Matrix } from '../../core/geom/Matrix';
import { Rectangle } from '../../core/geom/Rectangle';
import { blur, bevel, colorMatrix, dropShadow, glow } from '../author/filters';
import { Movie } from '../author/Movie';
import { bitmap, linear, radial } from '../author/styles';

export interface SampleFiles {
  png: Uint8Array;
  font: Uint8Array<ArrayBuffer>;
  /** Four frames of silence do. */
  mp3: Uint8Array;
}

/**
 * Characters are made first, since shapes, clips and buttons refer to them, and then the main
 * timeline places them. The result is still an open movie; the caller publishes it.
 */
export function makeSample({ png, font, mp3 }: SampleFiles): Movie {
  const movie = new Movie({ width: 700, height: 470, frameRate: 21, background: 0xebdbf5, documentClass: 'Main' });

  const picture = movie.bitmap(png);
  const land = movie.shape(pen =>
    pen
      .fill(linear([0x88ccff, 0xffffff], [0, 0], [0, 300], { places: [0, 0.8], spread: 'reflect' }))
      .rect(0, 0, 700, 300)
      .fill(radial([0xffee88, [0xffaa00, 0]], [500, 80], 60, { focus: 0.5, isLinearLight: true }))
      .circle(500, 80, 60)
      .fill([0x336622, 0.9])
      .line(2, 0x223311, { joints: 'miter', caps: 'none', keepsWidth: 'always' })
      .moveTo(0, 300)
      .curveTo(350, 200, 700, 300)
      .lineTo(700, 470)
      .lineTo(0, 470)
      .fill(bitmap(picture, { matrix: new Matrix(2, 0, 0, 2, 10, 20) }))
      .line(3, linear([0, 0xffffff], [0, 0], [50, 0]), { isOpen: true })
      .blob([10, 10], [60, 20], [40, 70])
      .line(null)
      .picture(picture, 100, 50),
  );

  const disc = movie.shape(pen => pen.fill(0xcc3300).circle(0, 0, 30));
  // Start and end match step by step: one fill, one line and a polygon of four corners each.
  const star = movie.morph(
    pen => pen.fill(0xff0000).line(1, 0).polygon([0, 0], [20, 0], [20, 20], [0, 20]),
    pen => pen.fill([0x0000ff, 0.5]).line(4, 0xffffff).polygon([10, -10], [30, 10], [10, 30], [-10, 10]),
  );
  const glowing = movie.morph(
    pen =>
      pen
        .fill(linear([0, 0xffffff], [0, 0], [9, 9]))
        .fill(bitmap(picture))
        .circle(5, 5, 5),
    pen =>
      pen
        .fill(linear([0xff, 0xff00], [9, 0], [0, 9]))
        .fill(bitmap(picture))
        .circle(9, 9, 9),
  );

  const click = movie.sound(mp3);
  // The font gets just these characters, and they cover all the letters of the label below.
  const face = movie.font(font, { name: 'Sans', characters: 'Play it!' });
  const label = movie.text('Play\nit!', { font: face, size: 20, color: [0x112233, 0.5] });
  const field = movie.textField({
    width: 200,
    height: 30,
    text: '<b>1</b>',
    font: face,
    isHTML: true,
    align: 'center',
  });

  const figure = movie.clip(
    clip => {
      // In twentieths of a pixel, the unit of the format, 10.05 is 201, so the fraction survives
      // without rounding.
      const leg = clip.place(disc, { name: 'leg', x: 10.05, y: -3, rotation: 30, scaleX: 0.5 });
      // The first two frames belong to "stand"; "walk" and its sound begin on the third.
      clip.label('stand').frame(2).label('walk').sound(click, { loops: 3, once: true });
      // One frame for each angle, the third to the sixth. An angle of 0 counts as false and gives
      // alpha 1; 20 and -20 give 0.5.
      for (const rotation of [0, 20, 0, -20]) {
        leg.change({ rotation, alpha: rotation ? 0.5 : 1 });
        clip.frame();
      }
      // Acts on the same placement, so the star appears where the disc was, in the seventh frame.
      leg.replace(star);
      clip.frame();
      leg.remove();
    },
    { grid: new Rectangle(2, 2, 10, 10) },
  );
  movie.link('Game.Symbols::Figure', figure);
  movie.link('Data', movie.binary(Uint8Array.of(1, 2, 3)));

  // A state can be one character, a list of them, or a list whose entries pair a character with
  // its look.
  const button = movie.button({
    up: disc,
    over: [disc, [label, { x: -20, alpha: 0.8 }]],
    down: [[disc, { scale: 0.9, filters: [glow(0xffff00)], blendMode: 'multiply' }]],
    sounds: { over: click, down: click },
  });

  const { stage } = movie;
  stage.place(land);
  stage.place(figure, { name: 'figure', x: 100, y: 300, filters: [dropShadow(), blur(), bevel()] });
  // The disc is the mask, and what the callback places is what it masks.
  stage.mask(disc, { x: 300, y: 200 }, () => {
    stage.place(star, { ratio: 0.5, color: new ColorTransform(0.5, 1, 1, 1, 20, -20) });
    // The matrix gets the numbers 0 to 19, all different, so an entry in the wrong place can be
    // told. Though invisible, the morph is still placed.
    stage.place(glowing, { visible: false, filters: [colorMatrix([...Array(20).keys()])], blendMode: 'screen' });
  });
  stage.place(button, { x: 600, y: 400 });
  // An explicit depth, where the other placements leave theirs to the tool.
  stage.place(field, { depth: 20 });
  stage.frame();
  return movie;
}
