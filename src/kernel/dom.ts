/** The page's own types whose names the runtime uses for its classes. */
export type DomEvent = globalThis.Event;
export type DomMouseEvent = globalThis.MouseEvent;
export type DomTouchEvent = globalThis.TouchEvent;
export type DomKeyboardEvent = globalThis.KeyboardEvent;
