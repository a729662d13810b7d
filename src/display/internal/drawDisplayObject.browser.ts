/*
 * Checks by pixels that a display object drawn into a bitmap is placed by the given matrix alone,
 * and that its transform, its parents and the stage's pending redraw survive this. Each test gets
 * a new stage and drawing context; the second runs the stage's passes by hand to see what still
 * counts as changed.
 */
import { beforeEach, expect, test } from 'vitest';
import { Matrix } from '../../core/geom/Matrix';
import { BitmapData } from '../../render2d/bitmap/BitmapData';
import { openDrawing, type TestContext } from '../../render2d/testing';
import { Bitmap } from '../Bitmap';
import type { DisplayObjectContainer } from '../DisplayObjectContainer';
import { Sprite } from '../Sprite';
import { makeStage } from '../testing/tree';

let drawing: TestContext;
let stage: DisplayObjectContainer;
beforeEach(() => {
  stage = makeStage().stage;
  drawing = openDrawing(2, 64, 64);
});

test('a display object is drawn at the matrix given, wherever it stands, and stays as it was', () => {
  const parent = new Sprite();
  const sprite = new Sprite();
  const dot = new Bitmap(new BitmapData(2, 2, true, 0xffff0000));
  // Far outside of what the stage shows.
  parent.x = sprite.x = 5000;
  sprite.rotation = 90;
  dot.x = 3;
  parent.addChild(sprite);
  sprite.addChild(dot);
  const { a, b, c, d, tx, ty } = sprite.transform.matrix!;
  const target = new BitmapData(8, 8, true, 0);
  target.__drawWithQuality(sprite, new Matrix(1, 0, 0, 1, 0, 2));
  // The matrix replaces the rotation and the 5000 offsets. The dot, at x 3 in the sprite and moved
  // down by 2, covers x 3 to 4 and y 2 to 3, so its left and upper neighbours stay empty.
  expect([target.getPixel32(3, 2), target.getPixel32(2, 2), target.getPixel32(3, 1)]).toEqual([0xffff0000, 0, 0]);
  expect(sprite.transform.matrix).toEqual(new Matrix(a, b, c, d, tx, ty));
  expect([sprite.parent, dot.parent, sprite.__internal.__renderParent]).toEqual([parent, sprite, parent]);
  target.__drawWithQuality(sprite);
  expect(target.getPixel32(3, 0)).toBe(0xffff0000);
});

test('the stage still draws a change that a bitmap has seen first', () => {
  const sprite = new Sprite();
  const dot = new Bitmap(new BitmapData(2, 2, true, 0xffff0000));
  sprite.addChild(dot);
  stage.addChild(sprite);
  const target = new BitmapData(8, 8, true, 0);
  const frame = (): boolean => {
    const isChanged = stage.__internal.__predraw(drawing.ctx, 0, 0);
    stage.__internal.__draw(drawing.ctx, false);
    stage.__internal.__setDirty0();
    return isChanged;
  };
  expect([frame(), frame()]).toEqual([true, false]);
  dot.x = 4;
  // Drawing here clears the dirty marks on its way. Were the sprite not marked again afterwards,
  // the next frame would report no change and leave the dot where it was.
  target.__drawWithQuality(sprite);
  expect([frame(), frame()]).toEqual([true, false]);
});
