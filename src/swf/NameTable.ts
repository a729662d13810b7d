/** Finds what a movie has named, by the name or by the character's number. Where entries are alike, the first counts. */
export class NameTable<T extends { name: string | null }> {
  private readonly byName = new Map<string | null, T>();
  private readonly byId = new Map<uint, T>();

  constructor(entries: readonly T[], idOf: (entry: T) => uint) {
    for (const entry of entries) {
      if (!this.byName.has(entry.name)) this.byName.set(entry.name, entry);
      if (!this.byId.has(idOf(entry))) this.byId.set(idOf(entry), entry);
    }
  }

  /** "units::Hero" is the same name as "units.Hero". */
  find(key: unknown): T | null {
    if (typeof key === 'number') return this.byId.get(key) ?? null;
    if (typeof key !== 'string') return null;
    return this.byName.get(key.indexOf('::') > 0 ? key.replace('::', '.') : key) ?? null;
  }
}
