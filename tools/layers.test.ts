import { readFileSync } from 'node:fs';
import { globSync } from 'tinyglobby';
import { expect, test } from 'vitest';
import { readModule } from './cycles.ts';

/** The folders of `src/` from the ground up. A module imports from its own and from those before it; types come from anywhere. */
const floors = [
  'kernel',
  'core',
  'movies',
  'events',
  'system',
  'net',
  'gpu',
  'render2d',
  'display',
  'filters',
  'text',
  'media',
  'air',
  'swf',
  'wrapper',
  'game',
  'debug',
  'app',
  'main',
];
/** Stand apart: programs of their own, and helpers of tests. */
const beside = ['bridge', 'loader', 'sdk', 'testing'];

/** Imports that go up, because the movie API joins what lies on different floors. */
const exceptions: Record<string, string> = {
  'movies/movies > display/internal/DisplayObjectInternal':
    'placing an object is no change by the game; its constructor is',
  'events/ui/ContextMenu > debug/debugItems': 'the context menu is also the menu for debugging',
  'events/ui/Mouse > render2d/bitmap/encoderOptions': 'the page takes cursors as PNG files',
  'gpu/display3D/CubeTexture > render2d/bitmap/BitmapData': 'textures take their pixels from bitmaps',
  'gpu/display3D/RectangleTexture > render2d/bitmap/BitmapData': 'textures take their pixels from bitmaps',
  'gpu/display3D/Texture > render2d/bitmap/BitmapData': 'textures take their pixels from bitmaps',
  'render2d/WebGLContext2D > display/internal/drawDisplayObject': 'BitmapData.draw takes display objects',
  'render2d/bitmap/SystemBitmapData > display/stage/timelines': 'pictures of movies are freed with their timelines',
  'render2d/vector/Graphics > display/cache/graphicsCache':
    'how a drawing is cached depends on the object that shows it',
  'render2d/vector/Graphics > swf/exporters/AS3GraphicsDataShapeExporter':
    'drawings are filled with the shapes of movies',
  'display/DisplayObject > swf/instance/SWFSoundEngine': 'the timeline of any object can play sounds',
  'display/Sprite > media/SoundTransform': 'sprites have a soundTransform',
  'display/Stage > debug/MagicDebug': 'the stage has the switch for debugging',
  'display/Stage > swf/SWF': 'the document counts as a movie',
  'display/loading/Loader > swf/SWF': 'it loads movies',
  'display/stage/InputGates > media/Sound': 'only a gesture that the page sees lets sound begin',
  'display/stage/Standstill > media/SoundMixer': 'a hidden page is silent',
};

test('no folder imports from one that stands above it', () => {
  const files = globSync(['src/**/*.ts', '!**/*.{test,browser,bench,fuzz,balance,d}.ts', '!**/testing{/**,.ts}']);
  const floorOf = (file: string): number => floors.indexOf(file.split('/')[1]!);
  const strange = files.filter(file => floorOf(file) < 0 && !beside.includes(file.split('/')[1]!));
  expect(strange, 'files whose folder is missing from the list').toEqual([]);
  const upward = files.flatMap(file =>
    readModule(file)
      .imports.filter(path => floorOf(path) > floorOf(file) && floorOf(file) >= 0)
      .map(path => `${file} > ${path}`.replace(/\bsrc\/|\.ts\b/g, '')),
  );
  // What is only in the first list breaks the order; an exception that is only in the second is needed no more.
  expect(upward.sort()).toEqual(Object.keys(exceptions).sort());
});

test('the architecture page shows the folders in the same order', () => {
  const page = readFileSync('docs/architecture.md', 'utf8');
  const shown = [...page.matchAll(/^\| `src\/(\w+)\/` /gm)].map(([, folder]) => folder!);
  const there = new Set(globSync('src/*/**').map(file => file.split('/')[1]!));
  expect(shown.filter(folder => !beside.includes(folder))).toEqual(floors.filter(folder => there.has(folder)));
});
