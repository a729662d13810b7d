import { addAccessors } from '../../kernel/accessors';
import { as3, type Accessor } from '../../kernel/class';
import { as } from '../../kernel/types';
import { CollatorMode } from './constants';
import { LocaleBound, supportedBy, tagsOf } from './LocaleBound';
import { collator } from './services';

/** Compares texts as people of a locale do: to sort them, or to find one. */
export class Collator extends LocaleBound {
  static {
    as3(this, 'flash.globalization::Collator', {
      final: true,
      lazy: { sSupportedLocales: () => supportedBy(Intl.Collator) },
      meta: tagsOf('Collator'),
    });
    addAccessors(this, { prefix: '__' });
  }

  /** Also ignores accents. */
  declare ignoreCase: Accessor<boolean>;
  declare ignoreDiacritics: Accessor<boolean>;
  declare ignoreKanaType: Accessor<boolean>;
  declare ignoreSymbols: Accessor<boolean>;
  declare ignoreCharacterWidth: Accessor<boolean>;
  /** 9 comes before 10. */
  declare numericComparison: Accessor<boolean>;

  private readonly __initialMode: string | null;

  constructor(requestedLocaleIDName: string, initialMode: string = CollatorMode.SORTING) {
    super(requestedLocaleIDName);
    this.__initialMode = as(initialMode, String);
  }

  compare(string1: string, string2: string): int {
    const [a, b] = [as(string1, String), as(string2, String)];
    return this.__guard(
      // Fails for null, which is no text.
      () => collator(this.__actualLocaleIDName, this.__getNativeOptions()).compare(a!.toString(), String(b)),
      () => (a === b ? 0 : 1),
    );
  }

  equals(string1: string, string2: string): boolean {
    return this.compare(string1, string2) === 0;
  }

  /** @internal What was never set is left to the locale. */
  __getNativeOptions(): Intl.CollatorOptions {
    return {
      usage: this.__initialMode === CollatorMode.SORTING ? 'sort' : 'search',
      sensitivity: this.ignoreCase ? 'base' : 'variant',
      numeric: this.numericComparison,
      ignorePunctuation: this.ignoreSymbols,
    };
  }
}
