import type { AdPlacement } from './adConfig';

/** What the rules look at. Times in milliseconds. */
export interface PlayerTimes {
  readonly now: number;
  readonly launches: number;
  readonly played: number;
  readonly playedInSession: number;
}

/** When a placement was last seen, and how often on that day. */
export interface Shows {
  readonly at: number;
  readonly count: number;
}

const DAY_MS = 24 * 60 * 60 * 1000;

/** Days like 2026-12-24 begin at midnight UTC, wherever the player is. The last one is part of the season; a time of day is its end. */
const endOf = (text: string): number => Date.parse(text) + (/\d:\d/.test(text) ? 0 : DAY_MS);

const dayOf = (time: number): string => new Date(time).toDateString();

export function countShow({ at, count }: Shows, now: number): Shows {
  return { at: now, count: dayOf(at) === dayOf(now) ? count + 1 : 1 };
}

/** The rule that forbids a placement now, with its value. Empty where it may be shown. */
export function findForbidding(placement: AdPlacement, { at, count }: Shows, player: PlayerTimes): string {
  const { now } = player;
  const { startTime, endTime, showNumsPerDay } = placement;
  const reached = {
    startSession: player.launches,
    startGameplayTime: player.played / 1000,
    startGameplayTimeInSession: player.playedInSession / 1000,
    // A clock that was put back doesn't hold up the ads.
    showInterval: at > now ? Infinity : (now - at) / 1000,
  };
  for (const [rule, value] of Object.entries(reached)) {
    const least = placement[rule as keyof typeof reached];
    if (least > 0 && value < least) return `${rule} is ${least}, and so far it's ${Math.floor(value)}`;
  }
  // A date that can't be read limits nothing.
  if (now < Date.parse(startTime)) return `startTime is ${startTime}`;
  if (now > endOf(endTime)) return `endTime is ${endTime}`;
  const shownToday = dayOf(at) === dayOf(now) ? count : 0;
  return showNumsPerDay >= 0 && shownToday >= showNumsPerDay ? `showNumsPerDay is ${showNumsPerDay}` : '';
}
