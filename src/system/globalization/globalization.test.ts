/*
 * Checks the package through its public classes, against the real Intl data of the machine that
 * runs it. Large tables cover locales and parsing, and single tests cover settings, coercion and
 * failures. Many cases read lastOperationStatus right after a call, because the next guarded call
 * overwrites it. Texts that vary between browsers are smoothed before they are compared.
 */
import { expect, test, vi } from 'vitest';
import { VectorString } from '../../core/vector/vectors';
import { getClassInfo } from '../../kernel/classInfo';
import { Capabilities } from '../Capabilities';
import { Collator } from './Collator';
import { CurrencyFormatter } from './CurrencyFormatter';
import { DateTimeFormatter } from './DateTimeFormatter';
import { LocaleID } from './LocaleID';
import { NumberFormatter } from './NumberFormatter';
import { NumberParseResult } from './NumberParseResult';
import { StringTools } from './StringTools';

/**
 * Must match the constant in NumberParseResult, which is not exported.
 */
const NOWHERE = 2147483647;
/**
 * The one status that __guard sets when its work throws.
 */
const FAILED = 'errorCodeUnknown';
/** Browsers differ in their kinds of blanks, in marks that nobody sees, and in the minus. */
const plain = (text: string): string =>
  text
    .replace(/[\u200e\u200f\u061c]/g, '')
    .replace(/\s/g, ' ')
    .replace('−', '-');

/**
 * Months count from zero, so this is March 9, 2024, 15:04:05 UTC. Formatting it with formatUTC
 * keeps the machine's time zone out of the results.
 */
const saturday = new Date(Date.UTC(2024, 2, 9, 15, 4, 5));

// Each row holds locale, number, money and date, split at " | ". Only the actual texts go through
// plain, so cells must be written with ordinary blanks, a hyphen as minus and no direction marks.
test.each(
  `
af-ZA | -1 234 567,89 | R 1 234 567,50 | 2024-03-09
ar-EG | -١٬٢٣٤٬٥٦٧٫٨٩ | ١٬٢٣٤٬٥٦٧٫٥٠ ج.م. | ٩/٣/٢٠٢٤
bg-BG | -1 234 567,89 | 1 234 567,50 лв. | 9.03.2024 г.
bn-BD | -১২,৩৪,৫৬৭.৮৯ | ১২,৩৪,৫৬৭.৫০৳ | ৯/৩/২০২৪
ca-ES | -1.234.567,89 | 1.234.567,50 € | 9/3/2024
cs-CZ | -1 234 567,89 | 1 234 567,50 Kč | 9. 3. 2024
da-DK | -1.234.567,89 | 1.234.567,50 kr. | 9.3.2024
de-DE | -1.234.567,89 | 1.234.567,50 € | 9.3.2024
de-CH | -1'234'567.89 | CHF 1'234'567.50 | 9.3.2024
el-GR | -1.234.567,89 | 1.234.567,50 € | 9/3/2024
en-US | -1,234,567.89 | $1,234,567.50 | 3/9/2024
en-GB | -1,234,567.89 | £1,234,567.50 | 09/03/2024
en-IN | -12,34,567.89 | ₹12,34,567.50 | 9/3/2024
es-ES | -1.234.567,89 | 1.234.567,50 € | 9/3/2024
es-MX | -1,234,567.89 | $1,234,567.50 | 9/3/2024
et-EE | -1 234 567,89 | 1 234 567,50 € | 9.3.2024
fa-IR | -۱٬۲۳۴٬۵۶۷٫۸۹ | ریال ۱٬۲۳۴٬۵۶۷٫۵۰ | ۱۴۰۲/۱۲/۱۹
fi-FI | -1 234 567,89 | 1 234 567,50 € | 9.3.2024
fr-FR | -1 234 567,89 | 1 234 567,50 € | 09/03/2024
he-IL | -1,234,567.89 | 1,234,567.50 ₪ | 9.3.2024
hi-IN | -12,34,567.89 | ₹12,34,567.50 | 9/3/2024
hu-HU | -1 234 567,89 | 1 234 567,50 Ft | 2024. 03. 09.
id-ID | -1.234.567,89 | Rp 1.234.567,50 | 9/3/2024
it-IT | -1.234.567,89 | 1.234.567,50 € | 09/03/2024
ja-JP | -1,234,567.89 | ￥1,234,567.50 | 2024/3/9
ko-KR | -1,234,567.89 | ₩1,234,567.50 | 2024. 3. 9.
nb-NO | -1 234 567,89 | 1 234 567,50 kr | 9.3.2024
nl-NL | -1.234.567,89 | € 1.234.567,50 | 9-3-2024
pl-PL | -1 234 567,89 | 1 234 567,50 zł | 9.03.2024
pt-BR | -1.234.567,89 | R$ 1.234.567,50 | 09/03/2024
ro-RO | -1.234.567,89 | 1.234.567,50 RON | 09.03.2024
ru-RU | -1 234 567,89 | 1 234 567,50 ₽ | 09.03.2024
sk-SK | -1 234 567,89 | 1 234 567,50 € | 9. 3. 2024
sv-SE | -1 234 567,89 | 1 234 567,50 kr | 2024-03-09
th-TH | -1,234,567.89 | ฿1,234,567.50 | 9/3/2567
tr-TR | -1.234.567,89 | ₺1.234.567,50 | 09.03.2024
uk-UA | -1 234 567,89 | 1 234 567,50 ₴ | 09.03.2024
vi-VN | -1.234.567,89 | 1.234.567,50 ₫ | 9/3/2024
zh-CN | -1,234,567.89 | ¥1,234,567.50 | 2024/3/9
zh-TW | -1,234,567.89 | $1,234,567.50 | 2024/3/9`
    .trim()
    .split('\n')
    .map(row => row.split(' | ') as [string, string, string, string]),
)('numbers, money and dates in %s', (locale, number, money, date) => {
  const formatter = new NumberFormatter(locale);
  // Makes sure that the locale is offered itself. Otherwise the row would be tested against
  // whatever it resolves to.
  expect(formatter.actualLocaleIDName).toBe(locale);
  // The third decimal shows the rounding: .891 is written as .89.
  const [amount, currency] = [formatter.formatNumber(-1234567.891), new CurrencyFormatter(locale)];
  // The time style "none" adds no fields, so only the numeric date is left.
  const day = new DateTimeFormatter(locale, 'short', 'none').formatUTC(saturday);
  expect([amount, currency.format(1234567.5, true), day].map(plain)).toEqual([number, money, date]);
  // Compares the raw amount, before plain has touched it.
  expect(amount).toContain(formatter.decimalSeparator);
  // Dots may also end the sentence.
  expect(money.replace(/\./g, '')).toContain(currency.currencySymbol);
});

// Each list is already in the expected order. Czech puts Chalupa after Hora because "ch" is a
// letter of its own, and Danish puts Aagaard last because "aa" sorts like "å".
test.each([
  ['cs-CZ', 'Cibulka Čapek Dvořák Hora Chalupa Ibsen'],
  ['da-DK', 'Alm Zorn Ærø Ørsted Aagaard'],
  ['de-DE', 'Ågren Alm Äng Öberg Otto Zorn'],
  ['es-ES', 'Nube Nunez Núñez Nuño Nzo'],
  ['et-EE', 'Saar Šaar Zirk Tamm Õun'],
  ['hu-HU', 'Cukor Csaba Dávid'],
  ['lt-LT', 'Ibsen Yla Jonas'],
  ['sv-SE', 'Alm Zorn Ågren Äng Öberg'],
  ['tr-TR', 'Can Çelik Demir Ilgaz Işık İnan'],
])('names sorted in %s', (locale, names) => {
  const collator = new Collator(locale);
  // Reversed first, so that a comparison that changes nothing could not pass.
  const sorted = names.split(' ').reverse().sort((a, b) => collator.compare(a, b)); // prettier-ignore
  expect(sorted.join(' ')).toBe(names);
});

// The same three comparisons run before and after the settings change, so each difference comes
// from the settings.
test('a collator compares by its settings', () => {
  const collator = new Collator('en-US', 'matching');
  expect([collator.ignoreCase, collator.numericComparison]).toEqual([undefined, undefined]);
  const same = (a: string, b: string): boolean => collator.equals(a, b);
  // Without numeric comparison "a9" comes after "a10", as 9 is greater than 1.
  expect([same('Élan', 'elan'), same('co-op', 'coop'), collator.compare('a9', 'a10')]).toEqual([false, false, 1]);
  // The 1 stands in for true on purpose of coercion. Base sensitivity drops accents along with
  // case, which makes "Élan" equal to "elan".
  Object.assign(collator, { ignoreCase: 1, ignoreSymbols: true, numericComparison: true });
  expect([same('Élan', 'elan'), same('co-op', 'coop'), collator.compare('a9', 'a10')]).toEqual([true, true, -1]);
  expect(collator.__getNativeOptions()).toEqual({
    usage: 'search',
    sensitivity: 'base',
    numeric: true,
    ignorePunctuation: true,
  });
  // A null first text fails on toString, and the fallback then gives 0 for identical values and 1
  // for others. A null second text does not fail: String turns it into "null", which equals the
  // first text of the last row.
  for (const [a, b, result, status] of [
    [null, null, 0, FAILED],
    [null, 'x', 1, FAILED],
    ['null', null, 0, 'noError'],
  ] as const)
    expect([collator.compare(a!, b!), collator.lastOperationStatus]).toEqual([result, status]);
});

test('capital letters', () => {
  const tools = new StringTools('tr');
  expect([tools.toUpperCase('ışik'), tools.toLowerCase('IŞİK'), tools.lastOperationStatus]).toEqual([
    'IŞİK',
    'ışik',
    'noError',
  ]);
  expect([tools.toUpperCase(null!), tools.lastOperationStatus]).toEqual([null, FAILED]);
});

test('locales', () => {
  const id = new LocaleID('de_AT@collation=phonebook');
  expect([id.name, id.getLanguage(), id.getRegion(), id.getScript()]).toEqual([
    'de_AT@collation=phonebook',
    'de',
    'AT',
    'Latn',
  ]);
  // Covers ids that need more than a region added: "no" becomes nb, the older "iw" becomes he, and
  // the script Hant leads to Taiwan.
  expect(['no', 'iw_IL', 'zh-Hant'].map(name => new NumberFormatter(name).actualLocaleIDName)).toEqual([
    'nb-NO',
    'he-IL',
    'zh-TW',
  ]);
  const list = (...ids: string[]) => VectorString.create(...ids) as never;
  const preferred = LocaleID.determinePreferredLocales(list('fr', 'ja', 'de-DE', 'de'), list('de', 'en', 'fr-FR'));
  expect([...preferred]).toEqual(['fr-FR', 'de', 'de']);
  // A plain array is not a VectorString, so strict refuses it before any matching starts.
  expect(() => LocaleID.determinePreferredLocales(['de'] as never, list())).toThrow(/cannot convert/);
  expect(() => LocaleID.determinePreferredLocales(null!, list())).toThrow(expect.objectContaining({ errorID: 1009 }));

  const names = NumberFormatter.getAvailableLocaleIDNames();
  // Changes only the copy, so a second call must still give the original length, one less than
  // here.
  names.push('xx');
  expect(NumberFormatter.getAvailableLocaleIDNames()).toHaveLength(names.length - 1);
});

test('digits and groups of a number', () => {
  const formatter = new NumberFormatter('en-US');
  // Two decimals appear although nothing was set: that is the formatter's initial state.
  expect([formatter.formatInt(7), formatter.formatInt(-2.9), formatter.formatUint(-1)]).toEqual([
    '7.00',
    '-2.00',
    '4,294,967,295.00',
  ]);
  // Values of other types are coerced: "1" gives one decimal, 0 turns grouping off and 5 is read
  // back as "5".
  Object.assign(formatter, { fractionalDigits: '1', useGrouping: 0, negativeSymbol: 5 });
  expect([formatter.formatNumber(1234.56), formatter.negativeSymbol]).toEqual(['1234.6', '5']);
  // The setter accepts -1, and the error comes only when Intl gets the options. As formatNumber is
  // not guarded, it throws and the status stays at "noError".
  formatter.fractionalDigits = -1;
  expect(() => formatter.formatNumber(1)).toThrow(/range/);
  expect(formatter.lastOperationStatus).toBe('noError');
});

// The sign lies outside the span, so "-12.5" starts at 1. A single separator behind the digits
// lies inside even with no digit after it: "x12," ends at 4. One blank may join digits, but the
// second ends the number, so "1 234 567" gives 1234. The 400 nines exceed a double and become
// Infinity, which still has a span.
test.each([
  ['-12.5', 12.5, 1, 5],
  ['  42  ', 42, 2, 5],
  ['1 234 567', 1234, 0, 5],
  ['1.234,56', 1.234, 0, 5],
  ['x12,', 12, 1, 4],
  ['9'.repeat(400), Infinity, 0, 400],
  ['', NaN, NOWHERE, NOWHERE],
  [null, NaN, NOWHERE, NOWHERE],
])('the number in "%s"', (text, value, startIndex, endIndex) => {
  const formatter = new NumberFormatter('en-US');
  expect(formatter.parse(text!)).toMatchObject({ value, startIndex, endIndex });
  expect([formatter.parseNumber(text!), formatter.lastOperationStatus]).toEqual([
    value,
    isNaN(value) ? FAILED : 'noError',
  ]);
  expect(new NumberParseResult(NaN, 1, 2).endIndex).toBe(NOWHERE);
});

// A code may stand on either side or be absent. The failing rows leave something else beside the
// amount: a symbol, a minus, a code in small letters, or the rest of a number with two separators.
test.each([
  ['USD 12.50', 12.5, 'USD'],
  ['12,50 EUR', 12.5, 'EUR'],
  ['12.50', 12.5, ''],
  ['$12.50', NaN, ''],
  ['-12.50 USD', NaN, ''],
  ['usd 5', NaN, ''],
  ['1,234.56 USD', NaN, ''],
])('the money in "%s"', (text, value, currencyString) => {
  const formatter = new CurrencyFormatter('en-US');
  expect(formatter.parse(text)).toMatchObject({ value, currencyString });
  expect(formatter.lastOperationStatus).toBe(isNaN(value) ? FAILED : 'noError');
});

test('another currency', () => {
  const formatter = new CurrencyFormatter('en-US');
  formatter.setCurrency('EUR', 'euros');
  // The symbol in the text comes from Intl, not from "euros", which only the getter returns.
  const texts = [formatter.format(5), formatter.format(5, true)].map(plain);
  expect([...texts, formatter.currencySymbol]).toEqual(['EUR 5.00', '€5.00', 'euros']);
  expect(['USD', ''].map(code => formatter.formattingWithCurrencySymbolIsSafe(code))).toEqual([false, true]);
});

test('what the styles of a date show', () => {
  const formatter = new DateTimeFormatter('en-GB');
  // Some versions of the locale data join date and time with " at ", others with a comma, so one
  // form is made of both.
  const show = (date: string, time: string): string => {
    formatter.setDateTimeStyles(date, time);
    return plain(formatter.formatUTC(saturday)).replace(' at ', ', ');
  };
  const full = 'Saturday 9 March 2024, 15:04:05';
  // The order matters: "custom" comes after "medium" and must bring back the "long" of the
  // constructor.
  const texts = [show('long', 'long'), show('medium', 'medium'), show('custom', 'custom')];
  expect(texts.map(text => text.replace('Saturday,', 'Saturday'))).toEqual([full, full, full]);
  expect([formatter.getDateStyle(), formatter.getTimeStyle()]).toEqual(['long', 'long']);
  // An unknown style behaves like "none": a numeric date and no time.
  expect([show('none', 'short'), show('short', 'none'), show('none', 'none'), show('other', 'other')]).toEqual([
    '09/03/2024, 15:04',
    '09/03/2024',
    '09/03/2024',
    '09/03/2024',
  ]);
  formatter.setDateTimeStyles('short', 'short');
  // Built and written in local time, so the hour is the same in any time zone.
  expect(formatter.format(new Date(2024, 2, 9, 23, 5))).toBe('09/03/2024, 23:05');
  expect(() => formatter.format('x' as never)).toThrow(expect.objectContaining({ errorID: 1034 }));
  // Null passes the type check and fails in the guarded work, which sets the status read below.
  // The fallback then throws as well.
  expect(() => formatter.format(null!)).toThrow(expect.objectContaining({ name: 'TypeError' }));
  expect([formatter.lastOperationStatus, formatter.getDateTimePattern()]).toEqual([FAILED, undefined]);
});

test('months and weekdays in the language of the device', () => {
  // The formatter below is French, so German names show that the lists follow the device and not
  // the formatter's locale.
  vi.spyOn(Capabilities, 'language', 'get').mockReturnValue('de');
  const formatter = new DateTimeFormatter('fr-FR');
  expect([...formatter.getMonthNames()]).toEqual(
    'Januar Februar März April Mai Juni Juli August September Oktober November Dezember'.split(' '),
  );
  expect([...formatter.getWeekdayNames('shortAbbreviation')]).toEqual('So Mo Di Mi Do Fr Sa'.split(' '));
});

test('the classes are reflected with what they share', () => {
  const { a } = getClassInfo('flash.globalization::CurrencyFormatter')!.fa.tr;
  // Looks for inherited names, a generated accessor and a getter of the class itself. Their order
  // and any further names do not matter.
  expect(a!.map(({ n }) => n)).toEqual(
    expect.arrayContaining(['lastOperationStatus', 'fractionalDigits', 'positiveCurrencyFormat', 'currencyISOCode']),
  );
});
