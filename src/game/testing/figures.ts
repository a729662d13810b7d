/** What some stories of a hero were like, as numbers under the names that a designer reads. */
import { items } from '../tables/items';
import type { Try } from './career';

export type Figures = Record<string, number>;

const mean = (values: readonly number[]): number => values.reduce((sum, value) => sum + value, 0) / values.length;
const isLook = (name: string): boolean => items.get(Number(name.replace('item ', '')))?.kind === 'look';

export function figuresOf(stories: readonly (readonly Try[])[]): Figures {
  const figures: Figures = {};
  const add = (name: string, valueOf: (tries: readonly Try[]) => number): void => {
    figures[name] = Math.round(10 * mean(stories.map(valueOf))) / 10;
  };
  for (let mission = 1; mission <= 12; mission++)
    add(`tries at mission ${mission}`, tries => tries.filter(({ id }) => id === mission).length);
  add('battles in all', tries => tries.length);
  add('minutes in battle', tries => tries.reduce((sum, { outcome }) => sum + outcome.time, 0) / 60);
  add('looks bought', tries => tries.flatMap(({ bought }) => bought).filter(isLook).length);
  const lastOf = (tries: readonly Try[]): Try['outcome'] => tries[tries.length - 1]!.outcome;
  add('seconds of the last battle', tries => lastOf(tries).time);
  add("the hero's lowest health in it, in %", tries => 100 * lastOf(tries).lowest);
  return figures;
}

/** One line for each figure: its name, what it was, and what it is. */
export function compare(title: string, before: Figures | undefined, now: Figures): string {
  const line = (name: string, ...cells: readonly (number | string | undefined)[]): string =>
    name.padEnd(38) + cells.map(cell => `${cell ?? '-'}`.padStart(8)).join('');
  return [line(title, 'before', 'now'), ...Object.keys(now).map(name => line(name, before?.[name], now[name]))].join(
    '\n',
  );
}
