/*
 * Checks on WebGL 2 and WebGL 1 that authored movies come out as the right pixels. Each test
 * builds movies with the author classes, plays them and draws the resulting stage into a small
 * canvas. The outcome is held against a stored picture, against exact colours at three points, or
 * against the same frame reached by another route. The tests share the drawing variable, which is
 * opened anew before each of them.
 */
import { beforeEach, describe, expect, test } from 'vitest';
import { ColorTransform } from '../../core/geom/ColorTransform';
import '../../display/cache/bitmapCache';
import '../../display/cache/contentCache';
import { drawTree } from '../../display/testing/drawTree';
import '../../filters/DropShadowFilter';
import '../../filters/GlowFilter';
import { openDrawing, type TestContext } from '../../render2d/testing';
import { expectPicture } from '../../testing/picture';
import { dropShadow, glow } from '../author/filters';
import { Movie } from '../author/Movie';
import { linear } from '../author/styles';
import { play } from '../testing/play';
import { randomMovie } from '../testing/randomMovie';

const [WIDTH, HEIGHT] = [96, 64];
const FRAMES = 16;

describe.each([2, 1] as const)('WebGL %d', version => {
  let drawing: TestContext;
  beforeEach(() => void (drawing = openDrawing(version, WIDTH, HEIGHT)));

  test('masks, morphs, colours and blend modes come to the screen', async () => {
    const movie = new Movie({ width: WIDTH, height: HEIGHT, frameRate: 21 });
    const ground = movie.shape(pen => pen.fill(linear([0x99ccff, 0xffeecc], [0, 0], [0, 64])).rect(0, 0, 96, 64));
    const box = movie.shape(pen => pen.fill(0xcc3300).rect(0, 0, 20, 14));
    const disc = movie.shape(pen => pen.fill(0).circle(0, 0, 12));
    const star = movie.morph(
      pen => pen.fill(0xffcc00).polygon([0, 0], [20, 0], [20, 20], [0, 20]),
      pen => pen.fill(0x9900cc).polygon([10, -5], [25, 10], [10, 25], [-5, 10]),
    );
    movie.stage.place(ground);
    movie.stage.mask(disc, { x: 18, y: 18 }, () => {
      movie.stage.place(box, { x: 4, y: 6 });
      // Multipliers come first, then offsets: the box's 204, 51, 0 turns into 0, 171, 60.
      movie.stage.place(box, { x: 12, y: 18, rotation: 30, color: new ColorTransform(0, 1, 1, 1, 0, 120, 60) });
    });
    movie.stage.place(star, { x: 38, y: 8, ratio: 0.5 });
    movie.stage.place(box, { x: 66, y: 8, blendMode: 'multiply' });
    movie.stage.place(box, { x: 72, y: 14, alpha: 0.5 });
    movie.stage.place(
      movie.clip(clip => {
        clip.place(box, { scale: 0.6 });
        clip.place(disc, { x: 22, y: 5, scale: 0.5 });
      }),
      { x: 14, y: 44, scaleX: 2 },
    );
    const { stage } = play(movie);
    drawTree(drawing, stage);
    await expectPicture(drawing.canvas, 'src/swf/instance/pictures/frame', { mayDiffer: 40 });
  });

  test('a clip has the filters that its frame gives it', () => {
    const movie = new Movie({ width: WIDTH, height: HEIGHT, frameRate: 21 });
    const box = movie.clip(clip => clip.place(movie.shape(pen => pen.fill(0xcc3300).rect(0, 0, 20, 20))));
    const strong = { blurX: 8, blurY: 8, strength: 8 };
    const placed = movie.stage.place(box, { x: 30, y: 20, filters: [glow(0x00ff00, strong)] });
    movie.stage.frame();
    // At angle 0 the shadow falls 10 to the right, over x 40 to 60 before blurring, so it colours
    // the point at 51 and leaves the one at 28 white.
    placed.change({ filters: [dropShadow(0x0000ff, { ...strong, distance: 10, angle: 0 })] });
    movie.stage.frame();
    placed.change({ filters: [] });
    movie.stage.frame();
    const { stage, pass } = play(movie);
    // Left of the box, on it, and right of it.
    const colors = (): string[] => {
      const pixels = drawTree(drawing, stage);
      // Row 30 runs through the middle of the box, which spans x 30 to 50. Four bytes a pixel put
      // x 28 at 4 * (30 * 96 + 28) = 11632; three of them are joined, without alpha.
      return [28, 40, 51].map(x => pixels.slice(4 * (30 * WIDTH + x), 4 * (30 * WIDTH + x) + 3).join());
    };
    const shown = [colors()];
    for (let i = 0; i < 2; i++) {
      pass();
      shown.push(colors());
    }
    const [red, green, blue, white] = ['204,51,0', '0,255,0', '0,0,255', '255,255,255'];
    expect(shown).toEqual([
      [green, red, green],
      [white, red, blue],
      [white, red, white],
    ]);
  });

  test('a frame looks the same whichever way it is reached', () => {
    for (let seed = 1; seed <= 8; seed++) {
      const bytes = randomMovie(seed, FRAMES).publish({ isCompressed: false });
      const played = play(bytes);
      const pictures = new Map<int, Uint8ClampedArray>();
      // Takes frames 1, 4, 7, 10, 13 and 16 from one player that runs straight through.
      for (let frame = 1; frame <= FRAMES; frame += 3, played.pass(3))
        pictures.set(frame, drawTree(drawing, played.stage));
      for (const [frame, expected] of pictures) {
        // A new player for each picture makes the jump start from the first frame, so nothing
        // built on the way to the others can help.
        const { root, stage } = play(bytes);
        root.gotoAndStop(frame);
        const actual = drawTree(drawing, stage);
        // A shape may have been rasterised for the size that it had some frames before, so its rim differs a little.
        let different = 0;
        // Counts colour channels and not pixels, so one pixel can add up to four of the 24576
        // values.
        for (let i = 0; i < actual.length; i++) if (Math.abs(actual[i]! - expected[i]!) > 80) different++;
        expect(different, `seed ${seed}, frame ${frame}`).toBeLessThan(60);
      }
    }
  });
});
