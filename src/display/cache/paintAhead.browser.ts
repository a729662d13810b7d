/*
 * Checks in a browser that shapes painted before they are shown keep their caches until they reach
 * their layer. A screen with a plain disc and another inside a button is prepared for five frames
 * while unused caches are cleared, then it is added and drawn. One spy counts paintings
 * throughout, so it covers both the waiting and the drawing.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { frame } from '../../render2d/frame';
import { openDrawing, type TestContext } from '../../render2d/testing';
import { CanvasRenderer } from '../../render2d/vector/CanvasRenderer';
import type { DisplayObjectContainer } from '../DisplayObjectContainer';
import { Shape } from '../Shape';
import { SimpleButton } from '../SimpleButton';
import { Sprite } from '../Sprite';
import { drawTree } from '../testing/drawTree';
import { makeStage } from '../testing/tree';
import './bitmapCache';
import { clearUnused } from './clearUnused';
import './contentCache';
import { paintAhead } from './paintAhead';

let drawing: TestContext;
let stage: DisplayObjectContainer;
beforeEach(() => {
  ({ stage } = makeStage());
  drawing = openDrawing(2, 100, 100);
});

const disc = (x: number): Shape => {
  const shape = new Shape();
  shape.graphics.beginFill(0xff0000);
  shape.graphics.drawCircle(x, 10, 10);
  return shape;
};

test('what was painted ahead appears on its layer without being painted again', () => {
  const layer = stage.addChild(Object.assign(new Sprite(), { scaleX: 2, scaleY: 2 }));
  const screen = new Sprite();
  screen.addChild(disc(10));
  screen.addChild(new SimpleButton(disc(30)));
  const paintings = vi.spyOn(CanvasRenderer, 'renderGraphics');
  for (let i = 0; i < 5; i++) {
    drawing.ctx.frameNumber(++frame.number);
    paintAhead(screen, layer);
    clearUnused();
  }
  // One painting for each disc. Once a disc has its cache, later rounds only mark it as used, and
  // it outlives `clearUnused`.
  expect(paintings).toHaveBeenCalledTimes(2);
  layer.addChild(screen);
  drawTree(drawing, stage);
  expect(paintings).toHaveBeenCalledTimes(2);
});
