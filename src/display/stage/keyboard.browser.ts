/*
 * Sends keys and mouse events to a page with a stage and checks where the focus goes, who hears of
 * a key, and when the stage leaves the input to the rest of the page. The on-screen keyboard and
 * the text field are simple classes registered under the names by which the stage looks them up.
 * The tests share one stage with card `a` from x 0 to 100, card `b` from 150 to 250, and an input
 * of the page beside them at 500. Events are written to one log, which `taken` reads and empties.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { userEvent } from 'vitest/browser';
import { Event } from '../../events/Event';
import { EventDispatcher } from '../../events/EventDispatcher';
import type { FocusEvent } from '../../events/input/FocusEvent';
import type { KeyboardEvent } from '../../events/input/KeyboardEvent';
import { register } from '../../kernel/class';
import { debugFlags } from '../../render2d/debugFlags';
import { InteractiveObject } from '../InteractiveObject';
import { Sprite } from '../Sprite';
import { listen, mouse, openStage } from '../testing/page';
import { box, picture } from '../testing/tree';

/** Stands in for the hidden input that brings up a phone's keyboard. */
class FakeKeyboard extends EventDispatcher {
  isOn = false;
  /**
   * Being shown and having the page's focus are one and the same here, so a test can read `isOn`
   * for both.
   */
  isFocused = (): boolean => this.isOn;
  show = (): void => void (this.isOn = true);
  hide = (): void => void (this.isOn = false);
  __updateTransform(): void {}
}
const keyboard = new FakeKeyboard();
// Whoever asks gets this one instance, so the tests can send events from it and see whether it has
// been shown.
register({ getInstance: () => keyboard }, 'flash.__native.text::NativeKeyboard');

/** Stands in for text fields. */
class TextField extends InteractiveObject {
  _type = 'input';
  override __dispatchInteractive(event: Event): boolean {
    // Clipboard commands come through this method, while the focus and key events of the tests
    // don't, so only commands are written down. `log` is declared further down, which works
    // because it isn't read before the first event.
    log.push(`command ${event.type}`);
    return super.__dispatchInteractive(event);
  }
}
register(TextField, 'flash.text::TextField');

const { stage, canvas, frame } = openStage();
const log: string[] = [];
const taken = (): string[] => log.splice(0);
let a: Sprite;
let b: Sprite;
let outside: HTMLInputElement;

beforeEach(() => {
  const card = (name: string, x: number): Sprite => Object.assign(box(new Sprite(), picture(100, 100)), { name, x });
  a = card('a', 0);
  b = card('b', 150);
  box(stage, a, b);
  outside = document.createElement('input');
  outside.style.cssText = 'position: absolute; left: 500px';
  document.body.append(outside);
  frame();
});
afterEach(() => {
  stage.focus = null;
  stage.removeEventListeners();
  stage.removeChildren();
  outside.remove();
  keyboard.isOn = false;
  // A test may have ended with the mouse on the page's own input, where the stage ignores mouse
  // and keys. This brings the player back to the stage. The log is emptied last, since the steps
  // before may still write to it.
  mouse(canvas, 'mouseover', 10, 10);
  log.length = 0;
});

function key(type: string, code: number, more: KeyboardEventInit = {}): boolean {
  // The event has to bubble to get from the body to listeners above it, and has to be cancelable,
  // else `defaultPrevented` would stay false whatever the stage did.
  const event = new window.KeyboardEvent(type, { keyCode: code, bubbles: true, cancelable: true, ...more });
  document.body.dispatchEvent(event);
  return event.defaultPrevented;
}
const click = (x: number, y: number): void => {
  mouse(canvas, 'mousedown', x, y);
  mouse(canvas, 'mouseup', x, y);
};

test('a press moves the focus, on the background away', () => {
  listen(log, 'mouseFocusChange focusIn focusOut', a, b, stage);
  a.addEventListener('focusOut', ({ relatedObject }: FocusEvent) => log.push(`to ${relatedObject?.name}`));
  click(10, 10);
  click(10, 10);
  // Nobody had the focus, so the stage is asked about the change. The second click finds the focus
  // on `a` already and sends nothing.
  expect(taken()).toEqual(['mouseFocusChange stage', 'focusIn a']);
  click(160, 10);
  expect(taken()).toEqual(['mouseFocusChange a', 'focusOut a', 'to b', 'focusIn b']);
  // Both cards are 100 high, so at y 250 only the background is hit.
  click(10, 250);
  expect(taken()).toEqual(['mouseFocusChange b', 'focusOut b']);
  expect(stage.focus).toBe(null);
});

test('a listener that moves the focus on has the last word', () => {
  const changes = vi.spyOn(InteractiveObject.prototype, '__focusChanged');
  stage.focus = a;
  listen(log, 'focusIn focusOut', a, b, stage);
  a.addEventListener('focusOut', () => (stage.focus = stage));
  stage.focus = b;
  // The listener runs while the focus is on its way from `a` to `b`. Its own change is carried out
  // in full inside, so `b` hears that it has lost the focus, and the outer change then sends no
  // `focusIn` to `b`.
  expect(taken()).toEqual(['focusOut a', 'focusOut b', 'focusIn stage']);
  expect(changes.mock.calls).toEqual([[true], [false], [true], [false]]);
});

test('keys go to the focus, else to the stage', () => {
  const seen: unknown[] = [];
  listen(log, 'keyDown keyUp', a, stage);
  stage.addEventListener('keyDown', ({ keyCode, charCode, shiftKey }: KeyboardEvent) => {
    seen.push([keyCode, charCode, shiftKey]);
  });
  key('keydown', 65, { key: 'A', shiftKey: true });
  key('keyup', 65, { key: 'A' });
  expect(taken()).toEqual(['keyDown stage', 'keyUp stage']);
  stage.focus = a;
  key('keydown', 13, { key: 'Enter' });
  // The stage's own listener sees this key as well, because the event bubbles, but the log names
  // only the target. Enter has the character code 13 although its `key` is a word.
  expect(taken()).toEqual(['keyDown a']);
  expect(seen).toEqual([
    [65, 65, true],
    [13, 13, false],
  ]);
});

test('an object that leaves the stage takes the focus along only until the next key or frame', () => {
  // The on-screen keyboard is shown only in a page that has the focus, which a test page may lack.
  vi.spyOn(document, 'hasFocus').mockReturnValue(true);
  listen(log, 'focusOut textInput keyDown', a, stage);
  stage.focus = a;
  frame();
  stage.removeChild(a);
  keyboard.dispatchEvent(Object.assign(new Event('textinput'), { _text: 'b' }));
  // The text comes before the next frame, when `a` is already off the stage, and so goes to the
  // stage. The frame after it clears the focus and hides the keyboard.
  expect(taken()).toEqual(['focusOut a', 'textInput stage']);
  frame();
  expect([stage.focus, keyboard.isOn]).toEqual([null, false]);
});

test.each([
  [37, null, true],
  [32, null, true],
  [65, null, false],
  [32, new TextField(), false],
])('key %i with the focus on %s scrolls nothing: %s', (code, focus, isPrevented) => {
  if (focus) stage.addChild(focus);
  stage.focus = focus;
  // True means that the stage has kept the key from the page. Key 32 is kept with no focus, but
  // left alone when a text field has it, as the field needs it for writing.
  expect(key('keydown', code)).toBe(isPrevented);
  // Those that the player types into a field of the page stay there.
  outside.focus();
  expect(key('keydown', code)).toBe(false);
});

test('clipboard commands reach a text field when the key comes up', () => {
  stage.focus = stage.addChild(new TextField()) as TextField;
  key('keyup', 86, { ctrlKey: true });
  key('keyup', 65, { metaKey: true });
  key('keyup', 67);
  expect(taken()).toEqual(['command paste', 'command selectAll']);
  key('keydown', 17, { ctrlKey: true });
  key('keydown', 67, { ctrlKey: true });
  // The modifier comes up before the letter, so the last event no longer carries `ctrlKey`. The
  // command still arrives, because the key was pressed together with it.
  key('keyup', 17);
  key('keyup', 67);
  expect(taken()).toEqual(['command copy']);
});

test('the on-screen keyboard shows while the focus wants text, and its keys and texts arrive', () => {
  vi.spyOn(document, 'hasFocus').mockReturnValue(true);
  a.addEventListener('textInput', ({ text }) => log.push(`text ${text}`));
  stage.focus = a;
  frame();
  expect(keyboard.isOn).toBe(true);
  listen(log, 'keyDown keyUp', a);
  key('keydown', 65);
  key('keyup', 65);
  // While the on-screen keyboard is shown, a key pressed in the page itself isn't delivered; its
  // coming up is. The presses come from the keyboard's own events, with the page's event in
  // `_base`.
  expect(taken()).toEqual(['keyUp a']);
  const page = new window.KeyboardEvent('keydown', { keyCode: 66 });
  keyboard.dispatchEvent(Object.assign(new Event('keydown'), { _base: page }));
  keyboard.dispatchEvent(Object.assign(new Event('textinput'), { _text: 'b' }));
  expect(taken()).toEqual(['keyDown a', 'text b']);
  stage.focus = b;
  frame();
  expect(keyboard.isOn).toBe(false);
});

test('who only listens for keys needs no on-screen keyboard: it would lie over the game, or take its letters', () => {
  vi.spyOn(document, 'hasFocus').mockReturnValue(true);
  listen(log, 'keyDown', a);
  stage.focus = a;
  frame();
  expect(keyboard.isOn).toBe(false);
  key('keydown', 65);
  expect(taken()).toEqual(['keyDown a']);
});

test('while the player is busy elsewhere in the page, the stage leaves mouse and keys alone', () => {
  listen(log, 'mouseMove keyDown', a, stage);
  const act = (): string[] => {
    // The listeners are on the window, and the two positions differ, so each call is a real move
    // over `a`.
    mouse(window, 'mousemove', 20, 20);
    mouse(window, 'mousemove', 10, 10);
    key('keydown', 65);
    return taken();
  };
  mouse(outside, 'mouseover', 510, 10);
  mouse(outside, 'mousedown', 510, 10);
  expect([act(), stage.__isMouseDisabled(), stage.__isKeyboardDisabled()]).toEqual([[], true, true]);
  // Coming back over the canvas is enough, no press is needed.
  mouse(canvas, 'mouseover', 10, 10);
  expect(act()).toEqual(['mouseMove a', 'mouseMove a', 'keyDown stage']);
});

test('a press on the stage takes the focus from a control of the page', () => {
  outside.focus();
  click(10, 10);
  expect(document.activeElement).toBe(document.body);
});

test('the keys come back from an ad that was pressed, when its frame is gone', async () => {
  const ad = document.createElement('iframe');
  document.body.append(ad);
  // A real click, since events made by a script don't give a page the focus.
  await userEvent.click(canvas);
  ad.contentWindow!.focus();
  await expect.poll(() => document.activeElement).toBe(ad);
  ad.remove();
  // With its frame gone the focus belongs to no document at first. The page gets it back by itself
  // a little later, hence the poll.
  expect(document.hasFocus()).toBe(false);
  await expect.poll(() => document.hasFocus()).toBe(true);
  listen(log, 'keyDown', stage);
  await userEvent.keyboard('a');
  expect(taken()).toEqual(['keyDown stage']);
});

test('while the picture is being examined, all keys are for that', () => {
  listen(log, 'keyDown keyUp', stage);
  debugFlags.renderDebug = debugFlags.renderDraw = true;
  const before = debugFlags.renderDrawCnt;
  key('keydown', 39);
  key('keyup', 39);
  // Where the hidden input has the page's focus, keys come from there.
  keyboard.dispatchEvent(
    Object.assign(new Event('keydown'), { _base: new window.KeyboardEvent('keydown', { keyCode: 39 }) }),
  );
  debugFlags.renderDebug = debugFlags.renderDraw = false;
  // One count for the key from the page and one for that from the hidden input. The `keyup` counts
  // nothing, and no listener hears of the three.
  expect([taken(), debugFlags.renderDrawCnt - before]).toEqual([[], 2]);
});
