import { beforeAll, expect, test } from 'vitest';
import { codecReady } from '../../kernel/codec/start';
import { openGame } from '../testing/openGame';
import type { PopDamageText } from './PopDamageText';

beforeAll(codecReady);

test('texts that rise together can all be read, and a group says a word once', () => {
  const { mGF } = openGame();
  const { effectMgr, contEFFECT } = mGF;
  const shown = (): unknown[] =>
    Array.from({ length: contEFFECT.numChildren }, (_, i) => {
      const { val, x, y } = contEFFECT.getChildAt(i) as PopDamageText;
      return [val.text, x, y];
    });
  effectMgr.setHitText(100.7, 300, '-5');
  effectMgr.setHitCritText(110, 305, '-20');
  effectMgr.setHitText(105, 295, '-5');
  effectMgr.setHitText(200, 300, '-7');
  for (const x of [400, 420, 470, 600]) effectMgr.setHitEffectText(x, 300, 'regen');
  effectMgr.setHitEffectText(410, 300, 'haste');
  expect(shown()).toEqual([
    ['-5', 100, 300],
    ['-20', 110, 281],
    ['-5', 105, 262],
    ['-7', 200, 300],
    ['regen', 400, 300],
    ['regen', 600, 300],
    ['haste', 410, 281],
  ]);
});
