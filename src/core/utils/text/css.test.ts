/*
 * Checks the style sheet parser with a single table: a text goes in, and the complete list of
 * items must come out. The rows go from plain rules to comments, grouping rules, unclosed blocks
 * and statements.
 */
import { expect, test } from 'vitest';
import { parse } from './css';

const declaration = (key: string, value: string) => ({ key, value });

test.each([
  ['a { color: red; }', [{ selector: 'a', rules: [declaration('color', 'red')] }]],
  [
    'p{font-family: "Times; {New}" ; margin :\n 1px\n 2px}',
    [{ selector: 'p', rules: [declaration('font-family', '"Times; {New}"'), declaration('margin', '1px 2px')] }],
  ],
  [
    '/* "one" */ a /* two */, b { /* x: y; */ k: 1:2; color: ; bold }',
    [
      {
        selector: 'a , b',
        comments: '/* "one" */',
        rules: [declaration('k', '1:2'), { key: '', value: 'bold', defective: true }],
      },
    ],
  ],
  [
    '@media screen { a { b: c } } @font-face { src: url("a.ttf") }',
    [
      { selector: '@media screen', type: 'media', children: [{ selector: 'a', rules: [declaration('b', 'c')] }] },
      { selector: '@font-face', type: 'font-face', rules: [declaration('src', 'url("a.ttf")')] },
    ],
  ],
  ['@page { margin: 1cm }', [{ selector: '@page', type: 'page', children: [] }]],
  ['a { b { c: d } }', [{ selector: 'a', rules: [{ key: '', value: 'b { c: d }', defective: true }] }]],
  ['a { b { c: d }', [{ selector: 'a { b', rules: [declaration('c', 'd')] }]],
  [
    'a { b: c } @import "x;y.css"; @charset "utf-8"; rest',
    [
      { selector: '@charset', type: 'charset', styles: '@charset "utf-8";' },
      { selector: '@imports', type: 'imports', styles: '@import "x;y.css";' },
      { selector: 'a', rules: [declaration('b', 'c')] },
    ],
  ],
  // What looks like our own markers is text.
  [
    'a { b: "\x000.\x00" } /* */b5"s" { c: d }',
    [
      { selector: 'a', rules: [declaration('b', '"0."')] },
      { selector: 'b5"s"', comments: '/* */', rules: [declaration('c', 'd')] },
    ],
  ],
])('reads %j', (text, items) => expect(parse(text)).toEqual(items));
