import { allowed, fields, type FieldName } from './progress';

export type Values = Readonly<Partial<Record<FieldName, number>>>;

/** What only grows within a run of a hero. Everything else that has a small range is a choice of the player. */
const level = /^(mission_stage|hero_(boost|spell)_)/;
/** Fields with larger ranges count something. */
const LARGEST_CHOICE = 48;

/**
 * Another page or device may have gone on with the same save. Then only what has changed here since the last save is written, on top of what
 * was reached there: gold and items are added up, the higher level stays, and the later choice counts. Answers nothing where
 * another game stands in the slot by now.
 */
export function joinProgress(mine: Values, seen: Values, theirs: Values): Values | null {
  const isSameRun = (['stat_total_battle', 'mission_stage'] as const).every(name => theirs[name]! >= seen[name]!);
  if (!isSameRun || theirs.game_save_counter === -1 || theirs.hero_type !== seen.hero_type) return null;
  const joined = fields.map(({ name, max }) => {
    const [here, before, there] = [mine[name]!, seen[name]!, theirs[name] ?? seen[name]!];
    if (here === before) return [name, there];
    if (max > LARGEST_CHOICE) return [name, allowed(name, there + here - before)];
    return [name, level.test(name) ? Math.max(here, there) : here];
  });
  return Object.fromEntries(joined) as Values;
}
