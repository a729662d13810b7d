import { element } from '../../kernel/element';

/** An element over the stage that is laid out in pixels of the device: it is scaled about its top left corner. */
export abstract class Overlay {
  readonly body = element({ position: 'absolute', left: '0', top: '0', transformOrigin: 'left top' });

  constructor(zIndex: number) {
    const { style } = this.body;
    style.zIndex = String(zIndex);
    style.userSelect = style.webkitUserSelect = 'none';
  }

  /** Puts the corner to a place of the page. A negative horizontal scale mirrors the element about its left edge. */
  protected place(x: number, y: number, scaleX: number, scaleY: number): void {
    Object.assign(this.body.style, { left: `${x}px`, top: `${y}px`, transform: `scale(${scaleX}, ${scaleY})` });
  }
}
