import { expect, test } from 'vitest';
import { ByteArray } from '../core/utils/ByteArray';
import { DisplayObject } from '../display/DisplayObject';
import { Loader } from '../display/loading/Loader';
import type { MovieClip } from '../display/MovieClip';
import { openStage } from '../display/testing/page';
import { ModuleCPP } from '../kernel/codec/ModuleCPP';
import { codecReady } from '../kernel/codec/start';
import { fragments } from '../movies/embedded';
import { BitmapData } from '../render2d/bitmap/BitmapData';
import { Movie } from '../swf/author/Movie';
import '../swf/instance/MovieClip';
import '../swf/instance/Video';
import { SWF } from '../swf/SWF';
import { pixelsOf } from '../testing/picture';
import { addVideo, HEIGHT, WIDTH } from './testing/video';
import type { Video } from './Video';

await codecReady();

test('a loaded movie plays its video on the stage, and takes all of it along when it is unloaded', async () => {
  const movie = new Movie({ width: 400, height: 300, frameRate: 21 });
  const placed = movie.stage.place(addVideo(movie, 'kddkdd'), { x: 10, y: 10, name: 'video' });
  movie.stage.frame();
  for (let i = 1; i < 6; i++, movie.stage.frame()) placed.change({ ratio: i / 0xffff });

  const { stage, canvas, frame } = openStage();
  const before = ModuleCPP.heapUsageSize();
  const loader = new Loader();
  stage.addChild(loader);
  const complete = new Promise(resolve => loader.contentLoaderInfo.addEventListener('complete', resolve));
  const file = new ByteArray().__fromSubUint8Array(movie.publish());
  // The movie's code is here, though it has none.
  fragments[SWF.generateHash(file, null)] = true as never;
  loader.loadBytes(file);
  await complete;
  const root = loader.content as MovieClip & { video: Video };
  const { video } = root;
  const stream = video.__netStream!;

  const pictures = new Map<int, string>();
  for (let i = 0; i < 14; i++) {
    frame();
    const { data, width } = pixelsOf(canvas);
    const picture = data.subarray(4 * (10 * width + 10), 4 * ((10 + HEIGHT) * width + 10 + WIDTH)).join();
    expect(picture).toBe(pictures.get(root.currentFrame) ?? picture);
    pictures.set(root.currentFrame, picture);
  }
  expect([pictures.size, new Set(pictures.values()).size]).toEqual([6, 6]);

  const copy = new BitmapData(WIDTH, HEIGHT, true, 0);
  copy.draw(video);
  expect(copy.getPixel32(3, 3)).toBeGreaterThan(0xff000000);

  loader.unloadAndStop();
  frame();
  frame();
  expect([stream._disposed, stream._videoDecoder, video.__netStream]).toEqual([true, null, null]);
  expect([DisplayObject.sVideoObjects.size, ModuleCPP.heapUsageSize()]).toEqual([0, before]);
});
