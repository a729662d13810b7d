import { afterEach, beforeEach, describe, expect, test } from 'vitest';
import { expectPicture, pixelsOf } from '../testing/picture';
import {
  WContext3DMipFilter,
  WContext3DProgramType,
  WContext3DTextureFilter,
  WContext3DTextureFormat,
  WContext3DVertexBufferFormat,
  WContext3DWrapMode,
} from './constants';
import { openContext, TestBitmap } from './testing';
import type { WContext3D } from './WContext3D';
import type { WIndexBuffer3D } from './WIndexBuffer3D';
import type { WProgram3D } from './WProgram3D';

const { BGRA } = WContext3DTextureFormat;
const { VERTEX, FRAGMENT } = WContext3DProgramType;
const red = [255, 0, 0, 255];
const green = [0, 255, 0, 255];
const blue = [0, 0, 255, 255];
const white = [255, 255, 255, 255];

/** One text for both dialects. */
const shaders = {
  2: {
    vertex: (body: string): string =>
      `#version 300 es\nin vec2 va0;\nin vec2 va1;\nout vec2 v0;\nuniform mat4 vc0;\nuniform vec4 vcPositionScale;\n${body}`,
    fragment: (body: string): string =>
      `#version 300 es\nprecision highp float;\nin vec2 v0;\nout vec4 color;\nuniform sampler2D fs0;\nuniform vec4 fc0;\n${body}`,
  },
  1: {
    vertex: (body: string): string =>
      `attribute vec2 va0;\nattribute vec2 va1;\nvarying vec2 v0;\nuniform mat4 vc0;\nuniform vec4 vcPositionScale;\n${body}`,
    fragment: (body: string): string =>
      `precision highp float;\n#define texture texture2D\n#define color gl_FragColor\nvarying vec2 v0;\nuniform sampler2D fs0;\nuniform vec4 fc0;\n${body}`,
  },
};

const identity = { rawData: [1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1] };

for (const version of [2, 1] as const)
  describe(`WebGL ${version}`, () => {
    let context: WContext3D;
    let canvas: HTMLCanvasElement;
    let close: () => void;
    let program: WProgram3D;
    let quad: WIndexBuffer3D;

    beforeEach(() => {
      ({ context, canvas, close } = openContext(version, 32, 16));
      program = context.createProgram();
      program.uploadFromGLSL(
        shaders[version].vertex('void main() { v0 = va1; gl_Position = vc0 * vec4(va0, 0., 1.) * vcPositionScale; }'),
        shaders[version].fragment('void main() { color = texture(fs0, v0) * fc0; }'),
      );
      const vertices = context.createVertexBuffer(4, 4);
      // Positions with y upwards, texture coordinates with v downwards.
      vertices.uploadFromTypedArray(new Float32Array([-1, 1, 0, 0, 1, 1, 1, 0, 1, -1, 1, 1, -1, -1, 0, 1]));
      context.setVertexBufferAt(0, vertices, 0, WContext3DVertexBufferFormat.FLOAT_2);
      context.setVertexBufferAt(1, vertices, 2, WContext3DVertexBufferFormat.FLOAT_2);
      quad = context.createIndexBuffer(6);
      quad.uploadFromVector([0, 1, 2, 0, 2, 3], 0, 6);
      context.setSamplerStateAt(
        0,
        WContext3DWrapMode.CLAMP,
        WContext3DTextureFilter.NEAREST,
        WContext3DMipFilter.MIPNONE,
      );
      context.setProgram(program);
      context.setProgramConstantsFromMatrix(VERTEX, 0, identity);
      context.setProgramConstantsFromVector(FRAGMENT, 0, [1, 1, 1, 1]);
    });
    afterEach(() => close());

    const read = (width = 32, height = 16): TestBitmap => {
      const bitmap = new TestBitmap(width, height);
      context.drawToBitmapData(bitmap);
      return bitmap;
    };

    test('clears within the scissor rectangle, whose y counts from the top', () => {
      context.clear(1, 0, 0);
      context.setScissorRectangle({ x: 4, y: 2, width: 8, height: 3 });
      context.clear(0, 0, 1);
      const pixels = read();
      expect([pixels.at(3, 2), pixels.at(4, 1), pixels.at(4, 2), pixels.at(11, 4), pixels.at(12, 4)]).toEqual([
        red,
        red,
        blue,
        blue,
        red,
      ]);
    });

    test('draws a picture through a texture and reads it back the right way up', async () => {
      const size = 4;
      const picture = new TestBitmap(size, size, (x, y) => (y === 0 ? red : x === 0 ? green : white));
      const source = context.createTexture(size, size, BGRA, false);
      source.uploadFromBitmapData(picture);
      const target = context.createTexture(size, size, BGRA, true);
      context.setTextureAt(0, source);
      context.setRenderToTexture(target);
      context.drawTriangles(quad);
      const copy = read(size, size);
      expect(copy.pixels).toEqual(picture.pixels);

      context.setRenderToBackBuffer();
      context.clear(0, 0, 0);
      context.setTextureAt(0, target);
      context.setProgramConstantsFromVector(FRAGMENT, 0, [1, 1, 0.5, 1]);
      context.drawTriangles(quad, 0, 2);
      const screen = read();
      expect([screen.at(0, 0), screen.at(0, 15), screen.at(31, 15)]).toEqual([red, green, [255, 255, 128, 255]]);
      await expectPicture(pixelsOf(canvas), 'src/gpu/pictures/quad');
    });
  });
