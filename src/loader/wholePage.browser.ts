import { afterEach, expect, test, vi } from 'vitest';
import './wholePage';

const { body, documentElement: root } = document;
const isAway = (): boolean => root.scrollTop + body.scrollTop > 0;

afterEach(() => body.replaceChildren());

test.each([
  ['button', 'margin-top:3000px'],
  ['button', 'position:absolute;top:3000px'],
  ['input', 'margin-top:3000px'],
  ['input', 'position:absolute;top:3000px'],
])(
  'the game stays in sight while a %s below the page has the focus, unless somebody writes there: %s',
  async (name, css) => {
    const element = document.createElement(name);
    element.style.cssText = css;
    body.append(element);
    const scrolled = new Promise(resolve => window.addEventListener('scroll', resolve, { capture: true, once: true }));
    element.focus();
    expect(isAway()).toBe(true);
    await scrolled;
    expect(isAway()).toBe(name === 'input');
    element.blur();
    await vi.waitUntil(() => !isAway());
  },
);

test("it does so too when a phone's keyboard comes up for a text of the game's own", async () => {
  const area = document.createElement('textarea');
  area.style.cssText = 'display:block;margin-top:3000px;transform:scale(0)';
  body.append(area);
  area.focus();
  for (const element of [root, body]) element.scrollTop = 300;
  expect(isAway()).toBe(true);
  await vi.waitUntil(() => !isAway());
  expect(document.activeElement).toBe(area);
});

test("the browser's menu opens only where somebody writes", () => {
  const press = (element: Element): boolean => {
    body.append(element);
    return element.dispatchEvent(new MouseEvent('contextmenu', { bubbles: true, cancelable: true }));
  };
  expect(['svg', 'input'].map(name => press(document.createElement(name)))).toEqual([false, true]);
});
