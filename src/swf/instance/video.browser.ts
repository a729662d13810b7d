import { beforeAll, beforeEach, describe, expect, test } from 'vitest';
import { ColorTransform } from '../../core/geom/ColorTransform';
import '../../display/cache/bitmapCache';
import { clearUnused } from '../../display/cache/clearUnused';
import '../../display/cache/contentCache';
import { DisplayObject } from '../../display/DisplayObject';
import { drawTree } from '../../display/testing/drawTree';
import { WTextureBase } from '../../gpu/WTextureBase';
import { ASM } from '../../kernel/codec/ASM';
import { ASMMemOwner } from '../../kernel/codec/ASMMemOwner';
import { ModuleCPP } from '../../kernel/codec/ModuleCPP';
import { codecReady } from '../../kernel/codec/start';
import { addVideo, HEIGHT, videoFrames, WIDTH } from '../../media/testing/video';
import { VideoManager } from '../../media/VideoManager';
import { frame } from '../../render2d/frame';
import { openDrawing, type TestContext } from '../../render2d/testing';
import type { Look } from '../author/placement';
import { Movie } from '../author/Movie';
import { play } from '../testing/play';
import type { MovieClip } from './MovieClip';
import { Video } from './Video';

type Color = readonly [red: number, green: number, blue: number, alpha: number];

beforeAll(codecReady);

const limit = (value: number, most: number): number => Math.min(Math.max(value, 0), most);

/** What each frame shows: colours from 0 to 1, multiplied by their alpha. */
function paintings(kinds: string, codecId: int): ((x: int, y: int) => Color)[] {
  const decoder = VideoManager.initDecoderWithData(codecId)!;
  const size = 4 * WIDTH * HEIGHT;
  const block = ASM.getBuffer(size, ASMMemOwner.OWNER_VIDEO);
  const result = videoFrames(kinds, { codecId }).map(({ videoData }) => {
    decoder.pushFrameFromData(videoData!);
    decoder.decodeFrame(0);
    decoder.popFrame();
    decoder.__externalDecoder!.receiveFrame(block, size, 4 * WIDTH);
    const colors: Color[] = [];
    for (let at = block; at < block + size; at += 4) {
      const [luma, cb, cr, alpha] = [0, 1, 2, 3].map(i => ModuleCPP.HEAPU8[at + i]! / 255) as [...Color];
      const light = 1.164 * (luma - 0.0625);
      const red = light + 1.596 * (cr - 0.5);
      const green = light - 0.813 * (cr - 0.5) - 0.391 * (cb - 0.5);
      const blue = light + 2.018 * (cb - 0.5);
      colors.push([limit(red, alpha), limit(green, alpha), limit(blue, alpha), alpha]);
    }
    return (x: int, y: int): Color => colors[y * WIDTH + x]!;
  });
  ASM.freeBuffer(block);
  decoder.dispose();
  return result;
}

const KINDS = 'kddkdd';
const [STAGE_WIDTH, STAGE_HEIGHT] = [128, 96];

describe.each([2, 1] as const)('WebGL %d', version => {
  let drawing: TestContext;
  beforeEach(() => void (drawing = openDrawing(version, STAGE_WIDTH, STAGE_HEIGHT)));

  /** A movie whose frames show those of the video. */
  function open(look: Look, { codecId = 4, inClip = false, masked = false } = {}) {
    const movie = new Movie({ width: STAGE_WIDTH, height: STAGE_HEIGHT, frameRate: 21 });
    const video = addVideo(movie, KINDS, { codecId });
    const fill = (timeline: Movie['stage']): void => {
      const show = (): void => {
        const placed = timeline.place(video, { ...look, name: 'video' });
        for (let i = 0; i < KINDS.length; i++) {
          if (i) placed.change({ ratio: i / 0xffff });
          timeline.frame();
        }
      };
      if (masked) {
        const box = movie.shape(pen => pen.fill(0).rect(0, 0, 20, 10));
        timeline.mask(box, { x: 16, y: 8 }, show);
      } else show();
    };
    if (inClip) movie.stage.place(movie.clip(fill), { name: 'clip' });
    else fill(movie.stage);
    return play(movie);
  }

  /** Compares the canvas with what a function says of its pixels. */
  function check(stage: DisplayObject, colorAt: (x: int, y: int) => readonly number[], what: string): void {
    const pixels = drawTree(drawing, stage as never);
    let wrong = 0;
    for (let i = 0; i < pixels.length; i += 4) {
      const color = colorAt((i / 4) % STAGE_WIDTH, Math.floor(i / 4 / STAGE_WIDTH));
      for (let c = 0; c < 3; c++) if (Math.abs(pixels[i + c]! - 255 * color[c]!) > 2.5) wrong++;
    }
    expect(wrong, what).toBe(0);
  }

  const white = [1, 1, 1] as const;
  /** The picture at a place, enlarged, on white. `change` makes of each colour what is to be seen. */
  const shown =
    (picture: (x: int, y: int) => Color, left: int, top: int, scale = 1, change = (color: Color): Color => color) =>
    (x: int, y: int): readonly number[] => {
      const column = Math.floor((x - left) / scale);
      const row = Math.floor((y - top) / scale);
      if (column < 0 || row < 0 || column >= WIDTH || row >= HEIGHT) return white;
      const [red, green, blue, alpha] = change(picture(column, row));
      return [red, green, blue].map(value => value + 1 - alpha);
    };

  test.each([4, 5])('a video of codec %i plays, jumps and is enlarged', codecId => {
    const pictures = paintings(KINDS, codecId);
    const { root, stage, pass } = open({ x: 8, y: 4, scale: 2 }, { codecId });
    for (let i = 0; i < KINDS.length; i++, pass()) check(stage, shown(pictures[i]!, 8, 4, 2), `frame ${i}`);
    for (const i of [4, 1, 5, 2, 0]) {
      root.gotoAndStop(i + 1);
      check(stage, shown(pictures[i]!, 8, 4, 2), `jump to ${i}`);
    }
  });

  test('colours, masks and blend modes work on videos', () => {
    const [first] = paintings(KINDS, 5) as [(x: int, y: int) => Color];
    const look = { x: 8, y: 4 };
    const faded = open({ ...look, alpha: 0.5 }, { codecId: 5 });
    check(
      faded.stage,
      shown(first, 8, 4, 1, color => color.map(value => value / 2) as never),
      'alpha',
    );
    const color = new ColorTransform(0.5, 1, 1, 1, 0, 51, 0);
    const tint = ([red, green, blue, alpha]: Color): Color => [
      red / 2,
      Math.min(green + alpha / 5, alpha),
      blue,
      alpha,
    ];
    check(open({ ...look, color }, { codecId: 5 }).stage, shown(first, 8, 4, 1, tint), 'tint');
    const inside = (x: int, y: int): boolean => x >= 16 && y >= 8 && x < 36 && y < 18;
    const whole = shown(first, 8, 4);
    const masked = open(look, { codecId: 5, masked: true });
    check(masked.stage, (x, y) => (inside(x, y) ? whole(x, y) : white), 'mask');
    // What lies below is white, of which the difference is the reverse.
    const reversed = shown(first, 8, 4, 1, ([red, green, blue, alpha]) => [
      alpha - red,
      alpha - green,
      alpha - blue,
      alpha,
    ]);
    check(open({ ...look, blendMode: 'difference' }, { codecId: 5 }).stage, reversed, 'blend mode');
  });

  test('a video within a clip finds its frames in the movie', () => {
    const [, second] = paintings(KINDS, 4) as ((x: int, y: int) => Color)[];
    const { stage, pass } = open({ x: 8, y: 4 }, { inClip: true });
    pass();
    check(stage, shown(second!, 8, 4), 'within a clip');
  });

  test('a video that nobody sees frees what it holds, and comes back', () => {
    const [, second] = paintings(KINDS, 4) as ((x: int, y: int) => Color)[];
    const { root, stage, swf, pass } = open({ x: 8, y: 4 });
    const { video } = root as MovieClip & { video: Video };
    const { sVideoObjects } = DisplayObject;
    const textures = WTextureBase.__vramUsed;
    drawTree(drawing, stage);
    expect(WTextureBase.__vramUsed).toBeGreaterThan(textures);
    stage.removeChild(root);
    clearUnused();
    expect([sVideoObjects.has(video), video.__netStream!._videoDecoder]).toEqual([true, expect.anything()]);
    frame.number += 11 * frame.rate;
    clearUnused();
    expect([sVideoObjects.has(video), video.__netStream!._videoDecoder]).toEqual([false, null]);
    stage.addChild(root);
    root.gotoAndStop(2);
    check(stage, shown(second!, 8, 4), 'back');
    const stream = video.__netStream!;
    swf.unregister();
    clearUnused();
    expect([stream._disposed, stream._videoDecoder, video.__netStream]).toEqual([true, null, null]);
    expect([sVideoObjects.has(video), video.__tag, video.__data]).toEqual([false, null, null]);
    pass(0);
  });
});
