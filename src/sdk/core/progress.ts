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

/** All progress of the other document is part of this one. */
function includes(document: Json, other: Json): boolean {
  const saves = savesOf(document);
  const others = Object.entries(savesOf(other));
  return others.length > 0 && others.every(([device, count]) => (saves[device] ?? 0) >= count);
}

/**
 * Whether the game goes on from this document, not from the other one. Where the player has got further on two devices that didn't
 * know of each other, the longer game counts. One of another player never does: it may have begun while the portal was out of reach.
 */
export function isFurther(document: Json, other: Json): boolean {
  if (!progressOf(document)) return false;
  if (!progressOf(other)) return true;
  if (includes(other, document)) return false;
  if (includes(document, other)) return true;
  const played = (which: Json): number => Number(valueAt(which, 'stats.install.playTime')) || 0;
  const isSamePlayer = valueAt(document, 'user.uid') === valueAt(other, 'user.uid');
  return isSamePlayer && played(document) > played(other);
}

/** Whether the other document may be written over with this one. */
export const mayReplace = (document: Json, other: Json): boolean => !progressOf(other) || includes(document, other);
