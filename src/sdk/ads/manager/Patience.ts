import type { AdProvider } from '../provider';

/** In every fourth show the owner's order counts, or a network that was silent once would never be the first again. */
const FORGIVING = 4;

/**
 * Remembers who has kept the player waiting and then said nothing. Such a network is asked after the others, and if that happens again and
 * again, only in every second show, every fourth, every eighth … until it answers.
 */
export class Patience {
  private shows = 0;
  /** How many times in a row. */
  private readonly silences = new Map<AdProvider, number>();

  choose<T extends { readonly provider: AdProvider }>(candidates: readonly T[]): T[] {
    const silencesOf = ({ provider }: T): number => this.silences.get(provider) ?? 0;
    const show = this.shows++;
    const asked = candidates.filter(candidate => show % 2 ** Math.max(silencesOf(candidate) - 1, 0) === 0);
    return show % FORGIVING === 0 ? asked : asked.sort((a, b) => silencesOf(a) - silencesOf(b));
  }

  /** Nobody who has an ad has to hurry for one that may say nothing again. */
  countsOn({ provider }: { readonly provider: AdProvider }): boolean {
    return !this.silences.get(provider);
  }

  note(provider: AdProvider, isSilent: boolean): void {
    this.silences.set(provider, isSilent ? (this.silences.get(provider) ?? 0) + 1 : 0);
  }
}
