/*
 * Writes a Date as text in the actual locale, and lists month and weekday names in the device's
 * language. Two style names, one for the date and one for the time, are looked up in maps of Intl
 * fields, which are merged for each call. Both public format methods meet in __format and differ
 * only in the time zone they pass. The name lists bypass the styles, the locale of the instance
 * and __guard.
 */
import { VectorString, type Vector } from '../../core/vector/vectors';
import { as3 } from '../../kernel/class';
import { as, strict } from '../../kernel/types';
import { Capabilities } from '../Capabilities';
import { DateTimeNameContext, DateTimeNameStyle, DateTimeStyle } from './constants';
import { LocaleBound, supportedBy, tagsOf } from './LocaleBound';
import { dateFormat } from './services';

type Fields = Intl.DateTimeFormatOptions;

const NUMERIC_DATE: Fields = { year: 'numeric', month: 'numeric', day: 'numeric' };
/**
 * The later keys win, so the month becomes a word while year and day stay numeric.
 */
const LONG_DATE: Fields = { ...NUMERIC_DATE, weekday: 'long', month: 'long' };
const SHORT_TIME: Fields = { hour: 'numeric', minute: 'numeric' };
const LONG_TIME: Fields = { ...SHORT_TIME, second: 'numeric' };

/** What each style shows. A text without a date would be none of a date, so numbers stand in for the other styles. */
const dateFields = new Map<string | null, Fields>([
  [DateTimeStyle.LONG, LONG_DATE],
  [DateTimeStyle.MEDIUM, LONG_DATE],
]);
/**
 * A style that is missing here, such as "none", yields undefined. Spreading that adds no fields,
 * so the text has no time.
 */
const timeFields = new Map<string | null, Fields>([
  [DateTimeStyle.LONG, LONG_TIME],
  [DateTimeStyle.MEDIUM, LONG_TIME],
  [DateTimeStyle.SHORT, SHORT_TIME],
]);

/** Writes dates and times as people of a locale do. */
export class DateTimeFormatter extends LocaleBound {
  static {
    as3(this, 'flash.globalization::DateTimeFormatter', {
      final: true,
      lazy: { sSupportedLocales: () => supportedBy(Intl.DateTimeFormat) },
      meta: tagsOf('DateTimeFormatter'),
    });
  }

  /**
   * The initial styles are kept apart from the current ones because "custom" must find them again
   * after any number of changes.
   */
  private readonly __initialDateStyle: string | null;
  private readonly __initialTimeStyle: string | null;
  private __dateStyle: string | null;
  private __timeStyle: string | null;
  /**
   * Undefined until setDateTimePattern is first called.
   */
  private __pattern: string | null | undefined;

  constructor(
    requestedLocaleIDName: string,
    dateStyle: string = DateTimeStyle.LONG,
    timeStyle: string = DateTimeStyle.LONG,
  ) {
    super(requestedLocaleIDName);
    this.__initialDateStyle = this.__dateStyle = as(dateStyle, String);
    this.__initialTimeStyle = this.__timeStyle = as(timeStyle, String);
  }

  /** "custom" brings back the style that the formatter was made with. */
  setDateTimeStyles(dateStyle: string, timeStyle: string): void {
    const [date, time] = [as(dateStyle, String), as(timeStyle, String)];
    this.__dateStyle = date === DateTimeStyle.CUSTOM ? this.__initialDateStyle : date;
    this.__timeStyle = time === DateTimeStyle.CUSTOM ? this.__initialTimeStyle : time;
  }

  getDateStyle(): string | null {
    return this.__dateStyle;
  }

  getTimeStyle(): string | null {
    return this.__timeStyle;
  }

  format(dateTime: Date): string {
    return this.__format(dateTime, {});
  }

  formatUTC(dateTime: Date): string {
    return this.__format(dateTime, { timeZone: 'UTC' });
  }

  /** In the device's language, January first. */
  getMonthNames(
    nameStyle: string = DateTimeNameStyle.FULL,
    context: string = DateTimeNameContext.STANDALONE,
  ): Vector<string> {
    // Month 0 to 11 gives the first day of that month in 1970. Dates are made and formatted in
    // local time, so no zone can shift them into the month before.
    return names(12, month => new Date(1970, month), { month: widthOf(nameStyle) });
  }

  /** In the device's language, Sunday first. */
  getWeekdayNames(
    nameStyle: string = DateTimeNameStyle.FULL,
    context: string = DateTimeNameContext.STANDALONE,
  ): Vector<string> {
    // January 4, 1970 was a Sunday, so index 0 gives Sunday and index 6, January 10, gives
    // Saturday.
    return names(7, day => new Date(1970, 0, 4 + day), { weekday: widthOf(nameStyle) });
  }

  getFirstWeekday(): int {
    return 1;
  }

  /** The pattern that was set last. Texts follow the styles alone. */
  getDateTimePattern(): string | null | undefined {
    return this.__pattern;
  }

  setDateTimePattern(pattern: string): void {
    this.__pattern = as(pattern, String);
  }

  /**
   * A zone of {} leaves Intl at the local time zone.
   */
  private __format(dateTime: Date, zone: Fields): string {
    // Checked outside __guard, so a value of another type throws at the caller and leaves the
    // status alone. Null gets past this check: getTime then fails inside __guard, the status
    // changes, and the fallback throws a TypeError of its own.
    const date = strict(dateTime, Date)!;
    return this.__guard(
      () => {
        // With date "none" and time "short" the first map has no entry, so the numeric date is
        // joined by hour and minute: "09/03/2024, 15:04" in en-GB.
        const fields = { ...(dateFields.get(this.__dateStyle) ?? NUMERIC_DATE), ...timeFields.get(this.__timeStyle) };
        // Without a date the formatter would take the present one.
        return dateFormat(this.__actualLocaleIDName, { ...fields, ...zone }).format(date.getTime());
      },
      () => date.toLocaleDateString(),
    );
  }
}

/**
 * Being a const below the class, this can be called only after the module has run to here. The
 * methods do so; a static block could not.
 */
const widthOf = (nameStyle: string): 'long' | 'short' =>
  nameStyle === DateTimeNameStyle.LONG_ABBREVIATION || nameStyle === DateTimeNameStyle.SHORT_ABBREVIATION
    ? 'short'
    : 'long';

/**
 * One format serves the whole list. Errors from it reach the caller, since no __guard is around.
 */
function names(count: int, dateOf: (index: int) => Date, fields: Fields): Vector<string> {
  const format = dateFormat(Capabilities.language, fields);
  return VectorString.create(...Array.from({ length: count }, (_, i) => format.format(dateOf(i)))) as Vector<string>;
}
