import type { Page } from 'playwright';

/** What a page finds when its tab, or the browser, is out of sight. */
export const hidePage = (page: Page, isHidden: boolean): Promise<unknown> =>
  page.evaluate(value => Object.defineProperty(document, 'hidden', { configurable: true, value }), isHidden);
