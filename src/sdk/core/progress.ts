import { valueAt, type Json } from './DocumentStore';

/** How often each device has saved the player's progress: those that a document counts are part of it. */
type Saves = Record<string, number>;

export const progressOf = (document: Json): string => String(valueAt(document, 'user.data') || '');

function savesOf(document: Json): Saves {
  const saves = valueAt(document, 'user.saves') as Saves | undefined;
  const progress = progressOf(document);
  if (saves || !progress) return saves ?? {};
  // From before saves were counted: stands for itself, by the sum of its letters.
  let sum = 0;
  for (let i = 0; i < progress.length; i++) sum = (Math.imul(sum, 31) + progress.charCodeAt(i)) | 0;
  return { [`text ${sum}`]: 1 };
}

export function countSave(document: Json, device: string): Saves {
  const saves = savesOf(document);
  return { ...saves, [device]: (saves[device] || 0) + 1 };
}

/** How many of these saves the others lack. */
const countNew = (saves: Saves, others: Saves): number =>
  Object.entries(saves).reduce((sum, [device, count]) => sum + Math.max(count - (others[device] || 0), 0), 0);

/**
 * Whether the game goes on from this document, not from the other one. Where the player has got further in both, without one knowing of
 * the other, the longer way counts.
 */
export function isFurther(document: Json, other: Json): boolean {
  if (!progressOf(document) || !progressOf(other)) return !!progressOf(document);
  const [saves, others] = [savesOf(document), savesOf(other)];
  const lead = countNew(saves, others) - countNew(others, saves);
  const played = (which: Json): number => Number(valueAt(which, 'stats.install.playTime')) || 0;
  return lead > 0 || (!lead && played(document) > played(other));
}

/** Whether the other document may be written over with this one: it has nothing that this one lacks. */
export const mayReplace = (document: Json, other: Json): boolean =>
  !progressOf(other) || !countNew(savesOf(other), savesOf(document));

/** From now on the document goes on from the other one too, so nobody has to choose between them again. */
export function succeed(document: Json, other: Json): Json {
  const saves = { ...savesOf(document) };
  for (const [device, count] of Object.entries(savesOf(other))) saves[device] = Math.max(count, saves[device] || 0);
  return { ...document, user: { ...(document.user as Json), saves } };
}

/** Both have reached something, and are not the same. */
export function areOfTwoPlayers(document: Json, other: Json): boolean {
  const [id, otherId] = [document, other].map(which => progressOf(which) && valueAt(which, 'user.uid'));
  return !!id && !!otherId && id !== otherId;
}
