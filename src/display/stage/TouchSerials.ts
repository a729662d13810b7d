/**
 * Small numbers for the fingers on the screen, since the page's identifiers may be any numbers. The first finger is 0; a
 * finger that comes down takes the lowest number that is free.
 */
export class TouchSerials {
  private readonly identifiers: (number | null)[] = [];

  get size(): int {
    return this.identifiers.length;
  }

  /** Null where the number is free. */
  at(serial: int): number | null {
    return this.identifiers[serial] ?? null;
  }

  /** -1 for a finger that came down outside the stage. */
  of(identifier: number): int {
    return this.identifiers.indexOf(identifier);
  }

  add(identifier: number): void {
    const { identifiers } = this;
    if (identifiers.includes(identifier)) return;
    const free = identifiers.indexOf(null);
    identifiers[free < 0 ? identifiers.length : free] = identifier;
  }

  remove(identifier: number): void {
    const { identifiers } = this;
    const serial = identifiers.indexOf(identifier);
    if (serial < 0) return;
    identifiers[serial] = null;
    while (identifiers.length && identifiers[identifiers.length - 1] === null) identifiers.pop();
  }
}
