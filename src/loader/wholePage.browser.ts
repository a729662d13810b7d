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
