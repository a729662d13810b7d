import { afterEach, beforeAll, beforeEach, describe, expect, test } from 'vitest';
import merry from '../../../art/fonts/merry.ttf?bytes';
import sans from '../../../art/fonts/sans.ttf?bytes';
import '../../display/cache/bitmapCache';
import '../../display/cache/contentCache';
import { drawTree } from '../../display/testing/drawTree';
import { gameHash } from '../../kernel/class';
import { openDrawing, type TestContext } from '../../render2d/testing';
import { expectPicture } from '../../testing/picture';
import { addFont, forgetGlyphs, loadDeviceFonts } from '../../text/testing/fonts';
import { Movie } from '../author/Movie';
import { play } from '../testing/play';
import { StaticText } from './StaticText';

const [WIDTH, HEIGHT] = [240, 180];

beforeAll(loadDeviceFonts);

describe.each([2, 1] as const)('WebGL %d', version => {
  let drawing: TestContext;
  beforeEach(() => void (drawing = openDrawing(version, WIDTH, HEIGHT, { batchLevel: 1 })));
  afterEach(forgetGlyphs);

  test('static texts, scaled, turned, masked and as a mask', async () => {
    const movie = new Movie({ width: WIDTH, height: HEIGHT, frameRate: 21 });
    const body = movie.font(sans(), { name: 'Body' });
    const title = movie.font(merry(), { name: 'Title' });
    for (const [font, file] of [
      [body, sans],
      [title, merry],
    ] as const)
      addFont(font.keyFor(gameHash), file());
    const text = movie.text('Watch the thorns, AVATAR\n12:34:56 gold', { font: body, size: 14, color: 0x203040 });
    const head = movie.text('Thornwatch', { font: title, size: 28, color: [0xaa3311, 0.8] });
    const ground = movie.shape(pen => pen.fill(0x3366aa).rect(0, 0, 160, 30));
    const disc = movie.shape(pen => pen.fill(0).circle(0, 0, 22));
    movie.stage.place(head, { x: 4, y: 2 });
    movie.stage.place(text, { x: 4, y: 40 });
    movie.stage.place(text, { x: 4, y: 80, scale: 0.7 });
    movie.stage.place(text, { x: 150, y: 75, rotation: 30, scale: 0.8 });
    movie.stage.mask(disc, { x: 60, y: 125 }, () => movie.stage.place(head, { x: 10, y: 105 }));
    movie.stage.mask(head, { x: 4, y: 145 }, () => movie.stage.place(ground, { x: 0, y: 145 }));
    const { stage, root } = play(movie);
    drawTree(drawing, stage);
    await expectPicture(drawing.canvas, 'src/swf/instance/pictures/staticTexts', { mayDiffer: 40 });
    const [first, second] = [0, 1].map(i => root.getChildAt(i) as StaticText);
    expect([String(first), first!.text, second!.text]).toEqual([
      '[object StaticText]',
      'Thornwatch',
      'Watch the thorns, AVATAR12:34:56 gold',
    ]);
  });
});
