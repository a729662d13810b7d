import { VectorString, type Vector } from '../../core/vector/vectors';
import { Event } from '../../events/Event';
import { EventDispatcher } from '../../events/EventDispatcher';
import { Context3D } from '../../gpu/display3D/Context3D';
import { as3 } from '../../kernel/class';
import { pixelRatio } from '../../kernel/pixelRatio';
import { scheduler } from '../../kernel/scheduler';
import { strict } from '../../kernel/types';
import { Stage } from '../Stage';

/** One of the stage's layers for 3D content: a canvas of its own over the stage's. */
export class Stage3D extends EventDispatcher {
  static {
    as3(this, 'flash.display::Stage3D');
  }

  private static sID: int = 0;

  /** Also the canvas's place in the stack. */
  readonly __id: int = Stage3D.sID++;
  private readonly __stage: Stage;
  private __context3D: Context3D | null = null;
  private __canvas: HTMLCanvasElement | null = null;
  private __x: int = 0;
  private __y: int = 0;
  private __visible: boolean = true;

  constructor(stage: Stage) {
    super();
    this.__stage = strict(stage, Stage)!;
  }

  /** Null until it was requested. */
  get context3D(): Context3D | null {
    return this.__context3D;
  }

  /** In CSS pixels from where the stage begins. */
  get x(): number {
    return this.__x;
  }
  set x(value: number) {
    if (+value === this.__x) return;
    this.__x = value | 0;
    this.__updateTransform();
  }

  get y(): number {
    return this.__y;
  }
  set y(value: number) {
    if (+value === this.__y) return;
    this.__y = value | 0;
    this.__updateTransform();
  }

  get visible(): boolean {
    return this.__visible;
  }
  set visible(value: boolean) {
    this.__visible = !!value;
    if (this.__canvas) this.__canvas.style.visibility = this.__visible ? 'visible' : 'hidden';
  }

  /**
   * `CONTEXT3D_CREATE` tells when the context can be used. Later requests get the same one: browsers drop the oldest context
   * when there are too many, and that is the stage's.
   */
  requestContext3D(context3DRenderMode: string = 'auto', profile: string = 'baseline'): void {
    if (!this.__context3D) {
      const canvas = (this.__canvas ??= this.__makeCanvas());
      const attributes = { alpha: false, premultipliedAlpha: true, depth: true, stencil: true };
      this.__context3D = new Context3D(canvas, attributes, this);
    }
    scheduler.setTimeout(() => this.dispatchEvent(new Event(Event.CONTEXT3D_CREATE)), 1);
  }

  requestContext3DMatchingProfiles(profiles: Vector<string>): void {
    strict(profiles, VectorString);
    this.requestContext3D();
  }

  private __makeCanvas(): HTMLCanvasElement {
    const canvas = document.createElement('canvas');
    canvas.width = canvas.height = 0;
    canvas.style.position = 'absolute';
    canvas.style.zIndex = `${this.__id}`;
    this.__stage.__getBodyInternal().appendChild(canvas);
    return canvas;
  }

  /** @internal Places the canvas on the stage; where the page has device pixels to spare, it is fitted into the view. */
  __updateTransform(): void {
    const { __canvas: canvas, __stage: stage } = this;
    if (!canvas) return;
    const ratio = pixelRatio();
    const { tx, ty } = stage.__internal.__transform!._matrix;
    const fit = (pixels: int, view: number): number =>
      ratio !== 1 && pixels * ratio > view ? view / (pixels * ratio) : 1;
    const scaleX = fit(canvas.width, stage.__viewportWidth);
    const scaleY = fit(canvas.height, stage.__viewportHeight);
    canvas.style.transformOrigin = 'left top';
    canvas.style.transform = `matrix(${scaleX},0,0,${scaleY},${this.__x + tx / ratio},${this.__y + ty / ratio})`;
  }
}
