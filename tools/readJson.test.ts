import { readFileSync } from 'node:fs';
import { expect, test } from 'vitest';
import { readJson } from './readJson.ts';

test('JSON is read as always, also behind a byte order mark', () => {
  const text = readFileSync(new URL('../package.json', import.meta.url), 'utf8');
  expect(readJson(`\ufeff${text}`)).toEqual(JSON.parse(text));
  const values = '[-1.5e3, true, null, "a\\"\\u00e4,]", [], {}, [{ "": [1] }]]';
  expect(readJson(values)).toEqual(JSON.parse(values));
});

test.each([
  ['{\n  "a": 1\n  "b": 2\n}', 'Line 3, column 3: "b" stands in place of "," or "}"'],
  ['{ "a": 1, }', 'Line 1, column 9: , stands in place of "}"'],
  ['{ a: 1 }', 'Line 1, column 3: a stands in place of a name in double quotes'],
  ['{ "a" 1 }', 'Line 1, column 7: 1 stands in place of ":"'],
  ['{ "a": { "b": yes } }', 'Line 1, column 15: yes stands in place of a value'],
  ['{ "a": "b }', 'Line 1, column 8: " stands in place of a value'],
  ['{ "a": [1,', 'Line 1, column 11: the end stands in place of a value'],
  ['{} }', 'Line 1, column 4: } stands in place of the end'],
  ['{\n  "ads": {},\n  "ads": {}\n}', 'Line 3, column 3: "ads" stands in place of another name: it was there before'],
])('a mistake is told with its place: %j', (text, mistake) => {
  expect(() => readJson(text)).toThrow(new Error(mistake));
});
