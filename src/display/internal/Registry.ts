/**
 * Objects that take part in something that recurs. A step over all of them goes by index, and looks at the same index again
 * when it has taken somebody out: the last one then stands there.
 */
export class Registry<T extends object> {
  private readonly members: T[] = [];
  private readonly places = new Map<T, int>();

  get size(): int {
    return this.members.length;
  }

  at(index: int): T {
    return this.members[index]!;
  }

  has(object: T): boolean {
    return this.places.has(object);
  }

  add(object: T): void {
    if (this.places.has(object)) return;
    this.places.set(object, this.members.length);
    this.members.push(object);
  }

  remove(object: T): void {
    const place = this.places.get(object);
    if (place === undefined) return;
    const last = this.members.pop()!;
    this.places.delete(object);
    if (last === object) return;
    this.members[place] = last;
    this.places.set(last, place);
  }

  /** Writes the members into a list and answers their number: for steps during which members come and go. */
  copyTo(list: (T | null)[]): int {
    const { members } = this;
    for (let i = 0; i < members.length; i++) list[i] = members[i]!;
    return members.length;
  }
}
