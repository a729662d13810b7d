import type { DomKeyboardEvent, DomMouseEvent, DomTouchEvent } from '../../kernel/dom';
import { DisplayObjectInternal } from '../DisplayObjectInternal';
import type { Stage } from '../Stage';
import { neighbours, type NativeKeyboardEvent } from './neighbours';
import type { PagePointer } from './PagePointer';

/**
 * Takes the page's pointer, touch and key events for the stage. What begins on the canvas may end anywhere in the window.
 * Nothing is ever taken back: the stage lives as long as the page.
 */
export function listenToInput(stage: Stage, canvas: HTMLCanvasElement): void {
  const { __mouse: mouse, __touch: touch, __keys: keys } = stage;
  // Browsers take touches and wheels on the whole window for scrolling unless told that they may be prevented.
  const preventable = { passive: false };
  const listen = (target: EventTarget, types: string, handle: (page: any) => void): void => {
    for (const type of types.split(' '))
      target.addEventListener(
        type,
        page => {
          DisplayObjectInternal.__setPublicScope(1);
          handle(page);
        },
        preventable,
      );
  };

  const onTouch = (page: DomTouchEvent): void => touch.handle(page);
  listen(canvas, 'touchstart', onTouch);
  listen(window, 'touchmove touchend touchcancel', onTouch);

  // After a touch, browsers send mouse events that repeat it.
  const onMouse = (page: DomMouseEvent): void => {
    if (!touch.isTouched) mouse.handle(page);
  };
  listen(canvas, 'mousedown mouseleave', onMouse);
  listen(window, 'mousemove mouseup', onMouse);

  const onOther = (page: PagePointer): void => void mouse.handle(page);
  listen(canvas, 'contextmenu', onOther);
  const wheel = ['wheel', 'mousewheel'].find(type => `on${type}` in document) ?? 'MozMousePixelScroll';
  listen(document, wheel, onOther);

  listen(document, 'keydown keyup', (page: DomKeyboardEvent) => keys.handle(page));
  listen(document, 'keyup', (page: DomKeyboardEvent) => keys.handleCommand(page));
  const keyboard = (stage.__nativeKeboardInstance = neighbours.NativeKeyboard?.getInstance() ?? null);
  for (const type of ['keydown', 'textinput'])
    keyboard?.addEventListener(type, (event: NativeKeyboardEvent) => keys.handleNative(event));
}
