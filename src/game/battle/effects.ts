/** What can happen to a unit for a while. Each effect has a timer that counts its frames down. */
export type Timer = `_timer_${
  | 'freeze'
  | 'shield'
  | 'rage'
  | 'slow'
  | 'haste'
  | 'stop'
  | 'poison'
  | 'regen'
  | 'mini'
  | 'giant'
  | 'super'}`;

interface Effect {
  timer: Timer;
  /** What can't go on beside it. */
  ends: readonly Timer[];
  /** What is shown. */
  text: string;
}

const effect = (name: string, text = name, ends = ''): Effect => ({
  timer: `_timer_${name}` as Timer,
  ends: ends ? ends.split(' ').map(other => `_timer_${other}` as Timer) : [],
  text,
});

export const effects: Readonly<Record<string, Effect>> = {
  regen: effect('regen'),
  freeze: effect('freeze'),
  poison: effect('poison'),
  rage: effect('rage', 'rage', 'shield'),
  shield: effect('shield', 'iron skin', 'rage'),
  slow: effect('slow', 'slow', 'haste stop'),
  haste: effect('haste', 'haste', 'slow stop'),
  stop: effect('stop', 'stop', 'slow haste'),
  mini: effect('mini', 'mini', 'giant super'),
  giant: effect('giant', 'giant', 'mini super'),
  super: effect('super', 'super', 'mini giant'),
};

export const timers: readonly Timer[] = Object.values(effects).map(({ timer }) => timer);
