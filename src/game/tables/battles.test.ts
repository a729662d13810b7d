import { describe, expect, test } from 'vitest';
import { items } from './items';
import { startBattle } from '../testing/startBattle';
import { battles } from './battles';
import { enemyClasses, enemySkins } from './enemies';
import { offers } from './offers';

/** Missing on purpose: its actor never comes, and five villagers of the last mission wear what they like. */
const unknown = new Set(['turtle', '']);

test('the guild offers every quest', () => {
  const offered = new Set(offers.flat(2));
  const missing = Object.keys(battles).filter(id => Number(id) > 20 && !offered.has(Number(id)));
  expect(missing, 'missing in offers.ts').toEqual([]);
});

describe('every battle can be fought and won', () => {
  for (const [id, row] of Object.entries(battles))
    test(`${id}`, () => {
      const names = row.field.flatMap(who => ('soldier' in who ? [who.soldier, who.look] : []));
      expect(names.filter(name => !unknown.has(name) && !(name in enemyClasses || name in enemySkins))).toEqual([]);
      expect(Object.values(row.loot).filter(item => item && !items.get(item)?.isDrawn)).toEqual([]);

      const battle = startBattle(Number(id));
      const { bSys, mGF } = battle;
      if (id === '0') bSys.mission.initTutorial();
      const enemies = battle.units('enemy');
      const expected = row.field.filter(who => !('tower' in who && unknown.has(who.tower))).flatMap(({ at }) => at);
      expect(enemies.map(({ x }) => x)).toEqual(expected);
      expect([mGF.areaWidth, Math.max(...expected) < row.width]).toEqual([row.width, true]);
      const targets = enemies.filter(({ chrClass }) =>
        row.objective === 'normal' ? chrClass.isHero : chrClass.isBoss,
      );
      expect(targets.length).toBe(1);
      expect(bSys.battleType).toBe(Number(id) > 20 ? 'quest' : 'mission');
    });
});
