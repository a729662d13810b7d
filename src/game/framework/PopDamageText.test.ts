import { beforeAll, expect, test } from 'vitest';
import type { GlowFilter } from '../../filters/GlowFilter';
import { WGL20FilterManager } from '../../filters/WFilterManager';
import { codecReady } from '../../kernel/codec/start';
import { current } from '../../kernel/current';
import { openGame } from '../testing/openGame';
import type { PopDamageText } from './PopDamageText';
// Without its class the movie's texts have no edge.
import '../../filters/GlowFilter';

beforeAll(codecReady);

const brightness = (color: uint): int => (color >> 16) + ((color >> 8) & 255) + (color & 255);

test('what the foes lose is light in a dark edge, and what the own side loses is dark in a light one', () => {
  const { effectMgr, contEFFECT } = openGame().mGF;
  Object.assign(current.context!, { filterManager: new WGL20FilterManager() });
  for (const isLoss of [false, true]) {
    effectMgr.setHitText(300, 200, '-437', isLoss);
    effectMgr.setHitCritText(500, 200, '-437', isLoss);
  }
  const contrasts = Array.from({ length: 4 }, (_, i) => {
    const { val } = contEFFECT.getChildAt(i) as PopDamageText;
    const [edge] = val.filters as GlowFilter[];
    return brightness(val.getTextFormat().color as uint) - brightness(edge!.color);
  });
  expect(contrasts.map(contrast => Math.abs(contrast) > 300 && Math.sign(contrast))).toEqual([1, 1, -1, -1]);
});
