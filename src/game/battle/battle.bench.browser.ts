import { expect, test } from 'vitest';
import { Bitmap } from '../../display/Bitmap';
import '../../display/cache/bitmapCache';
import { clearUnused } from '../../display/cache/clearUnused';
import '../../display/cache/contentCache';
import { DisplayObject } from '../../display/DisplayObject';
import { TreePicture } from '../../display/stage/TreePicture';
import { Event } from '../../events/Event';
import { current } from '../../kernel/current';
import { frame } from '../../render2d/frame';
import { openDrawing, paint, type TestContext } from '../../render2d/testing';
import { startBattle, type TestBattle } from '../testing/startBattle';

const FRAMES = 21;

/** Soldiers of all classes on both sides, who fight and never fall. */
function melee(weather: int): TestBattle {
  const battle = startBattle(0, { isSeen: true });
  const { bgMgr } = battle.bSys;
  bgMgr.createBackground(2, 1, 1, weather);
  bgMgr.setLengthArea(700);
  for (let i = 0; i < 24; i++)
    battle.unit(i % 2 ? 'ally' : 'enemy', 80 + 24 * i, 1 + ((i >> 1) % 8)).setHealthAdjust(1e9);
  return battle;
}

/** An image for each figure, in the same place; they shake, so that all move in every frame. */
function imagesInPlaceOf({ units, mGF }: TestBattle): () => void {
  const images = units().map((unit, i) => {
    const image = new Bitmap(paint(32, 65, (x, y) => 0xff000000 | (i << 19) | (x << 8) | y));
    mGF.contUNIT.removeChild(unit);
    return mGF.contUNIT.addChild(Object.assign(image, { x: unit.x - 16, y: unit.y - 65 }));
  });
  let step = 1;
  return () => {
    step = -step;
    for (const image of images) image.x += step;
  };
}

const median = (times: number[]): number => times.sort((a, b) => a - b)[times.length >> 1]!;

/** What a frame asks of the script and of the GPU, after seconds in which everybody has taken every pose. */
function costOf(
  { ctx }: TestContext,
  move: () => void,
): { rules: number; drawing: number; calls: int; textures: number } {
  const gl = ctx.context.__gl;
  const screen = new TreePicture();
  const create = gl.createTexture.bind(gl);
  let textures = 0;
  gl.createTexture = () => (textures++, create());
  const second = (): [rules: number, drawing: number] => {
    let [rules, drawing] = [0, 0];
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
    return [rules / FRAMES, drawing / FRAMES];
  };
  for (let i = 0; i < 10; i++) second();
  textures = 0;
  const times = Array.from({ length: 15 }, second);
  Reflect.deleteProperty(gl, 'createTexture');
  const { __drawBatchCount: batches, __drawSingleCount: singles } = ctx.__render2D;
  return {
    rules: median(times.map(([rules]) => rules)),
    drawing: median(times.map(([, drawing]) => drawing)),
    calls: batches + singles,
    textures: textures / 15,
  };
}

/** The same field, and the same weather, with images. */
test.for([
  ['dry', 0, 2],
  ['in the rain', 2, 2],
  ['dry, on an iPhone', 0, 1],
] as const)('a battle with 25 figures, against as many plain images: %s', ([, weather, webGL]) => {
  const drawing = openDrawing(webGL, 700, 470, { batchLevel: 3 });
  const battle = melee(weather);
  const figures = costOf(drawing, () => battle.pass());
  const images = costOf(drawing, imagesInPlaceOf(battle));
  const whole = images.rules + images.drawing;
  for (const [name, { rules, drawing, calls, textures }] of Object.entries({ images, figures })) {
    const times = `rules ${rules.toFixed(2)} ms, drawing ${drawing.toFixed(2)} ms: ${((rules + drawing) / whole).toFixed(1)} ×`;
    console.log(`${name.padEnd(8)} ${times}  ${calls} draw calls  ${textures.toFixed(1)} new textures a second`);
  }
  // Else everybody here would go on fighting during the next one.
  DisplayObject.sBroadcastEvents.get(Event.ENTER_FRAME)!.length = 0;
  drawing.close();
  current.stage = null;
  // About 2 more, and 3. Times differ too much from run to run.
  expect(figures.calls - images.calls).toBeLessThan(8);
  expect(figures.textures).toBeLessThan(6);
});
