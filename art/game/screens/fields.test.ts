import { beforeAll, test } from 'vitest';
import { advice } from '../../../src/game/screens/advice';
import { saidOf, statOfItem } from '../../../src/game/screens/itemTip';
import { CHRSkinStat } from '../../../src/game/tables/CHRSkinStat';
import { achievements, bannerOf } from '../../../src/game/tables/achievements';
import { battles } from '../../../src/game/tables/battles';
import { heroes } from '../../../src/game/tables/heroes';
import { items } from '../../../src/game/tables/items';
import { spells } from '../../../src/game/tables/spells';
import { codecReady } from '../../../src/kernel/codec/start';
import { checkFit } from '../fit';
import { GameMovie, type Programs } from '../GameMovie';
import { textsOf } from '../scenes/texts';
import { fieldOf } from './arrange';
import { placeOf } from './layout';

beforeAll(codecReady);

const goods = [...items].flatMap(([item, { isDrawn }]) => (isDrawn ? [statOfItem(item)!] : []));
/** Somebody of each class with his first weapon, and with his last. */
const army = Array.from({ length: 16 }, (_, i) => [(i >> 1) + 1, 1, i % 2 ? 12 : 1] as const);
const cast = textsOf('battle_tut_lesson').find(({ speaker }) => speaker === 'cast')!;
const named = Object.entries(battles).map(([id, { name }]) => [Number(id), name] as const);

test.each<[field: string, texts: readonly string[]]>([
  ['guild_mc mission info', named.flatMap(([id, name]) => (id <= 12 ? [name] : []))],
  ['guild_mc quest1 info', named.flatMap(([id, name]) => (id > 12 ? [name] : []))],
  [
    'shop_mc desc',
    [...items].flatMap(([item, { isDrawn }]) => (isDrawn ? [saidOf(item, []), saidOf(item, army)] : [])),
  ],
  ['formation2_mc desc', goods.flatMap(stat => (stat instanceof CHRSkinStat ? [stat.desc] : []))],
  [
    'info_tip_mc title',
    [...goods, ...Object.values(spells)].map(({ name }) => name).concat(achievements.map(({ title }) => title)),
  ],
  ['result_mc warden says', advice.map(([says]) => says)],
  ['battle_tut_lesson tutorial_text_', heroes.map(({ lesson }) => `${cast.text}\n${lesson}`)],
  ['msg_pop_mc msg', achievements.map((_, i) => bannerOf(i + 1))],
])('%s has room for all that is written there', (field, texts) => {
  const [symbol, ...children] = field.split(' ');
  const place = children.reduce((parent, child) => parent.children.get(child)!, placeOf(symbol!));
  const letters = fieldOf(new GameMovie({} as Programs), place, field);
  for (const text of texts) checkFit(text, letters);
});
