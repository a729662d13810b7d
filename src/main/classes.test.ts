import { expect, test } from 'vitest';
import { definitionOf, registrations } from '../kernel/class';
import { getClassInfo, type Traits } from '../kernel/classInfo';
import './classes';

/** The types that the members of one side speak of. */
const typesOf = ({ c, v = [], m = [], a = [] }: Traits): (string | undefined)[] => [
  ...(c ?? []).map(({ t }) => t),
  ...[...v, ...m, ...a].flatMap(({ t, r, p = [] }) => [t, r, ...p.map(parameter => parameter.t)]),
];

// Most classes that only answer name their types in tables, where no compiler sees a slip.
test('reflection only speaks of classes that there are', () => {
  const missing = [...registrations.values()].flatMap(({ name }) => {
    const { fa, tr, pr } = getClassInfo(name) ?? {};
    const types = [fa?.tr, fa?.pr, tr, pr].flatMap(side => (side ? typesOf(side) : []));
    return types.filter(type => type?.includes('::') && !definitionOf(type)).map(type => `${name}: ${type}`);
  });
  expect(missing).toEqual([]);
});
