import { expect, test } from 'vitest';
import { heroes } from '../tables/heroes';
import { startBattle } from '../testing/startBattle';

/** An army that gets through the story: what each soldier is, wears and carries. */
const army = [
  [6, 48, 12],
  [1, 48, 12],
  [5, 48, 12],
  [2, 48, 12],
].flatMap(([classId, skin, weapon], i) => [
  [`char${i + 1}_class`, classId],
  [`char${i + 1}_skin`, skin],
  [`char${i + 1}_weapon`, weapon],
]);
const boosts = { hero_boost_attack: 3, hero_boost_defense: 3, hero_boost_mana: 3 };
const spells = Object.fromEntries(heroes.map(hero => [`hero_spell_${hero.spells[0]}`, 1]));

// Whatever a listener throws ends the test.
test.for(heroes.map(({ id }) => id))('hero %i wins all missions of the story, and leaves the field empty', hero => {
  const results = Array.from({ length: 12 }, (_, i) => {
    const progress = { ...Object.fromEntries(army), ...boosts, ...spells, hero_type: hero, mission_stage: i + 1 };
    const { mGF, bSys, pass } = startBattle(i + 1, { seed: 12 * hero + i, progress });
    let turn = 0;
    const isOver = (): boolean => bSys.battleEvent === '';
    // Soldiers in turn, as soon as there is mana for one, and now and then a spell ahead of the first.
    while (!isOver() && turn < 1200) {
      pass(12, isOver);
      if (bSys.battleEvent !== 'engage') continue;
      // After the first drops it need not rain on: half of the time would go into that.
      if (turn === 20) bSys.bgMgr._weather_effect = 0;
      const cost =
        turn % 40 === 39
          ? bSys.spellMgr.createPlayerSpell(1, bSys.battleMana, bSys.walkOpenAreaX + 50)
          : bSys.charMgr.createPlayerUnit(1 + (turn % 4), bSys.battleMana);
      if (cost >= 0) bSys.setMana(bSys.battleMana - cost);
      turn++;
    }
    const { battleResult } = bSys;
    bSys.destroy();
    const { contBSCREEN, contBG, contUNIT, contUNITDEAD, contEFFECT, contFOG, contFILTER, datMgr } = mGF;
    const layers = [contBSCREEN, contBG, contUNIT, contUNITDEAD, contEFFECT, contFOG, contFILTER];
    return [battleResult, datMgr.mission_stage, layers.reduce((sum, { numChildren }) => sum + numChildren, 0)];
  });
  expect(results).toEqual(results.map((_, i) => ['win', i + 2, 0]));
});

test('where nobody has slept for long, towers and whoever comes out of a grave are stronger', () => {
  const [calm, restless] = [3, 10].map(mission => {
    const { bSys, units } = startBattle(mission);
    bSys.charMgr.createTowerBird();
    bSys.charMgr.createUnitSkeleton();
    const [tower, skeleton] = units('enemy').slice(-2);
    return [tower!.atkDamage.power, skeleton!.atkDamage.power, skeleton!.healthMax];
  });
  restless!.forEach((value, i) => expect(value).toBeGreaterThan(calm![i]!));
});
