import { expect, test } from 'vitest';
import '../../src/display/cache/bitmapCache';
import '../../src/display/cache/contentCache';
import { drawTree } from '../../src/display/testing/drawTree';
import { openDrawing } from '../../src/render2d/testing';
import { Movie } from '../../src/swf/author/Movie';
import { play } from '../../src/swf/testing/play';
import { Sheet } from './svg';

const [WIDTH, HEIGHT] = [160, 120];

/** What the browser makes of the SVG. */
async function drawnByBrowser(svg: string): Promise<Uint8ClampedArray> {
  const image = new Image();
  image.src = URL.createObjectURL(new Blob([svg], { type: 'image/svg+xml' }));
  await image.decode();
  const canvas = Object.assign(document.createElement('canvas'), { width: WIDTH, height: HEIGHT });
  const context = canvas.getContext('2d')!;
  context.fillStyle = '#fff';
  context.fillRect(0, 0, WIDTH, HEIGHT);
  context.drawImage(image, 0, 0);
  return context.getImageData(0, 0, WIDTH, HEIGHT).data;
}

const gradients = `<linearGradient id="dusk" x1="0" y1="0" x2="0" y2="1">
  <stop stop-color="#1b2045"/><stop offset="40%" stop-color="#d0707a"/><stop offset="1" stop-color="#ffc45a" stop-opacity=".5"/>
  </linearGradient><linearGradient id="same" href="#dusk"/>
  <radialGradient id="glow" gradientUnits="userSpaceOnUse" cx="0" cy="0" r="10" gradientTransform="translate(20 15) scale(2 1)">
  <stop offset="0" stop-color="#fff"/><stop offset="1" stop-color="#e2674a"/></radialGradient>`;

test.each([
  ['curves, and steps from the pen', '<path d="M10 10q40-20 80 10l20 30H60v20Q40 90 10 60Z" fill="#2f6673"/>'],
  [
    'rings, and forms that overlap',
    '<path fill="#84465a" d="M5 5h60v60H5ZM20 20v30h30V20ZM40 40h60v60H40ZM110 10h20v20h-20Z"/>',
  ],
  ['one rule for all within', '<g fill-rule="evenodd"><path fill="#5b3a68" d="M5 5h60v60H5ZM20 20h30v30h-30Z"/></g>'],
  [
    'boxes and ovals',
    '<rect x="8" y="8" width="70" height="40" rx="12" fill="#abc"/><ellipse cx="100" cy="70" rx="40" ry="20"/>',
  ],
  [
    'gradients',
    '<path fill="url(#same)" d="M5 5H75V95H5Z"/><ellipse cx="110" cy="50" rx="30" ry="30" fill="url(#dusk)"/>',
  ],
  ['a gradient with a place', '<path transform="translate(20 20) rotate(10)" fill="url(#glow)" d="M0 0H60V50H0Z"/>'],
  [
    'lines',
    '<path transform="scale(2)" d="M10 10L30 40 50 10" fill="none" stroke="#d79a45" stroke-width="4" stroke-linecap="round" stroke-linejoin="round"/>',
  ],
  [
    'parts in their places',
    '<use href="#part" transform="translate(40 40) rotate(30) scale(1.5 -1)"/><use href="#part" x="90" y="20" opacity=".5"/>',
  ],
  [
    'groups that shine through',
    '<g opacity=".4"><ellipse cx="50" cy="50" rx="40" ry="40" fill="#c00"/><ellipse cx="90" cy="60" rx="40" ry="30" fill="#00c"/></g>',
  ],
  [
    'a sheet on the sheet',
    '<svg x="20" y="10" width="100" height="100" viewBox="0 0 50 25"><rect width="50" height="25" fill="#6f8a4e"/></svg>',
  ],
])('draws %s as the browser does', async (_, content) => {
  const part = '<g id="part" transform="translate(5 0)"><path fill="#9a6244" d="M0 0h30v20H0Z"/></g>';
  const svg = `<svg xmlns="http://www.w3.org/2000/svg" width="${WIDTH}" height="${HEIGHT}"><defs>${gradients}${part}</defs><g id="all">${content}</g></svg>`;
  const expected = await drawnByBrowser(svg);
  const drawing = openDrawing(2, WIDTH, HEIGHT);
  const sheet = new Sheet(svg);
  const movie = new Movie({ width: WIDTH, height: HEIGHT, frameRate: 21 });
  movie.stage.place(sheet.draw(movie, 'all'));
  const { stage } = play(movie);
  const actual = drawTree(drawing, stage);
  let different = 0;
  for (let i = 0; i < actual.length; i += 4)
    if ([0, 1, 2].some(channel => Math.abs(actual[i + channel]! - expected[i + channel]!) > 24)) different++;
  // Rims are smoothed in another way.
  expect(different).toBeLessThan(120);
});

test('says what is wrong with a sheet', () => {
  const movie = new Movie({ width: 9, height: 9, frameRate: 21 });
  const sheet = new Sheet('<svg><g id="arc"><path d="M0 0A1 1 0 0 0 2 2"/></g></svg>');
  expect(sheet.names).toEqual(['arc']);
  expect(() => sheet.draw(movie, 'arc')).toThrow(
    'The path "M0 0A1 1 0 0 0 2 2" has "A" with 7 numbers; known are M, L, H, V, Q and Z.',
  );
  expect(() => sheet.draw(movie, 'bow')).toThrow('The SVG file with "arc" has no drawing "bow".');
});
