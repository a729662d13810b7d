import type { DomEvent, DomMouseEvent, DomTouchEvent } from '../../kernel/dom';

/** What `MouseInput` reads of a page event. Where a field is missing, it counts as 0. */
export interface PagePointer extends Pick<DomMouseEvent, 'type' | 'target' | 'pageX' | 'pageY'> {
  readonly ctrlKey: boolean;
  readonly altKey: boolean;
  readonly shiftKey: boolean;
  readonly defaultPrevented: boolean;
  readonly cancelable: boolean;
  preventDefault(): void;
  readonly button?: int;
  readonly buttons?: int;
  readonly movementX?: number;
  readonly movementY?: number;
  readonly deltaY?: number;
  readonly wheelDelta?: number;
  readonly detail?: number;
}

/** The mouse event that a page would send for a finger. Each has one, used again and again. */
export class TouchAsMouse implements PagePointer {
  type = '';
  target: EventTarget | null = null;
  pageX = 0;
  pageY = 0;
  ctrlKey = false;
  altKey = false;
  shiftKey = false;
  private source: DomTouchEvent | null = null;
  /** The finger lies where it came down. */
  private isStill = false;

  /** Until the finger has moved by `slip` pixels, it counts as not having moved. */
  set(source: DomTouchEvent, type: string, { pageX: x, pageY: y }: Touch, slip = 0): this {
    this.source = source;
    this.type = type;
    this.target = source.target;
    if (type === 'mousedown') this.isStill = true;
    else if (this.isStill) this.isStill = (x - this.pageX) ** 2 + (y - this.pageY) ** 2 < slip ** 2;
    if (type === 'mousedown' || !this.isStill) {
      this.pageX = x;
      this.pageY = y;
    }
    this.ctrlKey = source.ctrlKey;
    this.altKey = source.altKey;
    this.shiftKey = source.shiftKey;
    return this;
  }

  clear(): void {
    this.source = this.target = null;
  }

  get defaultPrevented(): boolean {
    return this.source?.defaultPrevented ?? false;
  }

  get cancelable(): boolean {
    return this.source?.cancelable ?? false;
  }

  preventDefault(): void {
    this.source?.preventDefault();
  }
}

/** As the page event behind one of ours. */
export const asBase = (page: PagePointer): DomEvent => page as unknown as DomEvent;
