import type { DomEvent } from '../../kernel/dom';
import { pixelRatio } from '../../kernel/pixelRatio';
import { element, listen } from '../../kernel/element';

/** The width of the page's scroll bars; 0 where they lie over the content. */
function measureScrollBar(): number {
  const content = element({});
  const box = element({ position: 'absolute', visibility: 'hidden', width: '100px', overflow: 'scroll' }, content);
  document.body.append(box);
  const width = 100 - content.offsetWidth;
  box.remove();
  return width;
}

/**
 * A text that the page itself shows over the stage. It scrolls without scroll bars: those lie outside the outer element, which
 * cuts them off. Sizes and places come in pixels of the stage, which are the device's.
 */
export class NativeText {
  readonly body: HTMLElement;
  protected readonly SCROLL_SHIFT = measureScrollBar();
  private width = 100;
  private height = 100;
  private matrix: readonly number[] = [1, 0, 0, 1, 0, 0];
  private visible = true;
  private alpha = 1;
  private wordWrap = true;
  private multiline = false;
  private mouseWheel = true;
  private lineHeight = 0;
  private mouseHandler: ((event: DomEvent) => void) | null = null;

  constructor(protected readonly inner: HTMLElement = element({})) {
    Object.assign(inner.style, {
      boxSizing: 'border-box',
      position: 'relative',
      textAlign: 'left',
      overflow: 'scroll',
      padding: '0',
      userSelect: 'text',
      webkitUserSelect: 'text',
    });
    this.body = element({ position: 'absolute', overflow: 'hidden', transformOrigin: 'left top' }, inner);
    // Browsers scroll it to bring the caret into sight.
    this.body.addEventListener('scroll', () => (this.body.scrollLeft = this.body.scrollTop = 0));
    listen(inner, 'mousedown mousemove mouseup wheel', (event: DomEvent) => {
      if (event.type === 'wheel' && !this.mouseWheel) event.preventDefault();
      else this.mouseHandler?.(event);
    });
    this.setTextFormat('Times', 12, 0, false, false, false, 'left', 0, 0, 0, 0);
    this.updateWhiteSpace();
    this.updateSize();
    this.updateMargins();
  }

  /** Sets where the element lies among its neighbours. */
  setIndex(index: int): void {
    this.body.style.zIndex = String(index);
  }

  setMouseHandler(handler: ((event: DomEvent) => void) | null): void {
    this.mouseHandler = handler;
  }

  setText(text: string | null): void {
    this.inner.innerText = (text ?? '').replace(/\r\n/g, '\n');
  }

  /** The first line isn't indented, whatever `indent` says. */
  setTextFormat(
    font: string,
    size: number,
    color: uint,
    bold: boolean,
    italic: boolean,
    underline: boolean,
    align: string,
    leftMargin: number,
    rightMargin: number,
    indent: number,
    leading: number,
  ): void {
    const ratio = pixelRatio();
    this.lineHeight = Math.ceil(1.185 * (size | 0)) + leading;
    Object.assign(this.inner.style, {
      font: `${bold ? 'bold ' : ''}${italic ? 'italic ' : ''}${size / ratio}px ${font}`,
      lineHeight: `${this.lineHeight / ratio}px`,
      color: `#${color.toString(16).padStart(6, '0')}`,
      textDecoration: underline ? 'underline' : 'none',
      textAlign: align,
      paddingLeft: `${leftMargin / ratio}px`,
      paddingRight: `${rightMargin / ratio}px`,
      textIndent: '0',
    });
  }

  setSize(width: number, height: number): void {
    this.width = width;
    this.height = height;
    this.updateSize();
  }

  setTransform(a: number, b: number, c: number, d: number, tx: number, ty: number): void {
    const matrix = [a, b, c, d, tx, ty];
    if (matrix.every((value, i) => value === this.matrix[i])) return;
    this.matrix = matrix;
    const ratio = pixelRatio();
    this.body.style.transform = `matrix(${[a, b, c, d, tx / ratio, ty / ratio].join()})`;
    this.updateMargins();
  }

  setVisible(visible: boolean): void {
    if (this.visible === visible) return;
    this.visible = visible;
    this.body.style.visibility = visible ? '' : 'hidden';
  }

  setAlpha(alpha: number): void {
    if (this.alpha === alpha) return;
    this.alpha = alpha;
    this.body.style.opacity = String(alpha);
  }

  setMouseWheel(enabled: boolean): void {
    this.mouseWheel = enabled;
  }

  setWordWrap(enabled: boolean): void {
    this.wordWrap = enabled;
    this.updateWhiteSpace();
  }

  setMultiline(enabled: boolean): void {
    this.multiline = enabled;
    this.updateWhiteSpace();
  }

  getScrollH(): number {
    return this.inner.scrollLeft;
  }

  getMaxScrollH(): number {
    return this.inner.scrollWidth - this.inner.clientWidth;
  }

  setScrollH(x: number): void {
    this.inner.scrollLeft = x;
  }

  /** The first line in sight, from 1. */
  getScrollV(): int {
    // A scroll position in whole pixels of the screen may lie just above its line.
    return Math.floor(this.inner.scrollTop / this.pageLineHeight + 0.05) + 1;
  }

  getMaxScrollV(): int {
    const { scrollHeight, clientHeight } = this.inner;
    return 1 + Math.floor(Math.ceil(scrollHeight - clientHeight) / this.pageLineHeight);
  }

  setScrollV(line: int): void {
    this.inner.scrollTop = (line - 1) * this.pageLineHeight;
  }

  setSelectable(enabled: boolean): void {
    const { style } = this.inner;
    style.userSelect = style.webkitUserSelect = enabled ? 'text' : 'none';
  }

  /** Only a text that can be edited has limits and a selection. */
  setMaxChars(count: int): void {}
  setRestrict(restrict: string | null): void {}
  setSelection(begin: int, end: int): void {}

  getSelectionBegin(): int {
    return 0;
  }

  getSelectionEnd(): int {
    return 0;
  }

  isFocused(): boolean {
    return document.activeElement === this.inner;
  }

  setFocus(focused: boolean): void {
    if (focused) this.inner.focus({ preventScroll: true });
    else this.inner.blur();
  }

  private get pageLineHeight(): number {
    return this.lineHeight / pixelRatio();
  }

  private updateWhiteSpace(): void {
    this.inner.style.whiteSpace = !this.multiline ? 'nowrap' : this.wordWrap ? 'pre-line' : 'pre';
  }

  protected updateSize(): void {
    const ratio = pixelRatio();
    const shift = this.SCROLL_SHIFT;
    const size = { width: `${this.width / ratio + shift}px`, height: `${this.height / ratio + shift}px` };
    Object.assign(this.body.style, size);
    Object.assign(this.inner.style, size, { left: `${shift}px`, top: `${shift}px` });
  }

  /** Moves the text, which lies inside the outer element by the width of a scroll bar, back to its place. */
  private updateMargins(): void {
    const [a, b, c, d] = this.matrix as [number, number, number, number];
    const shift = this.SCROLL_SHIFT;
    Object.assign(this.body.style, { marginLeft: `${-(a + c) * shift}px`, marginTop: `${-(b + d) * shift}px` });
  }
}
