/*
 * Checks in a real WebGL drawing how often vector graphics are painted, by counting the calls of
 * CanvasRenderer.renderGraphics. Time passes only where a test raises frame.number, from which the
 * age of caches is reckoned.
 */
import { expect, test, vi } from 'vitest';
import { frame } from '../../render2d/frame';
import { openDrawing } from '../../render2d/testing';
import { CanvasRenderer } from '../../render2d/vector/CanvasRenderer';
import { Graphics } from '../../render2d/vector/Graphics';
import { Shape } from '../Shape';
import { drawTree } from '../testing/drawTree';
import { makeStage } from '../testing/tree';
import './bitmapCache';
import { clearUnused } from './clearUnused';

function disc(x: number): Shape {
  const shape = new Shape();
  shape.graphics.beginFill(0xff0000);
  shape.graphics.drawCircle(x, 10, 10);
  return shape;
}

test('when an arrow has gone, the next one needs no new picture', () => {
  const { stage } = makeStage();
  const drawing = openDrawing(2, 100, 100);
  const symbol = disc(10);
  const paintings = vi.spyOn(CanvasRenderer, 'renderGraphics');
  for (let i = 0; i < 4; i++) {
    const arrow = new Shape();
    Graphics.__clone__lazy(symbol.graphics, arrow.graphics);
    stage.addChild(arrow);
    drawTree(drawing, stage);
    stage.removeChild(arrow);
    // Three seconds go by with the arrow off the stage, and unused caches are cleared after each
    // frame.
    for (let j = 0; j < 3 * frame.rate; j++) {
      drawing.ctx.frameNumber(++frame.number);
      clearUnused();
    }
    // It would take over a bitmap that is free.
    stage.addChild(disc(20 + i));
    drawTree(drawing, stage);
  }
  // One painting serves all four arrows, and each of the four discs, at x from 20 to 23, needs its
  // own.
  expect(paintings).toHaveBeenCalledTimes(1 + 4);
});

test.each([1, 2] as const)('what is faded shows no rectangle through another, with WebGL %i', version => {
  const { stage } = makeStage();
  const drawing = openDrawing(version, 30, 10);
  const paintings = vi.spyOn(CanvasRenderer, 'renderGraphics');
  // At half alpha, red left beneath the blue would show as a mixed colour.
  const { graphics } = stage.addChild(Object.assign(new Shape(), { alpha: 0.5 }));
  const draw = (...places: [color: uint, x: int, width: int][]): number[] => {
    graphics.clear();
    for (const [color, x, width] of places) {
      graphics.beginFill(color);
      graphics.drawRect(x, 0, width, 10);
    }
    const pixels = drawTree(drawing, stage);
    // Reads red, green and blue at the middle of each band; x = 15 in row 5 starts at byte 4 * 165
    // = 660.
    return [5, 15, 25].flatMap(x => [...pixels.subarray(4 * (5 * 30 + x), 4 * (5 * 30 + x) + 3)]);
  };
  const [red, blue] = [0xff0000, 0x0000ff];
  // The reference has no overlap, so the overlapping bars must give the same nine values.
  const neighbours = draw([red, 0, 10], [blue, 10, 10], [red, 20, 10]);
  // Bars change in each frame, and there may be hundreds: they need no picture.
  expect(draw([red, 0, 30], [blue, 10, 10])).toEqual(neighbours);
  expect(paintings).not.toHaveBeenCalled();
  // What stands still is drawn fastest as one.
  frame.number += 2 * frame.rate;
  const still = draw([red, 0, 30], [blue, 10, 10]);
  // The painted picture may differ by at most 2 in a channel.
  expect(Math.max(...still.map((value, i) => Math.abs(value - neighbours[i]!)))).toBeLessThan(3);
  expect(paintings).toHaveBeenCalledOnce();
});
