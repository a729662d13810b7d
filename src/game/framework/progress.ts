/**
 * The player's progress as one table: every field of the record with its range, what it holds at first, and what the two resets make
 * of it. Whatever comes from a store goes through this table, so no save can bring a value into the game that is not allowed here.
 */
import { hidden } from '../../kernel/class';
import type { MemberRecord } from '../../kernel/record';

const to16 = '01 02 03 04 05 06 07 08 09 10 11 12 13 14 15 16'.split(' ') as N16[];
const to48 = Array.from({ length: 48 }, (_, i) => String(i + 1).padStart(2, '0') as N48);

type Digit = 0 | 1 | 2 | 3 | 4 | 5 | 6 | 7 | 8 | 9;
type N9 = `0${Exclude<Digit, 0>}`;
type N10 = N9 | '10';
type N16 = N10 | `1${1 | 2 | 3 | 4 | 5 | 6}`;
type N48 = N9 | `${1 | 2 | 3}${Digit}` | `4${Exclude<Digit, 9>}`;

const spells =
  'arrow fire ice tornado thunder meteor poison heal regen resurrect haste slow stop rage shield mini giant super';
export type HeroSpell =
  | 'arrow'
  | 'fire'
  | 'ice'
  | 'tornado'
  | 'thunder'
  | 'meteor'
  | 'poison'
  | 'heal'
  | 'regen'
  | 'resurrect'
  | 'haste'
  | 'slow'
  | 'stop'
  | 'rage'
  | 'shield'
  | 'mini'
  | 'giant'
  | 'super';
export type WeaponFamily = 'sword' | 'greatsword' | 'spear' | 'bow' | 'staff' | 'glove' | 'throw' | 'gun';

/** The names of all fields that are stored. */
export type FieldName =
  | 'bgm_volume'
  | 'se_volume'
  | 'game_completed'
  | 'game_save_counter'
  | 'stat_money'
  | 'stat_total_battle'
  | 'opt_show_health_bar'
  | 'opt_quality_setup'
  | `help_${'battle' | 'world' | 'upgrade' | 'formation'}`
  | `achive_${N10}`
  | 'mission_stage'
  | `hero_${1 | 2 | 3}_competed`
  | 'hero_type'
  | `hero_boost_${'attack' | 'defense' | 'mana'}`
  | `hero_spell_${HeroSpell}`
  | `char${1 | 2 | 3 | 4}_${'class' | 'skin' | 'weapon'}`
  | `unlock_class${N16}`
  | `stock_skin${N48}`
  | `stock_weapon_${WeaponFamily}${N16}`;

export type Progress = { saveFileName: string } & Record<FieldName, int>;

export interface Field {
  readonly name: FieldName;
  readonly min: number;
  readonly max: number;
  /** What a new record holds. */
  readonly initial: number;
  /** What a new game and a new run of a hero make of it; undefined leaves it as it is. */
  readonly game?: number;
  readonly hero?: number;
}

/** A count without a limit of its own. */
const MANY = 0x7fffffff;

const row = (
  name: string,
  [min, max]: readonly [number, number],
  initial: number,
  game?: number,
  hero?: number,
): Field => ({ name: name as FieldName, min, max, initial, game, hero });

const flag = [0, 1] as const;
const level = [0, 3] as const;
const count = [0, MANY] as const;
/** The skins that a new game gives, one for each slot of the army. */
const firstSkins = [1, 13, 25, 37];
/** How many weapons of each family a new record holds one of. */
const families: Record<WeaponFamily, int> = {
  sword: 4,
  greatsword: 4,
  spear: 6,
  bow: 4,
  staff: 4,
  glove: 4,
  throw: 4,
  gun: 4,
};

/** In the order of their declaration. */
export const fields: readonly Field[] = [
  row('bgm_volume', flag, 1, 1),
  row('se_volume', flag, 1, 1),
  row('game_completed', flag, 0, undefined, 0),
  // −1 marks a slot that was erased.
  row('game_save_counter', [-1, MANY], 0, 0),
  row('stat_money', [0, 999999], 0, 0, 0),
  row('stat_total_battle', count, 0, 0),
  row('opt_show_health_bar', flag, 1, 1),
  row('opt_quality_setup', [0, 3], 3, 3),
  ...['battle', 'world', 'upgrade', 'formation'].map(page => row(`help_${page}`, flag, 0, 0)),
  ...to16.slice(0, 10).map(n => row(`achive_${n}`, [0, 2], 0, 0)),
  row('mission_stage', [1, 13], 1, 1, 1),
  ...[1, 2, 3].map(hero => row(`hero_${hero}_competed`, count, 0, 0)),
  row('hero_type', [1, 3], 1, 2, 1),
  ...['attack', 'defense', 'mana'].map(boost => row(`hero_boost_${boost}`, level, 0, 0, 0)),
  ...spells.split(' ').map(spell => row(`hero_spell_${spell}`, level, 0, 0, 0)),
  ...firstSkins.flatMap((skin, i) => [
    row(`char${i + 1}_class`, [1, 8], 1, 1),
    row(`char${i + 1}_skin`, [1, 48], 1, skin),
    row(`char${i + 1}_weapon`, [1, 16], 1, 1),
  ]),
  ...to16.map((n, i) => row(`unlock_class${n}`, flag, i < 8 ? 1 : 0, i ? 0 : 1)),
  ...to48.map((n, i) => row(`stock_skin${n}`, count, i < 32 ? 1 : 0, firstSkins.includes(i + 1) ? 4 : 0)),
  ...Object.entries(families).flatMap(([family, owned]) =>
    to16.map((n, i) =>
      row(`stock_weapon_${family}${n}`, count, i ? (i < owned ? 1 : 0) : 4, i ? (i < 12 ? 0 : undefined) : 4),
    ),
  ),
];

/** What `DataManager` extends: an object with all fields, which reflection lists as declared ones. */
export const ProgressFields = class {
  constructor() {
    const record = this as unknown as Progress;
    record.saveFileName = 'TWCH_SAVE';
    for (const { name, initial } of fields) record[name] = initial;
  }
} as unknown as new () => Progress;

hidden(ProgressFields, '__declares', {
  fields: {
    saveFileName: 'String',
    ...Object.fromEntries(fields.map(({ name }) => [name, name.endsWith('_volume') ? 'Number' : 'int'])),
  },
} satisfies MemberRecord);
