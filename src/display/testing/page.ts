/** Helpers for browser tests of the stage: a stage on the test's page, and hands for its mouse, touches and keys. */
import type { Class } from '../../kernel/class';
import type { DomMouseEvent, DomTouchEvent } from '../../kernel/dom';
import type { StageParams } from '../../kernel/project';
import '../../render2d/WebGLContext2D';
import '../cache/bitmapCache';
import '../cache/contentCache';
import type { DisplayObject } from '../DisplayObject';
import { Sprite } from '../Sprite';
import { Stage } from '../Stage';

export interface TestPage {
  stage: Stage;
  parent: HTMLElement;
  canvas: HTMLCanvasElement;
  /** Runs an animation frame in which a frame of the movie is due. */
  frame: () => void;
}

/** A page has one stage, so each test file opens one. Its frames run when the test says so. */
export function openStage(params: StageParams = {}, documentClass: Class<DisplayObject> = Sprite): TestPage {
  const parent = document.createElement('div');
  parent.style.cssText = 'position: absolute; left: 0; top: 0; width: 400px; height: 300px';
  document.body.append(parent);
  const stage = new Stage(documentClass, 400, 300, null, { parent, autoSize: 300, ...params });
  stage.__stop();
  let now = performance.now();
  return {
    stage,
    parent,
    canvas: stage.__canvas,
    frame: () => stage.__frames.run((now += 1000)),
  };
}

/** Which buttons the mouse's events have told to be down, by their numbers. */
const held = new Set<int>();

/** Sends a mouse event where the page would. */
export function mouse(
  target: EventTarget,
  type: string,
  x: number,
  y: number,
  more: MouseEventInit = {},
): DomMouseEvent {
  const { button = 0 } = more;
  if (type === 'mousedown') held.add(button);
  if (type === 'mouseup') held.delete(button);
  const buttons = [...held].reduce((sum, number) => sum + [1, 4, 2][number]!, 0);
  const place = { clientX: x, clientY: y };
  const event = new window.MouseEvent(type, { bubbles: true, cancelable: true, buttons, ...place, ...more });
  target.dispatchEvent(event);
  return event;
}

/** The fingers on the screen, by their identifiers. */
const touching = new Map<number, Touch>();

/** Sends a touch event; each finger is its identifier and place. */
export function touch(
  target: EventTarget,
  type: string,
  ...fingers: [id: number, x: number, y: number][]
): DomTouchEvent {
  const changedTouches = fingers.map(
    ([identifier, x, y]) => new Touch({ identifier, target, clientX: x, clientY: y, pageX: x, pageY: y }),
  );
  for (const finger of changedTouches)
    if (type === 'touchstart' || type === 'touchmove') touching.set(finger.identifier, finger);
    else touching.delete(finger.identifier);
  const touches = [...touching.values()];
  const event = new window.TouchEvent(type, { bubbles: true, cancelable: true, touches, changedTouches });
  target.dispatchEvent(event);
  return event;
}

/** Writes down the events that objects get, as "type name" in the order of arrival. */
export function listen(log: string[], types: string, ...targets: DisplayObject[]): void {
  for (const target of targets)
    for (const type of types.split(' '))
      target.addEventListener(type, event => event.eventPhase === 2 && log.push(`${type} ${target.name ?? 'stage'}`));
}
