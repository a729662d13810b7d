/** Helpers for browser tests of what the host services lay over the stage. */
import { page } from 'vitest/browser';
import { expectPicture, pixelsOf } from '../../../testing/picture';
import type { Overlay } from '../Overlay';

/** An element in the place of the stage, 640 × 360, with an overlay in it. */
export function stageWith({ body }: Pick<Overlay, 'body'>): HTMLElement {
  const stage = document.createElement('div');
  stage.style.cssText = 'position: absolute; left: 0; top: 0; width: 640px; height: 360px; background: #5a8f69';
  stage.append(body);
  document.body.append(stage);
  return stage;
}

/** Compares what the browser shows of an element. Texts differ with the fonts of a machine, so some pixels may. */
export async function expectView(element: HTMLElement, name: string, mayDiffer: number): Promise<void> {
  const image = new Image();
  image.src = `data:image/png;base64,${await page.elementLocator(element).screenshot({ save: false })}`;
  await image.decode();
  const canvas = Object.assign(document.createElement('canvas'), { width: image.width, height: image.height });
  canvas.getContext('2d')!.drawImage(image, 0, 0);
  await expectPicture(pixelsOf(canvas), `src/app/host/pictures/${name}`, { mayDiffer, channel: 16 });
}

/** Sends an event with one finger, or with the mouse. */
export function send(target: EventTarget, type: string, button: int = 0): boolean {
  const common = { bubbles: type !== 'mouseenter' && type !== 'mouseleave', cancelable: true };
  const event = type.startsWith('touch')
    ? new window.TouchEvent(type, { ...common, changedTouches: [new Touch({ identifier: 1, target })] })
    : new window.MouseEvent(type, { ...common, button });
  return target.dispatchEvent(event);
}
