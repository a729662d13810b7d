/**
 * Copies of the same slot stand on the device, with the host and on other devices. Each save carries a number, one higher than that of
 * the save that it goes on from. Wherever copies meet, the highest number counts, slot by slot.
 */
import { setMember } from '../../core/utils/amf/serialMembers';
import { ByteArray } from '../../core/utils/ByteArray';
import { Base64 } from '../../core/utils/text/Base64';
import { stackTraceOf } from '../../kernel/errors';
import { trace } from '../../kernel/log';

/** What a save carries beside the fields of the record. */
export interface SaveMark {
  save_number: number;
  /** The host's name for the player who began the game; empty where there was no host. */
  save_owner: string;
}

export const membersOf = (value: unknown): [string, unknown][] =>
  typeof value === 'object' && value !== null && !Array.isArray(value) ? Object.entries(value) : [];

/** Saves from before they were numbered count by the battles that were won in them. */
export function numberOf(save: unknown): number {
  const { save_number, stat_total_battle } = Object(save) as Record<string, unknown>;
  return Number(save_number || stat_total_battle) || 0;
}

/** Whether a save takes the place of the one that stands there. One of another player only fills an empty place. */
export function isNewer(save: unknown, standing: unknown): boolean {
  if (!membersOf(save).length || !membersOf(standing).length) return membersOf(save).length > 0;
  const [owner, other] = [save, standing].map(which => (which as SaveMark).save_owner);
  return (!owner || !other || owner === other) && numberOf(save) > numberOf(standing);
}

/** What a text holds; nothing where it can't be read. */
export function decode(text: string | null): unknown {
  if (!text) return null;
  try {
    const bytes = Base64.decode(text);
    bytes.position = 0;
    return bytes.readObject();
  } catch (error) {
    trace(stackTraceOf(error));
    return null;
  }
}

export function encode(value: unknown): string {
  const bytes = new ByteArray();
  bytes.writeObject(value);
  return Base64.encode(bytes);
}

/** Two texts that hold all slots, as one with the newest save of each. */
export function mergeSaves(standing: string, other: string): string {
  const slots = Object.fromEntries(membersOf(decode(standing)));
  const newer = membersOf(decode(other)).filter(([name, save]) => isNewer(save, slots[name]));
  for (const [name, save] of newer) setMember(slots, name, save);
  return newer.length ? encode(slots) : standing;
}
