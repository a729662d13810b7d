/*
 * Compares what the browser shows of an SVG with what a movie shows that a Sheet has made from it.
 * Each piece of SVG is drawn twice at the same size, once as an image on a canvas and once through
 * Sheet, Movie and the player, and the pixels are counted that differ clearly. The remaining tests
 * need no pictures: they expect errors that name the file, the drawing and what helps, for content
 * that movies can't show, for groups that can't serve as drawings, and for drawings far from their
 * origin.
 */
import { expect, test } from 'vitest';
import '../../src/display/cache/bitmapCache';
import '../../src/display/cache/contentCache';
import { drawTree } from '../../src/display/testing/drawTree';
import { openDrawing } from '../../src/render2d/testing';
import { Movie } from '../../src/swf/author/Movie';
import { Outline } from '../../src/swf/author/Outline';
import { play } from '../../src/swf/testing/play';
import { Sheet } from './svg';

const [WIDTH, HEIGHT] = [160, 120];

/** What the browser makes of the SVG. */
async function drawnByBrowser(svg: string): Promise<Uint8ClampedArray> {
  // An image takes the SVG as a file of its own, so that no styles of the test page reach it.
  const image = new Image();
  image.src = URL.createObjectURL(new Blob([svg], { type: 'image/svg+xml' }));
  // Without this wait the image might not be loaded yet, and drawImage would leave the canvas
  // white.
  await image.decode();
  const canvas = Object.assign(document.createElement('canvas'), { width: WIDTH, height: HEIGHT });
  const context = canvas.getContext('2d')!;
  // The canvas starts out transparent, which reads as black; on white, half-opaque colours blend
  // into values that can be compared.
  context.fillStyle = '#fff';
  context.fillRect(0, 0, WIDTH, HEIGHT);
  context.drawImage(image, 0, 0);
  return context.getImageData(0, 0, WIDTH, HEIGHT).data;
}

/**
 * These cover the ways to write a gradient. "same" has nothing of its own and takes stops and
 * direction from "dusk", whose first stop lacks an offset and counts as 0, while "40%" and "1"
 * become 0.4 and 1. "glow" is measured in pixels: its radius of 10 is doubled in x and then moved,
 * so it reaches from 0 to 40 in x and from 5 to 25 in y.
 */
const gradients = `<linearGradient id="dusk" x1="0" y1="0" x2="0" y2="1">
  <stop stop-color="#1b2045"/><stop offset="40%" stop-color="#d0707a"/><stop offset="1" stop-color="#ffc45a" stop-opacity=".5"/>
  </linearGradient><linearGradient id="same" href="#dusk"/>
  <radialGradient id="glow" gradientUnits="userSpaceOnUse" cx="0" cy="0" r="10" gradientTransform="translate(20 15) scale(2 1)">
  <stop offset="0" stop-color="#fff"/><stop offset="1" stop-color="#e2674a"/></radialGradient>`;

// Each row has a name and the content of one group. Some depend on limits: the box with rx="90" is
// 60 wide, so its corners end at 30, and the line of width 4 under scale(2) must come out 8 wide.
// Hidden parts would cover the whole picture if they were drawn, so that a mistake there can't go
// unnoticed.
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
    'styles, classes, and colours from the group',
    `<style>.dark{fill:#35264f;stroke:#ffc45a}.thick{stroke-width:2px}</style><g style="fill:teal;fill-opacity:.6">
    <path d="M10 10h40v40h-40z"/><path class="dark thick" d="M70 15h30v30h-30z"/><use href="#plain" x="100" y="60"/></g>
    <path d="M20 70l30 30M70 70v30" style="fill:none;stroke:rgb(82,56,86);stroke-width:8"/>`,
  ],
  [
    'arcs, curves of the third degree, and forms',
    `<path fill="#9a6244" d="M10 40A30 20 20 1 1 60 50zM70 40C70-10 130-10 130 40S150 60 110 60z"/>
    <polygon points="10,70 50,70 30,110" fill="#c00"/><polyline points="60 70,80 110,100 70" fill="none" stroke="#00c" stroke-width="3"/>
    <line x1="110" y1="70" x2="150" y2="110" stroke="#2f6673" stroke-width="6" stroke-linecap="square"/>`,
  ],
  [
    'what is shown, and turned about a point, not what is hidden',
    `<g style="display:none"><path d="M0 0h160v120H0z"/><text>Layer</text></g><path visibility="hidden" d="M0 0h160v120H0z"/>
    <rect x="40" y="30" width="60" height="40" rx="90" ry="9" fill="#abc" transform="rotate(30, 70, 50) skewX(10)"/>
    <use xlink:href="#part" x="100" y="80" fill="red"/>`,
  ],
  [
    'clones of clones, what is styled by its id, and no line without a width',
    `<style>#blue{fill:#00c}</style><use id="clone" href="#part" x="10" y="5"/><use href="#clone" x="60" y="50"/>
    <path id="blue" d="M100 10h40v40h-40z" stroke="#c00" stroke-width="0"/>`,
  ],
  [
    'faded paths with their lines, and lines behind what they surround',
    `<g stroke-linejoin="round"><path d="M10 10h60l-20 40h-30z" fill="#c00" stroke="#00c" stroke-width="12" opacity=".5"/>
    <g paint-order="stroke"><path d="M90 20h40v40h-40z" fill="#ffc45a" stroke="#35264f" stroke-width="16"/></g>
    <path d="M20 75h50v30h-50z" style="fill:#2f6673;stroke:#d79a45;stroke-width:10;paint-order:markers stroke fill"/></g>`,
  ],
])('draws %s as the browser does', async (_, content) => {
  // "part" is moved by 5 itself, which adds to the place of each use, and its path keeps its own
  // fill even where the use says red. "plain" has no fill, so it shows whether colours from around
  // the use reach it.
  const part =
    '<g id="part" transform="translate(5 0)"><path fill="#9a6244" d="M0 0h30v20H0Z"/></g><path id="plain" d="M0 0h30v20H0Z"/>';
  // The content sits in a plain group because draw accepts only groups that are at most moved.
  // Gradients and parts stay outside of it and are still found, as a sheet knows all ids of its
  // file. The browser needs both namespaces: without the second, xlink:href would make the file
  // invalid.
  const svg = `<svg xmlns="http://www.w3.org/2000/svg" xmlns:xlink="http://www.w3.org/1999/xlink" width="${WIDTH}" height="${HEIGHT}"><defs>${gradients}${part}</defs><g id="all">${content}</g></svg>`;
  const expected = await drawnByBrowser(svg);
  const drawing = openDrawing(2, WIDTH, HEIGHT);
  const sheet = new Sheet('habits.svg', svg);
  // As large as the canvas, so that the same index means the same pixel in both results.
  const movie = new Movie({ width: WIDTH, height: HEIGHT, frameRate: 21 });
  movie.stage.place(sheet.draw(movie, 'all'));
  const { stage } = play(movie);
  const actual = drawTree(drawing, stage);
  let different = 0;
  // Four bytes make a pixel, and the fourth, its opacity, is left out. A pixel counts once,
  // however many of its colours are off: 100 against 125 counts, 100 against 124 doesn't. Fewer
  // than 120 of the 19200 pixels may differ.
  for (let i = 0; i < actual.length; i += 4)
    if ([0, 1, 2].some(channel => Math.abs(actual[i + channel]! - expected[i + channel]!) > 24)) different++;
  // Rims are smoothed in another way.
  expect(different).toBeLessThan(120);
});

// toThrow looks for a part of the message, so a row may stop early, as the one that ends before
// the place of the crossing.
test.each([
  ['<text>Hello</text>', `movies don't show <text>. Turn it into paths and groups.`],
  ['<g clip-path="url(#hole)"/>', `movies don't do clip-path="url(#hole)": cut the paths themselves.`],
  [
    '<path style="mix-blend-mode:multiply"/>',
    `movies don't do mix-blend-mode="multiply": choose colours that look so without it.`,
  ],
  ['<path style="marker:url(#arrow)"/>', `movies don't do marker="url(#arrow)": draw it as a path.`],
  ['<g marker-mid="url(#dot)"/>', `movies don't do marker-mid="url(#dot)": draw it as a path.`],
  ['<path vector-effect="non-scaling-stroke"/>', `movies don't do vector-effect="non-scaling-stroke": lines grow with`],
  ['<path d="M0 0h60v60h-40v-40h60v20h-80z"/>', 'a path crosses itself, which would leave a hole near ('],
  ['<path d="M0 0l40 40v-40l-40 40z"/>', 'a path crosses itself'],
  ['<rect width="50%" height="9"/>', '"50%" is a share of the page. Write how many pixels it is.'],
  ['<g transform="scale(2)" transform-origin="5 5"/>', 'movies don\'t do transform-origin="5 5"'],
  ['<path d="M0 0L5"/>', 'the path "M0 0L5" is damaged.'],
  ['<path d="M0 0h9v9z" fill="context-fill"/>', '"context-fill" is no colour; they are written #rgb or #rrggbb.'],
])('names the drawing with %s, and says what helps', (content, fault) => {
  const movie = new Movie({ width: 9, height: 9, frameRate: 21 });
  // "coat" is what gets drawn, but the fault lies in "hat", which it uses. The error has to name
  // "hat": the inner call adds file and drawing, and the outer one passes on a message that
  // already starts with the file.
  const sheet = new Sheet('hat.svg', `<svg><g id="hat">${content}</g><g id="coat"><use href="#hat"/></g></svg>`);
  expect(() => sheet.draw(movie, 'coat')).toThrow(`hat.svg, drawing "hat": ${fault}`);
});

// Moving alone is allowed, so in the second row it is the scale that is refused. The groups around
// count too, as the rotated one shows.
test.each([
  ['', 'hat.svg has no drawing "hat".'],
  ['<g id="hat" transform="translate(9 9) scale(2)"/>', 'hat.svg, drawing "hat": this must be a group'],
  ['<path id="hat" d="M0 0h9v9z"/>', 'hat.svg, drawing "hat": this must be a group'],
  ['<g id="hat" opacity=".5"/>', 'hat.svg, drawing "hat": this must be a group'],
  ['<g transform="rotate(9)"><g id="hat"/></g>', 'hat.svg, drawing "hat": this must be a group'],
  ['<g id="hat"/><path id="hat"/>', 'hat.svg has two things called "hat".'],
])('no drawing that is asked for is "%s"', (content, fault) => {
  const movie = new Movie({ width: 9, height: 9, frameRate: 21 });
  // The sheet is made inside the function because two equal ids are refused by its constructor,
  // before anything is drawn.
  expect(() => new Sheet('hat.svg', `<svg>${content}</svg>`).draw(movie, 'hat')).toThrow(fault);
});

test('one shape has no faded groups', () => {
  // The faded group hands its opacity of 0.5 down to the path, and trace refuses any path whose
  // surroundings aren't fully opaque.
  const hats = new Sheet('hats.svg', '<svg><g id="hat"><g opacity=".5"><path d="M0 0h9v9z"/></g></g></svg>');
  expect(() => hats.trace(new Outline(), 'hat')).toThrow('hats.svg, drawing "hat": this becomes part of one shape');
});

test('what others hold by its origin has to lie there', () => {
  // Both show the same form at the same place on the page, but only "old" is drawn around its own
  // origin. Its box goes from -20 to 20 and from -9 to 0, which holds the origin, so the distance
  // is 0; the group's own move doesn't count. The box of "new" starts at (280, 191), and the root
  // of 280² + 191² is about 339, far above the 30 allowed.
  const hats = new Sheet(
    'hats.svg',
    `<svg><g id="old" transform="translate(300 200)"><path d="M-20-9h40v9z"/></g><g id="new"><path d="M280 191h40v9z"/></g></svg>`,
  );
  // Passes by not throwing.
  hats.checkOrigin('old');
  expect(() => hats.checkOrigin('new')).toThrow('hats.svg, drawing "new": it lies 339 pixels from its origin');
});
