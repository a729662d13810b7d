import { scheduler } from '../../../kernel/scheduler';

/** Lets something that is drawn follow its value, for good: a third of the way each time, until it is there. */
export function follow(shown: () => number, value: () => number, show: (next: number) => void): void {
  scheduler.setInterval(() => {
    const gap = value() - shown();
    if (gap !== 0) show(Math.abs(gap) < 0.5 ? value() : shown() + gap / 3);
  }, 17);
}
