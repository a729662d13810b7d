import type { AdProvider } from '../provider';

/** In every fourth show the owner's order counts, or a network that was slow once would never be the first again. */
const FORGIVING = 4;

/**
 * Remembers who has kept the player waiting in vain. Such a network is asked after the others, and if that happens again and again, only in
 * every second show, every fourth, every eighth … until it has an ad or says at once that it has none.
 */
export class Patience {
  private shows = 0;
  /** How many times in a row. */
  private readonly waits = new Map<AdProvider, number>();

  choose<T extends { readonly provider: AdProvider }>(candidates: readonly T[]): T[] {
    const waitsOf = ({ provider }: T): number => this.waits.get(provider) ?? 0;
    const show = this.shows++;
    const asked = candidates.filter(candidate => show % 2 ** Math.max(waitsOf(candidate) - 1, 0) === 0);
    return show % FORGIVING === 0 ? asked : asked.sort((a, b) => waitsOf(a) - waitsOf(b));
  }

  /** Nobody who has an ad has to hurry for one that may have none again. */
  countsOn({ provider }: { readonly provider: AdProvider }): boolean {
    return !this.waits.get(provider);
  }

  note(provider: AdProvider, wasInVain: boolean): void {
    this.waits.set(provider, wasInVain ? (this.waits.get(provider) ?? 0) + 1 : 0);
  }
}
