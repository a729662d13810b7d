import { expect, test } from 'vitest';
import type { Rectangle } from '../../core/geom/Rectangle';
import { Bitmap } from '../../display/Bitmap';
import '../../display/cache/bitmapCache';
import { clearUnused } from '../../display/cache/clearUnused';
import '../../display/cache/contentCache';
import { DisplayObject } from '../../display/DisplayObject';
import { DisplayObjectContainer } from '../../display/DisplayObjectContainer';
import { TreePicture } from '../../display/stage/TreePicture';
import { Event } from '../../events/Event';
import { current } from '../../kernel/current';
import { frame } from '../../render2d/frame';
import { openDrawing, paint, type TestContext } from '../../render2d/testing';
import { melee } from '../testing/melee';
import type { TestBattle } from '../testing/startBattle';

const FRAMES = 21;
const SECONDS = 24;

/** The drawings that a figure shows: its limbs, what it wears and holds, its shadow and its health. */
function piecesOf(object: DisplayObject): DisplayObject[] {
  if (!object.visible) return [];
  if (!(object instanceof DisplayObjectContainer)) return [object];
  return Array.from({ length: object.numChildren }, (_, i) => piecesOf(object.getChildAt(i)!)).flat();
}

const boxesOf = (objects: readonly DisplayObject[], { mGF }: TestBattle): Rectangle[] =>
  objects.map(object => object.getBounds(mGF.contUNIT)).filter(({ width, height }) => width > 0 && height > 0);

/** A plain image in each box, and nobody else. They shake and turn, so that all move in every frame. */
function showImages(boxes: readonly Rectangle[], { mGF: { contUNIT } }: TestBattle): () => void {
  contUNIT.removeChildren();
  const images = boxes.map(({ x, y, width, height }, i) => {
    const pixels = paint(
      Math.ceil(width),
      Math.ceil(height),
      (column, row) => 0xff000000 | (i << 15) | (column << 8) | row,
    );
    return contUNIT.addChild(Object.assign(new Bitmap(pixels), { x, y }));
  });
  let step = 1;
  return () => {
    step = -step;
    for (const image of images) {
      image.x += step;
      image.rotation = 5 * step;
    }
  };
}

/** Of the times of some seconds. Others work on the machine, too. */
const quartile = (times: number[]): number => times.sort((a, b) => a - b)[times.length >> 2]!;

interface Cost {
  /** Milliseconds of a frame: of the script for what happens and for drawing it, and with all that the GPU does. */
  rules: number;
  drawing: number;
  whole: number;
  calls: int;
  /** In a second. */
  textures: number;
}

/** What a frame costs, after seconds in which everybody has taken every pose. */
function costOf({ ctx }: TestContext, move: () => void): Cost {
  const gl = ctx.context.__gl;
  const screen = new TreePicture();
  const create = gl.createTexture.bind(gl);
  let textures = 0;
  gl.createTexture = () => (textures++, create());
  const second = (): Record<'rules' | 'drawing' | 'whole', number> => {
    let [rules, drawing] = [0, 0];
    const from = performance.now();
    for (let i = 0; i < FRAMES; i++) {
      const begin = performance.now();
      move();
      ctx.frameNumber(++frame.number);
      screen.drawsOwed = 1;
      clearUnused();
      const start = performance.now();
      ctx.batchStart();
      screen.update(ctx, current.stage!.__internal, 0xffebdbf5);
      drawing += performance.now() - start;
      rules += start - begin;
    }
    gl.readPixels(0, 0, 1, 1, gl.RGBA, gl.UNSIGNED_BYTE, new Uint8Array(4));
    return { rules: rules / FRAMES, drawing: drawing / FRAMES, whole: (performance.now() - from) / FRAMES };
  };
  for (let i = 0; i < 10; i++) second();
  textures = 0;
  const times = Array.from({ length: SECONDS }, second);
  Reflect.deleteProperty(gl, 'createTexture');
  const { __drawBatchCount: batches, __drawSingleCount: singles } = ctx.__render2D;
  return {
    rules: quartile(times.map(({ rules }) => rules)),
    drawing: quartile(times.map(({ drawing }) => drawing)),
    whole: quartile(times.map(({ whole }) => whole)),
    calls: batches + singles,
    textures: textures / SECONDS,
  };
}

/** The same field, and the same weather, with images: one for each piece of a figure, or one for each figure. */
test.for([
  ['dry', 0, 2],
  ['in the rain', 2, 2],
  ['dry, on an iPhone', 0, 1],
] as const)('a battle with 25 figures, against as many plain images: %s', ([, weather, webGL]) => {
  const drawing = openDrawing(webGL, 700, 470, { batchLevel: 3 });
  const battle = melee({ weather, isSeen: true });
  const figures = costOf(drawing, () => {
    battle.pass();
    // Frames are counted where they are drawn.
    frame.number--;
  });
  const units = battle.units();
  const boxes = [boxesOf(units.flatMap(piecesOf), battle), boxesOf(units, battle)];
  const images = boxes.map(some => costOf(drawing, showImages(some, battle)));
  for (const [i, { rules, drawing, whole, calls, textures }] of [figures, ...images].entries())
    console.log(
      `${i ? `${boxes[i - 1]!.length} images` : '25 figures'}`.padEnd(12),
      `${whole.toFixed(2)} ms a frame, of these rules ${rules.toFixed(2)} and drawing ${drawing.toFixed(2)};`,
      `${calls} draw calls, ${textures.toFixed(1)} new textures a second`,
    );
  // Else everybody here would go on fighting during the next one.
  DisplayObject.sBroadcastEvents.get(Event.ENTER_FRAME)!.length = 0;
  // About 2 more, and 3. Times differ too much from run to run.
  expect(figures.calls - images[1]!.calls).toBeLessThan(8);
  expect(figures.textures).toBeLessThan(6);
});
