import { beforeAll, expect, test, vi } from 'vitest';
import { Matrix } from '../../core/geom/Matrix';
import { Matrix3D } from '../../core/geom/Matrix3D';
import { VectorNumber, VectorUint } from '../../core/vector/vectors';
import { Event } from '../../events/Event';
import { assemble } from '../../gpu/testing/assemble';
import { TestBitmap } from '../../gpu/testing/contexts';
import { scheduler } from '../../kernel/scheduler';
import { pretendDevice } from '../../kernel/testing/pretendDevice';
import { Stage } from '../Stage';
import { Stage3D } from './Stage3D';

function makeStage(): { stage: Stage; body: HTMLElement } {
  const body = document.createElement('div');
  const stage = Object.create(Stage.prototype, {
    __getBodyInternal: { value: () => body },
    __internal: { value: { __transform: { _matrix: new Matrix(2, 0, 0, 2, 10, 20) } } },
    __viewportWidth: { value: 1600 },
    __viewportHeight: { value: 1200 },
  }) as Stage;
  return { stage, body };
}

beforeAll(() => scheduler.__start());

const created = (slot: Stage3D): Promise<unknown> =>
  new Promise(resolve => slot.addEventListener(Event.CONTEXT3D_CREATE, resolve));

test.each([
  ['AND', 2],
  ['IOS', 1],
] as const)('content on %s draws a triangle through WebGL %i', async (platform, version) => {
  vi.spyOn(console, 'warn').mockReturnValue();
  const restore = pretendDevice({ platform });
  const { stage, body } = makeStage();
  const slot = new Stage3D(stage);
  const ready = created(slot);
  slot.requestContext3D();
  restore();
  await ready;

  const context = slot.context3D!;
  context.configureBackBuffer(16, 16, 0);
  const vertices = context.createVertexBuffer(3, 6);
  vertices.uploadFromVector(VectorNumber.from([-1, 1, 0, 1, 0, 0, 1, 1, 0, 1, 0, 0, -1, -1, 0, 1, 0, 0]), 0, 3);
  const indices = context.createIndexBuffer(3);
  indices.uploadFromVector(VectorUint.from([0, 1, 2]), 0, 3);
  const program = context.createProgram();
  program.upload(assemble('vertex', 'm44 op, va0, vc0\nmov v0, va1'), assemble('fragment', 'mov oc, v0'));
  context.clear(0, 0, 1);
  context.setVertexBufferAt(0, vertices, 0, 'float3');
  context.setVertexBufferAt(1, vertices, 3, 'float3');
  context.setProgram(program);
  context.setProgramConstantsFromMatrix('vertex', 0, new Matrix3D(), true);
  context.drawTriangles(indices);
  const picture = new TestBitmap(16, 16);
  context.__wctx3D.drawToBitmapData(picture);
  context.present();
  expect([context.__wctx3D.version, picture.at(1, 1), picture.at(14, 14)]).toEqual([
    version,
    [255, 0, 0, 255],
    [0, 0, 255, 255],
  ]);

  // Another request gives the same context: each further one would cost the page another.
  const again = created(slot);
  slot.requestContext3D();
  await again;
  expect([slot.context3D === context, body.children.length]).toEqual([true, 1]);
  release(body);
});

test('the canvas lies where the stage begins and fits into the view', () => {
  vi.stubGlobal('devicePixelRatio', 2);
  const { stage, body } = makeStage();
  const slot = new Stage3D(stage);
  slot.requestContext3D();
  slot.context3D!.configureBackBuffer(1024, 768, 0);
  const canvas = body.firstChild as HTMLCanvasElement;
  expect(canvas.style.transform).toBe('matrix(0.78125, 0, 0, 0.78125, 5, 10)');
  slot.x = 10.9;
  slot.visible = false;
  expect([slot.x, canvas.style.transform, canvas.style.visibility]).toEqual([
    10,
    'matrix(0.78125, 0, 0, 0.78125, 15, 10)',
    'hidden',
  ]);
  vi.unstubAllGlobals();
  release(body);
});

/** Closing on purpose is no loss to report. */
function release(body: HTMLElement): void {
  const canvas = body.firstChild as HTMLCanvasElement;
  canvas.addEventListener('webglcontextlost', event => event.stopImmediatePropagation(), true);
  const gl = (canvas.getContext('webgl2') ?? canvas.getContext('webgl')) as WebGLRenderingContext;
  gl.getExtension('WEBGL_lose_context')!.loseContext();
}
