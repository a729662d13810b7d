import { pixelRatio } from '../../kernel/pixelRatio';
import { Overlay } from './Overlay';

/** What a page can ask of an overlay in a corner of the stage. */
export interface CornerParameters {
  /** "right", or else left. */
  align?: string;
  zIndex?: number;
  /** Replaces single settings. */
  config?: unknown;
}

/** The width of the screen that overlays are drawn for, in its own pixels. On others they are larger or smaller. */
export const DESIGN_WIDTH = 1920;

/** An overlay in one of the stage's upper corners. In the right one it is mirrored, except for what has to be read. */
export abstract class CornerOverlay extends Overlay {
  private _align: string | undefined;
  private viewport = { x: 0, y: 0, width: 0, height: 0 };
  /** What is mirrored back in the right corner. */
  protected readonly readable: HTMLElement[] = [];

  constructor({ align, zIndex }: CornerParameters, defaultIndex: number) {
    super(zIndex ?? defaultIndex);
    this._align = align;
  }

  get align(): string | undefined {
    return this._align;
  }
  set align(value) {
    this._align = value;
    this.updateTransform();
  }

  /** The stage's place in the element that holds the overlay, in pixels of the page. */
  setViewport(x: number, y: number, width: number, height: number): void {
    this.viewport = { x: x | 0, y: y | 0, width: width | 0, height: height | 0 };
    this.updateTransform();
  }

  /** The side of the stage with which the overlay grows. */
  protected abstract measure(width: number, height: number): number;

  protected updateTransform(): void {
    const { x, y, width, height } = this.viewport;
    const isRight = this.align === 'right';
    const ratio = pixelRatio();
    const side = this.measure(width, height) * ratio;
    const scale = (side > 0 ? side / DESIGN_WIDTH : 1) / ratio;
    this.place(isRight ? x + width : x, y, isRight ? -scale : scale, scale);
    for (const { style } of this.readable) style.transform = isRight ? 'scale(-1, 1)' : '';
  }
}
