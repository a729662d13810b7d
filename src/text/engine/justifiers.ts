/*
 * Fits a line's clusters to a width by changing their places and widths directly in the creation
 * data. The base class keeps the locale and the justification mode, and chooses a subclass by
 * locale. Its `__lineJustify` touches nothing; `SpaceJustifier` overrides it, while
 * `EastAsianJustifier` inherits it. The count that comes back may be smaller than the one passed
 * in, and the clusters beyond it don't belong to the line.
 */
import { addAccessors } from '../../kernel/accessors';
import { as3, type Accessor } from '../../kernel/class';
import { ArgumentError, Error } from '../../kernel/errors';
import { native, version } from '../../kernel/metaTags';
import { as } from '../../kernel/types';
import { LineJustification } from './constants';
import { LineCluster } from './LineCluster';
import type { LineCreationData } from './LineCreationData';

/** Spreads the clusters of a line over its width, once the line's end is found. */
export class TextJustifier {
  static {
    as3(this, 'flash.text.engine::TextJustifier', {
      meta: [native('TextJustifierObject', 'TextJustifierClass'), version('10')],
    });
  }

  private readonly _locale: string | null;
  private _lineJustification: string | null = null;

  constructor(locale: string | null, lineJustification: string | null) {
    // Only the base class itself is refused: in a subclass, `new.target` is that subclass.
    if (new.target === TextJustifier) throw new ArgumentError('TextJustifier', 2012);
    this._locale = as(locale, String);
    this.lineJustification = lineJustification;
  }

  static getJustifierForLocale(locale: string): TextJustifier {
    const text = as(locale, String);
    // Null, empty and one-letter locales end here, so `text` is a string of at least two
    // characters below.
    if (!text || text.length < 2) Error.throwError(ArgumentError, 2004);
    // Only the beginning counts, and in lower case: "ja-JP" gets the East Asian justifier, "en"
    // the other.
    return /^(zh|ja|ko)/.test(text!) ? new EastAsianJustifier(text!) : new SpaceJustifier(text!);
  }

  get locale(): string | null {
    return this._locale;
  }

  get lineJustification(): string | null {
    return this._lineJustification;
  }
  set lineJustification(value: string | null) {
    this._lineJustification = as(value, String);
  }

  clone(): TextJustifier | null {
    return null;
  }

  toString(): string {
    return '[object TextJustifier]';
  }

  /** @internal Places `count` clusters from `begin` on and answers how many of them the line is to hold. */
  __lineJustify(data: LineCreationData, begin: uint, count: uint, width: number): uint {
    return count;
  }
}

/** Widens the spaces between words. */
export class SpaceJustifier extends TextJustifier {
  static {
    as3(this, 'flash.text.engine::SpaceJustifier', {
      final: true,
      meta: [native('SpaceJustifierObject', 'SpaceJustifierClass'), version('10')],
    });
    // The properties marked `declare` below create no fields, so instances have nothing that would
    // hide an accessor.
    addAccessors(this);
  }

  protected _letterSpacing: boolean = false;
  protected _minimumSpacing: number = 0.5;
  protected _optimumSpacing: number = 1;
  protected _maximumSpacing: number = 1.5;

  constructor(
    locale: string | null = 'en',
    lineJustification: string | null = 'unjustified',
    letterSpacing: boolean = false,
  ) {
    super(locale, lineJustification);
    this.letterSpacing = letterSpacing;
  }

  // Kept for those who ask. Spaces take whatever the line has left.

  declare letterSpacing: Accessor<boolean>;
  declare minimumSpacing: Accessor<number>;
  declare optimumSpacing: Accessor<number>;
  declare maximumSpacing: Accessor<number>;

  override clone(): SpaceJustifier {
    const { minimumSpacing, optimumSpacing, maximumSpacing } = this;
    const copy = new SpaceJustifier(this.locale, this.lineJustification, this.letterSpacing);
    // The constructor has no parameters for these three, so they are set afterwards.
    return Object.assign(copy, { minimumSpacing, optimumSpacing, maximumSpacing });
  }

  override toString(): string {
    return '[object SpaceJustifier]';
  }

  override __lineJustify(data: LineCreationData, begin: uint, count: uint, width: number): uint {
    const { _textClusters: clusters } = data;
    const isLast = begin + count === clusters.length;
    if (count === 0 || this.lineJustification === LineJustification.UNJUSTIFIED) return count;
    if (isLast && this.lineJustification === LineJustification.ALL_BUT_LAST) return count;
    const end = begin + count;
    const lastWord = data.__prevEndOfWord(end - 1, begin);
    // Without the end of a word in the range, the last cluster stands in for it.
    const last = lastWord < begin ? end - 1 : lastWord;
    // With a width of 200 and a right edge at 180.6, 20 is left. When the text is too wide the
    // rest is negative, and the same steps narrow the spaces.
    const free = width - Math.trunc(clusters[last]!._x + clusters[last]!._width);
    // What is not spread ends with its last word, unless the line break would become a line of its own.
    const { _charType: lastType } = clusters[end - 1]!;
    const hasBreak = lastType === LineCluster._CHAR_CR || lastType === LineCluster._CHAR_LF;
    // With six clusters from 0 and the last word ending at 4, the line keeps 5, or all 6 when the
    // sixth is a line break.
    const unspread = hasBreak ? count : last - begin + 1;
    if (free === 0) return unspread;
    let gaps = 0;
    // Spaces after the last word don't count, or they would take a share that nobody sees.
    for (let i = begin; i <= last; i++) if (clusters[i]!._charType === LineCluster._CHAR_SPACE) gaps++;
    const spreadsLetters = gaps === 0;
    if (spreadsLetters) {
      // A single word is only spread when it is the whole text.
      if (begin !== 0 || !isLast) return unspread;
      // Counts the gaps between letters, not the letters: four have three gaps, so 30 pixels give
      // 10 each and the last letter moves by 30. A single cluster has no gap and must return
      // before the division.
      gaps = last - begin;
      if (gaps === 0) return count;
    }
    // Places are added up anew from the first cluster, as each widened one pushes all that follow.
    // With 20 pixels for two spaces, what comes after the first moves by 10 and what comes after
    // the second by 20. Clusters behind the last word move along but keep their width.
    let x = clusters[begin]!._x;
    for (let i = begin; i < end; i++) {
      const cluster = clusters[i]!;
      cluster._x = x;
      if (i <= last && (spreadsLetters || cluster._charType === LineCluster._CHAR_SPACE)) cluster._width += free / gaps;
      x += cluster._width + cluster._kernAdvance;
    }
    return count;
  }
}

/** Leaves lines as they are. */
export class EastAsianJustifier extends TextJustifier {
  static {
    as3(this, 'flash.text.engine::EastAsianJustifier', {
      final: true,
      meta: [native('EastAsianJustifierObject', 'EastAsianJustifierClass'), version('10')],
    });
  }

  constructor(
    locale: string | null = 'ja',
    lineJustification: string | null = 'allButLast',
    justificationStyle: string | null = 'pushInKinsoku',
  ) {
    super(locale, lineJustification);
  }

  get justificationStyle(): string | null {
    return null;
  }
  set justificationStyle(value: string | null) {}

  get composeTrailingIdeographicSpaces(): boolean {
    return false;
  }
  set composeTrailingIdeographicSpaces(value: boolean) {}

  override clone(): EastAsianJustifier {
    // Locale and justification are all that an instance holds, so the copy needs nothing more.
    return new EastAsianJustifier(this.locale, this.lineJustification);
  }
}
