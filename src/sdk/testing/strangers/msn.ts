// Follows MSN's ad wrapper as of December 2026.

interface Options {
  /** Hears whatever the game tells the portal. */
  hear?: (name: string, ...values: unknown[]) => void;
}

/** What the game has to put there, and the portal calls: for ads, and for its own buttons around the game. */
interface Handlers {
  onReceivingPlayAd(): void;
  onAdPlaybackCompleted(): void;
  onQuitGame(): void;
  /** Once for silence, and once more for sound. */
  onReceivingMuteGame(): void;
  onReceivingPauseGame(): void;
}

const calls = [
  'readyForComm',
  'startAdPlayback',
  'gamePaused',
  'gameStarted',
  'gameEnded',
  'completedLevel',
  'submitScore',
];

/** What the portal's scripts put on the page. */
export function msn({ hear = () => {} }: Options = {}) {
  const told =
    (name: string) =>
    (...values: unknown[]): void =>
      hear(name, ...values);
  return {
    msnAdWrapper: Object.fromEntries(calls.map(name => [name, told(name)])) as unknown as Handlers,
    ZoneAdWrapper(): void {},
    InitMsnAdWrapper: told('InitMsnAdWrapper'),
  };
}
