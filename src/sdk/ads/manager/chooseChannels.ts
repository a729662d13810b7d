import type { AdChannel } from './adConfig';

/** The partner's own ads come from no network that a blocker knows. */
const UNBLOCKED = 'Corvane';

/**
 * The channels in the order in which they are asked: the first by chance, each as often as its weight says, then the others, the
 * heaviest first. One without weight is only asked after others. Nothing where none has any. Those that a blocker knows aren't asked at all.
 */
export function chooseChannels(
  channels: readonly AdChannel[],
  hasBlocker: boolean,
  random: () => number = Math.random,
): AdChannel[] {
  const open = hasBlocker ? channels.filter(({ provider }) => provider === UNBLOCKED) : channels;
  const weightOf = ({ weight }: AdChannel): number => Math.max(weight, 0);
  let point = random() * open.reduce((sum, channel) => sum + weightOf(channel), 0);
  const chosen = open.find(channel => weightOf(channel) > 0 && (point -= weightOf(channel)) < 0);
  if (!chosen) return [];
  const others = open.filter(channel => channel !== chosen);
  return [chosen, ...others.sort((a, b) => weightOf(b) - weightOf(a))];
}
