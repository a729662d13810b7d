import { as3 } from '../../kernel/class';
import { Error, TypeError } from '../../kernel/errors';
import { as } from '../../kernel/types';

/**
 * ActionScript's regular expressions: the platform's, with the flag "x" (blanks in the pattern mean nothing), with groups
 * named as in `(?P<year>\d+)`, and with these groups as properties of a match.
 */
export class RegExp extends globalThis.RegExp {
  static {
    as3(this, 'RegExp', { dynamic: true });
  }

  /** What `split` makes of a pattern is for the platform alone. */
  static override get [Symbol.species](): RegExpConstructor {
    return globalThis.RegExp;
  }

  /** @internal The pattern as it was given. */
  readonly __source: string;
  /** @internal The flags as they were given, without blanks. */
  readonly __flags: string;

  /** A pattern object brings its own flags. Anything else that is no text is the empty pattern. */
  constructor(pattern: unknown = null, flags: unknown = null) {
    let source = typeof pattern === 'string' ? pattern : '';
    let options = (as(flags, String) ?? '').replace(/\s/g, '');
    if (pattern instanceof globalThis.RegExp) {
      if (flags) Error.throwError(TypeError, 1100);
      source = pattern.source;
      options = pattern instanceof RegExp ? pattern.__flags : pattern.flags;
    }
    const compiled = options.includes('x') ? source.replace(/\s/g, '') : source;
    super(compiled.split('(?P<').join('(?<'), options.replace('x', ''));
    this.__source = source;
    this.__flags = options;
  }

  override get source(): string {
    return this.__source;
  }

  get extended(): boolean {
    return this.__flags.includes('x');
  }

  get dotall(): boolean {
    return this.dotAll;
  }

  /** A group that took no part in the match is the empty text. */
  override exec(text: string): RegExpExecArray | null {
    const match = super.exec(text);
    if (match?.groups)
      for (const [name, value] of Object.entries(match.groups))
        // An array's length takes no text.
        if (name !== 'length') Object.assign(match, { [name]: value ?? '' });
    return match;
  }

  override toString(): string {
    return `/${super.source}/${this.flags}${this.extended ? 'x' : ''}`;
  }
}
