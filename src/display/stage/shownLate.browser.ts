/*
 * Opens a stage while the frame around its page is hidden, and checks that it is not at a
 * standstill once its canvas has been observed.
 */
import { expect, onTestFinished, test } from 'vitest';
import { openStage } from '../testing/page';

test('a game begins in a frame that its page shows only when it is ready', async () => {
  const { style } = window.frameElement as HTMLElement;
  const { cssText } = style;
  onTestFinished(() => void (style.cssText = cssText));
  style.display = 'none';
  const { stage, canvas } = openStage();
  // The stage has looked before.
  await new Promise(resolve => new IntersectionObserver(resolve).observe(canvas));
  expect(stage.__standstill.isOn).toBe(false);
});
