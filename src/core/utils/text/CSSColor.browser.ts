/*
 * Checks colour names against the styles that a real page computes.
 */
import { expect, test } from 'vitest';
import { CSSColor } from './CSSColor';

test('the page knows colour names; an unknown one is black, whatever was asked before', () => {
  // The unknown name follows orange, so a leftover style would show.
  const names = ['orange', 'no such colour', '#0f0', 'transparent'];
  expect(names.map(name => CSSColor.keywordToHex(name))).toEqual([0xffa500, 0, 0x00ff00, 0]);
});
