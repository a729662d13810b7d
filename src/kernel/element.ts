import type { DomEvent } from './dom';

export type Style = Partial<CSSStyleDeclaration>;

/** An element of the page with its style and what is in it. */
export function element(style: Style, ...children: (Node | string)[]): HTMLElement {
  const made = document.createElement('div');
  Object.assign(made.style, style);
  made.append(...children);
  return made;
}

/** A colour of the settings: a number is 0xRRGGBB. */
export const cssColor = (color: string | number): string =>
  typeof color === 'number' ? `#${color.toString(16).padStart(6, '0')}` : color;

/** Takes events away from the page below: it neither reacts to them nor hears of them. */
export function keep(event: DomEvent): void {
  event.preventDefault();
  event.stopPropagation();
}

/** Listens for several types of events, any of which may be prevented. */
export function listen(target: EventTarget, types: string, handle: (event: any) => void): void {
  for (const type of types.split(' ')) target.addEventListener(type, handle, { passive: false });
}
