import { FontGlyphScale } from './FontGlyphScale';

/** The forms in which a glyph is drawn. Those that have lost their pictures go, or a turning label would leave one behind in each frame. */
export class GlyphForms {
  /** By a key that few share; the next ones free are theirs. */
  private readonly forms = new Map<int, FontGlyphScale>();
  private sweepAt: uint = 32;

  get size(): uint {
    return this.forms.size;
  }

  get(a: int, b: int, c: int, d: int): FontGlyphScale | null {
    for (let key = keyOf(a, b, c, d); ; key++) {
      const form = this.forms.get(key);
      if (form === undefined) return null;
      if (form._a === a && form._b === b && form._c === c && form._d === d) return form;
    }
  }

  add(form: FontGlyphScale): void {
    if (this.forms.size >= this.sweepAt) this.sweep();
    this.put(form);
  }

  private put(form: FontGlyphScale): void {
    let key = keyOf(form._a, form._b, form._c, form._d);
    while (this.forms.has(key)) key++;
    this.forms.set(key, form);
  }

  private sweep(): void {
    const all = [...this.forms.values()];
    this.forms.clear();
    for (const form of all) if (form._state !== FontGlyphScale._STATE_IN_ATLAS || form.hasPicture()) this.put(form);
    this.sweepAt = Math.max(32, 2 * this.forms.size);
  }
}

/** Small enough that the engine stores it without allocating. */
const keyOf = (a: int, b: int, c: int, d: int): int =>
  (Math.imul(a, 73856093) ^ Math.imul(b, 19349663) ^ Math.imul(c, 83492791) ^ Math.imul(d, 49979687)) & 0x1fffffff;
