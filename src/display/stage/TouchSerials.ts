/**
 * Small numbers for the fingers on the screen, since the page's identifiers may be any numbers. The first finger is 0; a
 * finger that comes down takes the lowest number that is free.
 */
export class TouchSerials {
  private readonly identifiers: (number | null)[] = [];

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

  clear(): void {
    while (this.identifiers.length) this.identifiers.pop();
  }

  remove(identifier: number): void {
    const { identifiers } = this;
    const serial = identifiers.indexOf(identifier);
    if (serial < 0) return;
    identifiers[serial] = null;
    while (identifiers.length && identifiers[identifiers.length - 1] === null) identifiers.pop();
  }
}
