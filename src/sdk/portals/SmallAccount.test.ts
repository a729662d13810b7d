import { expect, test, vi } from 'vitest';
import { ByteArray } from '../../core/utils/ByteArray';
import { Base64 } from '../../core/utils/text/Base64';
import { beginGame, goOn, newId, type Save, type Values } from '../../game/framework/gameSave';
import { fields } from '../../game/framework/progress';
import { seeded } from '../../testing/seeded';
import { unpack } from './pack';
import { SmallAccount } from './SmallAccount';

vi.mock('./pack', { spy: true });

const documentOf = (user: object): string => JSON.stringify({ user: { uid: 'ann', ...user } });
const dataIn = (text: string | null): string => JSON.parse(text!).user.data;

test('a page unpacks only what is news to it: cheap phones take their time', () => {
  const data = 'level 1, '.repeat(500);
  const [writer, reader] = [new SmallAccount(), new SmallAccount()];
  const kept = writer.write(documentOf({ data }));
  expect(kept.length).toBeLessThan(2048);
  for (const account of [writer, reader, writer, reader])
    expect(JSON.parse(account.read(kept)!)).toMatchObject({ user: { uid: 'ann', data } });
  expect(unpack).toHaveBeenCalledTimes(1);
});

/** The game's text after some visits. The player takes turns with his games, wins three battles at a time and buys what he needs. */
function textAfter(visits: number, games: readonly string[]): string {
  const draw = seeded(1);
  const fresh = Object.fromEntries(fields.map(({ name, initial, game = initial }) => [name, game])) as Values;
  const items = fields.filter(({ name }) => name.startsWith('stock_')).map(({ name }) => name);
  const saves: Record<string, Save> = {};
  for (let visit = 0; visit < visits; visit++) {
    const page = newId();
    const game = games[visit % games.length]!;
    let save = saves[game] ?? beginGame(fresh, page);
    for (let battle = 0; battle < 3; battle++) {
      const item = items[Math.floor(draw() * items.length)]!;
      const { stat_money, stat_total_battle, mission_stage } = save;
      const won = { stat_total_battle: stat_total_battle + 1, mission_stage: Math.min(mission_stage + 1, 13) };
      const more = { stat_money: stat_money + Math.floor(draw() * 500), [item]: save[item] + 1 };
      save = goOn(save, { ...save, ...won, ...more }, page);
    }
    saves[game] = save;
  }
  const bytes = new ByteArray();
  bytes.writeObject(saves);
  return Base64.encode(bytes);
}

test.each([
  ['one game', 30, ['TWCH_SAVE']],
  ['two games', 20, ['TWCH_SAVE', 'TWCH_SAVE2']],
])('%s of Thornwatch can be taken to another computer after %d visits', (_, visits, games) => {
  const data = textAfter(visits, games);
  const kept = new SmallAccount().write(documentOf({ data }));
  expect(dataIn(new SmallAccount().read(kept))).toBe(data);
});

const text = 'stock_skin01, stock_skin02, stock_skin03';
const packed = ['text', text.length, 'jHA4nRJI7kjb+e68SzjKb6a3'];
const packedSave = ['text', text.length, 'BzfzjbX1Ocppfb6j0NY='];
test.each([
  ['a packed text', { packed }, text],
  ['one that was packed by who remembers a save', { packedSave }, text],
  ['a damaged one', { packedSave: ['text', text.length, '*'] }, ''],
  // Earlier versions took the first one along when they went on.
  ['a packed text beside a newer one', { packed, data: 'newer' }, 'newer'],
  ['the same, remembering a save', { packedSave, data: 'newer' }, 'newer'],
])('what accounts have can be read for ever: %s', (_, user, data) => {
  expect(dataIn(new SmallAccount().read(documentOf(user)))).toBe(data);
});
