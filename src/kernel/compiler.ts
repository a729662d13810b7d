/** What the compiler was told when the project was built: `asc.compiler`. */
type Constant = number | string | boolean | undefined;

class Compiler {
  /** Conditional-compilation constants. */
  readonly CONFIG: Record<string, Constant> = Object.create(null);
  /** Tool name → version. */
  version: Readonly<Record<string, string>> = {};
  private given: Readonly<Record<string, string>> | undefined;

  get arguments(): Readonly<Record<string, string>> {
    return this.given ?? {};
  }

  /** Counts once. */
  set arguments(value) {
    if (this.given) return;
    const list = typeof value === 'object' && value !== null ? value : {};
    if (typeof list.title === 'string' && typeof document !== 'undefined') {
      const meta = document.createElement('meta');
      meta.name = 'apple-mobile-web-app-title';
      meta.content = list.title;
      document.head?.append(meta);
    }
    if (typeof list.define === 'string') this.define(list.define);
    this.given = list;
  }

  /** Reads "CONFIG::DEBUG,false CONFIG::VERSION,'1.2'". */
  private define(text: string): void {
    for (const piece of text.split(' ').map(word => word.trim())) {
      if (!piece.startsWith('CONFIG::') || piece.endsWith(',') || !piece.includes(',')) continue;
      const [, name, value] = /^CONFIG::([^,]*),(.*)$/.exec(piece)!;
      this.CONFIG[name!.trim()] = this.evaluate(value!.trim());
    }
  }

  private evaluate(text: string): Constant {
    if (text === '') return undefined;
    if (text.startsWith('!')) return !this.evaluate(text.slice(1));
    if (text.startsWith('CONFIG::')) return this.CONFIG[text.slice('CONFIG::'.length)];
    if (/^[\d.]/.test(text) || text === 'NaN' || text === 'Infinity') return Number(text);
    return /^(["']).*\1$/.test(text) ? text.slice(1, -1) : text === 'true';
  }
}

export const compiler = new Compiler();
