/** Helpers for tests of the display tree: a stage without a page, and a drawing context that only writes down. */
import { onTestFinished } from 'vitest';
import { Matrix } from '../../core/geom/Matrix';
import { Rectangle } from '../../core/geom/Rectangle';
import { current } from '../../kernel/current';
import { BitmapData } from '../../render2d/bitmap/BitmapData';
import { Graphics } from '../../render2d/vector/Graphics';
import type { WebGLContext2D } from '../../render2d/WebGLContext2D';
import { Bitmap } from '../Bitmap';
import { hitTest } from '../cache/graphicsCache';
import type { DisplayObject } from '../DisplayObject';
import { DisplayObjectContainer } from '../DisplayObjectContainer';
import { Sprite } from '../Sprite';
import type { Stage } from '../Stage';
import { TreePicture } from '../stage/TreePicture';

// Node has no canvas to paint drawings on: they take part with their bounds, and are not drawn.
if (typeof document === 'undefined') {
  Graphics.prototype.__getCache = () => null;
  Graphics.prototype.__hitTest = function (this: Graphics, object, x, y, shapeFlag, matrix) {
    return hitTest(this, object, x, y, false, matrix);
  };
}

/** Counts what is drawn; `drawn` lists it while `isRecording` is on. */
class NullContext {
  readonly contextScope = new Rectangle(0, 0, 700, 470);
  contextScopeEnabled = true;
  readonly __canvas = new EventTarget();
  readonly maxTextureWidth = 4096;
  readonly maxTextureHeight = 4096;
  readonly matrix = new Matrix();
  readonly __render2D = {
    keepImages: () => false,
    moveImages: () => false,
    beginImages() {},
    endImages() {},
    follow() {},
    leaveOut() {},
    canRepeatScreen: () => false,
  };
  isRecording = true;
  images = 0;
  drawn: { bitmap: BitmapData; x: number; y: number }[] = [];

  save(): this {
    return this;
  }
  restore(): this {
    return this;
  }
  colorTransform(): this {
    return this;
  }
  blendMode(): this {
    return this;
  }
  setTransformFromMatrix(matrix: Matrix): this {
    this.matrix.__copyFrom(matrix);
    return this;
  }
  setTransform(a: number, b: number, c: number, d: number, tx: number, ty: number): this {
    this.matrix.__setTo(a, b, c, d, tx, ty);
    return this;
  }
  dirty(): boolean {
    return false;
  }
  enter(): void {}
  fill(): void {}
  batchStop(): void {}
  present(): void {}
  drawGraphics(): void {}
  drawRect(): void {}
  drawImage(bitmap: BitmapData): void {
    this.images++;
    if (this.isRecording) this.drawn.push({ bitmap, x: this.matrix.tx, y: this.matrix.ty });
  }
}

export interface TestStage {
  stage: DisplayObjectContainer;
  ctx: NullContext;
  /** Draws what has changed, as the stage does in a frame. False where nothing has. */
  frame(): boolean;
}

class Root extends DisplayObjectContainer {
  /** What a listener throws ends the test. */
  __handleError(error: unknown): never {
    throw error;
  }
}

/** Knows nothing of the stage: a test that plays many would keep them all. */
const leaveStage = (): void => {
  current.stage = current.context = null;
};

/** Becomes the current stage until the test ends. */
export function makeStage(): TestStage {
  const stage = new Root();
  const ctx = new NullContext();
  const screen = new TreePicture();
  stage.__internal._stage = current.stage = stage as unknown as Stage;
  current.context = ctx as unknown as WebGLContext2D;
  onTestFinished(leaveStage);
  return {
    stage,
    ctx,
    frame() {
      ctx.drawn.length = 0;
      screen.drawsOwed = 0;
      return screen.update(ctx as unknown as WebGLContext2D, stage.__internal, 0);
    },
  };
}

/** A bitmap that draws without a GPU. */
export function picture(width: number, height: number, place: Partial<Bitmap> = {}): Bitmap {
  const data = new BitmapData(width, height);
  data.__getTexture = () => null;
  return Object.assign(new Bitmap(data), place);
}

/** A container with the children, bottom to top. */
export function box<T extends DisplayObjectContainer>(container: T, ...children: DisplayObject[]): T {
  for (const child of children) container.addChild(child);
  return container;
}

/** `wide` to the power of `deep` pictures, in that many levels of sprites. They are added to `pictures`. */
export function forest(wide: int, deep: int, pictures: Bitmap[] = []): Sprite {
  const parent = new Sprite();
  for (let i = 0; i < wide; i++) {
    const child = deep === 1 ? picture(8, 8, { x: i * 9 }) : forest(wide, deep - 1, pictures);
    if (deep === 1) pictures.push(child as Bitmap);
    parent.addChild(child);
  }
  return parent;
}
