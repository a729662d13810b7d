/*
 * Checks the map against plain sets over thousands of random steps. Each new map is stored beside
 * the set it should equal. The comparison waits until the end, so a step that altered an older map
 * would show.
 */
import { expect, test } from 'vitest';
import { Random } from '../../core/utils/Random';
import { DepthMap } from './DepthMap';
import { FrameObject } from './FrameObject';

const at = (depth: uint): FrameObject => Object.assign(new FrameObject(), { depth });

test('maps stay as they were, whatever others are made of them', () => {
  Random.seed(3);
  const steps: [DepthMap, Set<uint>][] = [[DepthMap.empty, new Set()]];
  for (let i = 0; i < 3000; i++) {
    // Two times in three the newest map goes on; otherwise any earlier one does, so that several
    // maps branch from the same nodes.
    const [map, expected] = steps[Random.value(3) ? steps.length - 1 : Random.value(steps.length)]!;
    // Near ones, and those that need another level.
    const depth = Random.value([4, 16, 17, 300, 5000, 0x10000][Random.value(6)]!);
    const next = new Set(expected);
    if (Random.value(3)) steps.push([map.with(at(depth)), next.add(depth)]);
    else if (next.delete(depth) || Random.value(2)) steps.push([map.without(depth), next]);
  }
  for (const [map, expected] of steps) {
    const depths = [...expected].sort((a, b) => a - b);
    expect(map.toArray().map(({ depth }) => depth)).toEqual(depths);
    expect(map.size).toBe(depths.length);
    const depth = Random.value(0x10000);
    expect(map.get(depth)?.depth).toBe(expected.has(depth) ? depth : undefined);
    expect(map.from(depth)?.depth).toBe(depths.find(other => other >= depth));
    if (depths.length) expect(map.get(depths[Random.value(depths.length)]!)).toBeDefined();
  }
});
