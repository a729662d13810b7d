import { isObject, valueAt, type Json } from './DocumentStore';

/** Makes one text of two copies of the player's progress. */
export type Merge = (one: string, other: string) => string;

/** The game's text, and by launches of the game the number of their last change to it. So each copy tells which changes it knows. */
export interface Progress {
  readonly data: string;
  readonly edits: Readonly<Record<string, number>>;
}

/** Of so many launches the changes are known. */
const KEPT = 32;

export const progressOf = (document: Json): Progress => {
  const edits = valueAt(document, 'user.edits');
  return {
    data: String(valueAt(document, 'user.data') || ''),
    edits: (isObject(edits) ? edits : {}) as Progress['edits'],
  };
};

const latest = (edits: Iterable<[string, number]>): Progress['edits'] =>
  Object.fromEntries([...edits].sort(([, one], [, other]) => other - one).slice(0, KEPT));

export const edit = ({ edits }: Progress, launch: string, data: string): Progress => ({
  data,
  edits: latest(new Map(Object.entries(edits)).set(launch, Math.max(0, ...Object.values(edits)) + 1)),
});

/** Whether one copy knows all changes of another. The oldest ones are forgotten, and known to all. */
function knows(one: Progress, other: Progress): boolean {
  const known = new Map(Object.entries(one.edits));
  const forgotten = known.size < KEPT ? 0 : Math.min(...known.values());
  return Object.entries(other.edits).every(([launch, number]) => number <= (known.get(launch) ?? forgotten));
}

/**
 * The progress that stands, with a copy from elsewhere. Only the game can read the texts. If it doesn't help, the other copy counts where it
 * knows all changes to this one, and more.
 */
export function joinProgress(standing: Progress, other: Progress, merge: Merge | null): Progress {
  if (!standing.data || !other.data) return standing.data ? standing : other;
  // Two that know the same may still differ. They have to agree, or they would write for ever.
  const isNewer = knows(other, standing) && (!knows(standing, other) || other.data > standing.data);
  const edits = new Map(Object.entries(standing.edits));
  for (const [launch, number] of Object.entries(other.edits))
    edits.set(launch, Math.max(number, edits.get(launch) ?? 0));
  return { data: merge?.(standing.data, other.data) ?? (isNewer ? other : standing).data, edits: latest(edits) };
}
