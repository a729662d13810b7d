/*
 * Checks in a real browser which form navigateToURL would submit. The form's submit is replaced by
 * a function that records the form in `sent`, so the page stays where it is, and each test
 * compares that list with what it expects.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { navigateToURL } from './navigateToURL';
import { URLRequest } from './URLRequest';

/** What the page would have sent. */
let sent: { method: string; action: string | null; target: string; fields: string[] }[];
beforeEach(() => {
  sent = [];
  // The form has to be read during the call, since it is taken off the page right after. The
  // action comes from the attribute because the property would give the resolved address.
  vi.spyOn(HTMLFormElement.prototype, 'submit').mockImplementation(function (this: HTMLFormElement) {
    const fields = Array.from(this.querySelectorAll('input'), ({ name, value }) => `${name}=${value}`);
    sent.push({ method: this.method, action: this.getAttribute('action'), target: this.target, fields });
  });
});
// Runs after every test, so each also proves that no form stays behind on the page.
afterEach(() => expect(document.querySelector('form')).toBeNull());

const request = (url: string, rest: Partial<URLRequest> = {}) => Object.assign(new URLRequest(url), rest);

// A row has a title, the request, and then method, action, target and the fields in their order.
// With GET the query's fields follow those of the data, hence "y=2" before "x=1"; with POST the
// query stays in the address alone.
test.each([
  ['an address', request('help.html'), ['get', 'help.html', '_blank']],
  [
    'a query',
    request('https://a.example/?x=1', { data: { y: 2 } }),
    ['get', 'https://a.example/?x=1', '_blank', 'y=2', 'x=1'],
  ],
  [
    'a form',
    request('https://a.example/?x=1', { method: 'post', data: { n: [1, 2] } }),
    ['post', 'https://a.example/?x=1', '_blank', 'n=1,2'],
  ],
  ['a place on a page', request('a.html?x=1#top'), ['get', 'a.html?x=1#top', '_blank', 'x=1']],
  [
    'what forms have names for',
    request('a.html', { data: { append: 1, submit: 2, remove: 3 } }),
    ['get', 'a.html', '_blank', 'append=1', 'submit=2', 'remove=3'],
  ],
  ['a method that forms lack', request('a.html', { method: 'delete' }), ['get', 'a.html', '_blank']],
  ['text as data', request('a.html', { data: 'abc' }), ['get', 'a.html', '_blank']],
])('%s is sent as a form', (_, asked, [method, action, target, ...fields]) => {
  // An empty window name counts as none, so "_blank" is expected in all rows.
  navigateToURL(asked, '');
  expect(sent).toEqual([{ method, action, target, fields }]);
});

test('a window can be named; without a request nothing happens', () => {
  navigateToURL(null);
  navigateToURL(request('a.html'), '_self');
  expect(sent.map(({ target }) => target)).toEqual(['_self']);
});

// Blanks before the scheme, a tab within it and capitals make no difference, as the address is
// parsed before its scheme is compared.
test.each(['javascript:alert(1)', ' java\tscript:alert(1)', 'VBScript:x', 'data:text/html,x'])(
  '%s is not opened',
  url => {
    // Refusals are logged, and this keeps them out of the output of the tests.
    vi.spyOn(console, 'warn').mockReturnValue();
    navigateToURL(request(url));
    expect(sent).toEqual([]);
  },
);
