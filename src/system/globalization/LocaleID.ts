/*
 * Splits a locale's id into language and region, and matches lists of locales against each other.
 * Both uses first send an id through resolve, so different spellings of one locale become equal.
 * The name as asked for is kept beside the parts, which come from the resolved id.
 */
import { GlobalizationLocales } from '../../core/utils/text/GlobalizationLocales';
import { VectorString, type Vector } from '../../core/vector/vectors';
import { as3 } from '../../kernel/class';
import { Error, TypeError } from '../../kernel/errors';
import { as, strict } from '../../kernel/types';
import { LastOperationStatus } from './constants';
import { tagsOf } from './LocaleBound';

const resolve = (id: string | null): string =>
  GlobalizationLocales.getActualLocaleIDName(GlobalizationLocales.LOCALES, id);

/** The parts of a locale's id. */
export class LocaleID {
  static {
    as3(this, 'flash.globalization::LocaleID', { final: true, meta: tagsOf('LocaleID') });
  }

  static readonly DEFAULT = 'i-default';

  private readonly __requestedLocaleIDName: string | null;
  private readonly __language: string;
  private readonly __region: string;

  constructor(name: string) {
    this.__requestedLocaleIDName = as(name, String);
    const id = resolve(this.__requestedLocaleIDName);
    // The resolved id must hold a hyphen, as both slices count from its place.
    // "de_AT@collation=phonebook" resolves to an id that gives "de" and "AT".
    const end = id.indexOf('-');
    this.__language = id.slice(0, end);
    this.__region = id.slice(end + 1);
  }

  /** As it was asked for. */
  get name(): string | null {
    return this.__requestedLocaleIDName;
  }

  get lastOperationStatus(): string {
    return LastOperationStatus.NO_ERROR;
  }

  getLanguage(): string {
    return this.__language;
  }

  getRegion(): string {
    return this.__region;
  }

  getScript(): string {
    return 'Latn';
  }

  getVariant(): string {
    return '';
  }

  getKeysAndValues(): object {
    return {};
  }

  isRightToLeft(): boolean {
    return false;
  }

  /** The available locales that are among the wanted ones, in the order of the wanted ones. */
  static determinePreferredLocales(
    want: Vector<string>,
    have: Vector<string>,
    keyword: string = 'userinterface',
  ): Vector<string> {
    // A list of another type is refused by strict itself; null comes through it and becomes
    // TypeError 1009 here.
    const [wanted, available] = [want, have].map(
      list => (strict(list, VectorString) as Vector<string> | null) ?? Error.throwError(TypeError, 1009),
    );
    // Keeps the order of the available list, so a place found in ids is also valid there.
    const ids = Array.from(available!, resolve);
    // For wanted fr, ja, de-DE, de and available de, en, fr-FR the places are 2, -1, 0, 0. The -1
    // is filtered out, and the answer is fr-FR, de, de: in the spelling of the available list,
    // with repeats kept.
    const places = Array.from(wanted!, id => ids.indexOf(resolve(id)));
    return VectorString.create(...places.filter(place => place >= 0).map(place => available![place])) as Vector<string>;
  }
}
