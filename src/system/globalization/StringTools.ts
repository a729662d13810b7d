/*
 * Changes the case of a text by the rules of the actual locale. Both methods work inside __guard
 * and fall back to the text as it came in, so null is answered with null and an error status.
 */
import { GlobalizationLocales } from '../../core/utils/text/GlobalizationLocales';
import { as3 } from '../../kernel/class';
import { as } from '../../kernel/types';
import { LocaleBound, tagsOf } from './LocaleBound';

/** Capital and small letters by the rules of a locale: a Turkish i keeps its dot. */
export class StringTools extends LocaleBound {
  static {
    // The list comes from our own locales, as Intl has no service for letter case to ask. It is
    // shared, but getAvailableLocaleIDNames hands out a copy.
    as3(this, 'flash.globalization::StringTools', {
      final: true,
      lazy: { sSupportedLocales: () => GlobalizationLocales.LOCALES },
      meta: tagsOf('StringTools'),
    });
  }

  constructor(requestedLocaleIDName: string) {
    super(requestedLocaleIDName);
  }

  toLowerCase(s: string): string | null {
    const text = as(s, String);
    return this.__guard(
      () => text!.toLocaleLowerCase(this.__actualLocaleIDName),
      () => text,
    );
  }

  toUpperCase(s: string): string | null {
    const text = as(s, String);
    return this.__guard(
      () => text!.toLocaleUpperCase(this.__actualLocaleIDName),
      () => text,
    );
  }
}
