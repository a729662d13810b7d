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

const dayOf = (time: number): string => new Date(time).toDateString();

export function countShow({ at, count }: Shows, now: number): Shows {
  return { at: now, count: dayOf(at) === dayOf(now) ? count + 1 : 1 };
}

/** Whether a placement may be shown now. */
export function isShowAllowed(placement: AdPlacement, { at, count }: Shows, player: PlayerTimes): boolean {
  const { now } = player;
  const shownToday = dayOf(at) === dayOf(now) ? count : 0;
  return (
    player.launches >= placement.startSession &&
    player.played >= placement.startGameplayTime * 1000 &&
    player.playedInSession >= placement.startGameplayTimeInSession * 1000 &&
    // A clock that was put back doesn't hold up the ads.
    (at > now || now - at >= placement.showInterval * 1000) &&
    // A date that can't be read limits nothing.
    !(now < Date.parse(placement.startTime)) &&
    !(now > Date.parse(placement.endTime)) &&
    (placement.showNumsPerDay < 0 || shownToday < placement.showNumsPerDay)
  );
}
