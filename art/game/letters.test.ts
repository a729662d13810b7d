import { expect, test } from 'vitest';
import { checkLetters } from './letters';

const sources = import.meta.glob<string>('/src/game/**/*.ts', { query: '?raw', import: 'default', eager: true });

test('the texts in the tables and screens of the game have only letters of its fonts', () => {
  for (const [file, source] of Object.entries(sources))
    for (const [i, line] of source.split('\n').entries()) {
      const isShown = !/\.\w+\.ts$/.test(file) && !/^\s*(\/?\*|\/\/)/.test(line);
      if (isShown) checkLetters(`${file.slice(1)}, line ${i + 1}`, line.trim());
    }
});

test.each([
  ['It’s late.', "Write ' there."],
  ['Wait…', 'Write ... there.'],
  ['Zoë sleeps.', 'Write it with the letters of a keyboard'],
])('%s is refused with advice', (text, advice) => {
  expect(() => checkLetters('texts.txt, line 7', text)).toThrow(`texts.txt, line 7: "${text}" has `);
  expect(() => checkLetters('texts.txt, line 7', text)).toThrow(advice);
});
