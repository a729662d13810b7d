import type { Point } from '../core/geom/Point';
import { as3 } from '../kernel/class';
import type { BitmapData } from '../render2d/BitmapData';
import type { WebGLContext2D } from '../render2d/WebGLContext2D';
import { DisplayObjectContainer } from './DisplayObjectContainer';

/** Being written: the root of the display tree. */
export abstract class Stage extends DisplayObjectContainer {
  static {
    as3(this, 'flash.display::Stage');
  }

  /** The movie that a library bitmap belongs to. */
  static __getTimelineContainerByBitmapData(
    bitmap: BitmapData,
  ): { __addActiveBitmapData(bitmap: BitmapData): void } | null {
    return null;
  }

  static __updateTimelineContainers(): void {}
  static __getTimelineContainerByHash(hash: string): { uid?: int | null } | null {
    return null;
  }
  static __gcTimelineContainers(): void {}

  declare readonly stageWidth: number;
  declare readonly stageHeight: number;
  __fullscreen = false;
  /** The frame statistics on the page, where there are any. */
  declare __stats: { visible: boolean; draw(images: int, batches: int, singles: int): void } | null;
  declare __ctx: WebGLContext2D | null;
  /** Where the pointer is, in pixels of the canvas. */
  declare readonly __canvasMouse: Point;
  declare __nativeKeboardInstance: { isFocused(): boolean } | null;
  abstract readonly body: HTMLElement;
  /** Reports what a listener threw; true when somebody took care of it. */
  abstract __handleError(error: unknown): boolean;
  abstract __updateAfterEvent(): void;
  abstract __isMouseDisabled(): boolean;
}
