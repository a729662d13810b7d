import { closure } from '../../kernel/class';
import { device } from '../../kernel/device';
import type { DomEvent, DomKeyboardEvent, DomMouseEvent } from '../../kernel/dom';
import { pixelRatio } from '../../kernel/pixelRatio';
import { element, keep, listen } from '../../kernel/element';
import { Overlay } from './Overlay';

/** What the menu reads of a `flash.ui::ContextMenuItem`. */
export interface MenuItem {
  /** A tab sets what follows it to the right. */
  caption: string | null;
  enabled: boolean;
  visible: boolean;
  separatorBefore: boolean;
  click?(): void;
}

/** What stays free between the menu and the right and lower edges of its parent, in pixels of the device. */
const EDGE = 12;
const POSITION_PERIOD_MS = 100;
/** Where the menu opens at the press of a button, a click is over by then. */
const CLICK_MS = 400;

const releases = ['mouseup', 'touchend', 'touchcancel'];

const color = { text: '#000', disabled: '#8c8c8c', highlight: '#d3e3fd', line: '#d9d9d9', edge: '#c4c4c4' };

/** Captions may carry character references, but no markup. */
function decodeReferences(text: string): string {
  const decoder = document.createElement('textarea');
  return text.replace(/&#?\w+;?/g, reference => {
    decoder.innerHTML = reference;
    return decoder.value;
  });
}

/** The menu that a secondary click opens. */
export class ContextMenu extends Overlay {
  private parent: HTMLElement | null = null;
  private x: int = 0;
  private y: int = 0;
  /** The pixel ratio and the parent's size at the last positioning. */
  private placedFor = '';
  private timer = 0;
  private openedAt = 0;

  constructor() {
    super(128);
    Object.assign(this.body.style, {
      boxSizing: 'border-box',
      minWidth: '250px',
      padding: '5px 0',
      border: `1px solid ${color.edge}`,
      borderRadius: '6px',
      background: '#fff',
      boxShadow: '0 4px 16px rgba(0,0,0,0.28)',
      font: `9pt ${device.font}, Arial, sans-serif`,
      whiteSpace: 'nowrap',
      cursor: 'default',
    });
    listen(this.body, 'touchstart touchend touchcancel mousedown mousemove contextmenu', keep);
  }

  get opened(): boolean {
    return this.parent !== null;
  }

  /** Opens at a position in pixels of the device. Without items nothing opens. */
  open(parent: HTMLElement | null, items: readonly MenuItem[], x: number, y: number): void {
    this.close();
    if (!parent || !items.length) return;
    this.body.textContent = '';
    for (const item of items) this.addRow(item);
    parent.append(this.body);
    this.parent = parent;
    this.x = x | 0;
    this.y = y | 0;
    this.placedFor = '';
    this.position();
    this.timer = window.setInterval(() => this.position(), POSITION_PERIOD_MS);
    this.openedAt = performance.now();
    for (const type of releases) document.addEventListener(type, closure(this, '__released'));
    window.addEventListener('keydown', closure(this, '__keyPressed'), true);
  }

  close(): void {
    this.body.remove();
    this.parent = null;
    clearInterval(this.timer);
    for (const type of releases) document.removeEventListener(type, closure(this, '__released'));
    window.removeEventListener('keydown', closure(this, '__keyPressed'), true);
  }

  /** @internal */
  __released(event: DomEvent): void {
    if (!this.isOpeningClick(event) && !this.body.contains(event.target as Node)) this.close();
  }

  /** @internal The key is for the menu alone: the game hears nothing of it. */
  __keyPressed(event: DomKeyboardEvent): void {
    if (event.key !== 'Escape') return;
    keep(event);
    this.close();
  }

  /** Some systems open menus at the press: the release that follows at once chooses nothing and closes nothing. */
  private isOpeningClick(event: DomEvent): boolean {
    return (event as DomMouseEvent).button === 2 && performance.now() - this.openedAt < CLICK_MS;
  }

  private addRow(item: MenuItem): void {
    const visibility = item.visible ? '' : 'hidden';
    const canChoose = item.enabled && item.visible;
    const labels = (item.caption ?? '').split('\t').map(decodeReferences);
    const left = element({}, labels[0]!);
    const right = element({ marginLeft: '26px', color: color.disabled }, labels.length > 1 ? labels.pop()! : '');
    const row = element(
      {
        display: 'flex',
        justifyContent: 'space-between',
        padding: '4px 14px',
        color: item.enabled ? color.text : color.disabled,
        visibility,
      },
      left,
      right,
    );
    if (item.separatorBefore)
      this.body.append(element({ height: '1px', margin: '5px 0', background: color.line, visibility }));
    this.body.append(row);
    listen(row, `mouseenter mouseleave touchstart ${releases.join(' ')}`, (event: DomEvent) => {
      if (this.isOpeningClick(event)) return;
      keep(event);
      const isActive = canChoose && event.type !== 'mouseleave' && event.type !== 'touchcancel';
      row.style.background = isActive ? color.highlight : '';
      right.style.color = isActive ? color.text : color.disabled;
      if (!isActive || (event.type !== 'mouseup' && event.type !== 'touchend')) return;
      this.close();
      item.click?.();
    });
  }

  /** Follows the pixel ratio, which a zoom of the page changes, and the parent's size. */
  private position(): void {
    const ratio = pixelRatio();
    const { clientWidth, clientHeight } = this.parent!;
    const placedFor = `${ratio} ${clientWidth} ${clientHeight}`;
    if (placedFor === this.placedFor) return;
    this.placedFor = placedFor;
    const { offsetWidth, offsetHeight } = this.body;
    const left = Math.min(Math.max(this.x, 0), clientWidth * ratio - (offsetWidth + EDGE));
    const top = Math.min(Math.max(this.y, 0), clientHeight * ratio - (offsetHeight + EDGE));
    this.place(left / ratio, top / ratio, 1 / ratio, 1 / ratio);
  }
}
