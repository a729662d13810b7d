/** A regular expression that remembers its last match. It throws plain texts, as its callers expect. */
export class EReg {
  private readonly pattern: RegExp;
  private result: RegExpExecArray | null = null;

  constructor(pattern: unknown, flags: unknown = '') {
    this.pattern = new RegExp(String(pattern), String(flags));
  }

  /** The text as a pattern that matches it. */
  static escape(text: string): string {
    return text.replace(/[.*+?^${}()|[\]\\]/g, '\\$&');
  }

  match(text: string): boolean {
    this.pattern.lastIndex = 0;
    this.result = this.pattern.exec(text);
    return this.result !== null;
  }

  /** Looks for a match from a position on, among `length` characters. Positions refer to the whole text. */
  matchSub(text: string, position: number, length: number = -1): boolean {
    const end = length < 0 ? text.length : position + length;
    if (this.pattern.global) {
      this.pattern.lastIndex = position;
      this.result = this.pattern.exec(text.slice(0, end));
    } else if (this.match(text.slice(position, end))) this.result!.index += position;
    if (this.result) this.result.input = text;
    return this.result !== null;
  }

  /** A group of the last match, 0 for all of it. */
  matched(group: int): string | undefined {
    const index = group | 0;
    if (!this.result || index < 0 || index >= this.result.length) throw 'EReg::matched';
    return this.result[index];
  }

  matchedLeft(): string {
    const { input, index } = this.found;
    return input.slice(0, index);
  }

  matchedRight(): string {
    const { input, index, 0: match } = this.found;
    return input.slice(index + match.length);
  }

  matchedPos(): { pos: int; len: int } {
    const { index, 0: match } = this.found;
    return { pos: index, len: match.length };
  }

  private get found(): RegExpExecArray {
    if (!this.result) throw 'No string matched';
    return this.result;
  }

  /** The pieces between the matches. */
  split(text: string): string[] {
    const { pattern } = this;
    pattern.lastIndex = 0;
    const first = pattern.global ? null : pattern.exec(text);
    const pieces: string[] = [];
    let from = 0;
    for (const match of pattern.global ? text.matchAll(pattern) : first ? [first] : []) {
      pieces.push(text.slice(from, match.index));
      from = match.index! + match[0].length;
    }
    return [...pieces, text.slice(from)];
  }

  replace(text: string, by: string): string {
    return text.replace(this.pattern, by);
  }

  /** Puts what `replacement` answers in the place of each match. */
  map(text: string, replacement: (match: EReg) => string): string {
    let mapped = '';
    let at = 0;
    while (at < text.length && this.matchSub(text, at)) {
      const { pos, len } = this.matchedPos();
      mapped += text.slice(at, pos) + replacement(this);
      // Behind an empty match one character is passed over, or the next search would find it again.
      if (len === 0) mapped += text.charAt(pos);
      at = pos + (len || 1);
      if (!this.pattern.global) break;
    }
    return mapped + text.slice(at);
  }
}
