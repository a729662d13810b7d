import { as3 } from '../../../kernel/class';
import { VectorString, type Vector } from '../../vector/vectors';

/** The first region of a language is the one for everybody who names none. */
const LOCALES =
  'af-ZA ar-SA ar-AE ar-EG az-AZ be-BY bg-BG bn-BD bs-BA ca-ES cs-CZ cy-GB da-DK de-DE de-AT de-CH el-GR en-US en-AU en-CA en-GB en-IE en-IN en-NZ en-ZA es-ES es-AR es-CL es-CO es-MX es-US et-EE eu-ES fa-IR fi-FI fil-PH fr-FR fr-BE fr-CA fr-CH ga-IE gl-ES gu-IN he-IL hi-IN hr-HR hu-HU hy-AM id-ID is-IS it-IT it-CH ja-JP ka-GE kk-KZ km-KH kn-IN ko-KR lo-LA lt-LT lv-LV mk-MK ml-IN mn-MN mr-IN ms-MY mt-MT nb-NO ne-NP nl-NL nl-BE pa-IN pl-PL pt-BR pt-PT ro-RO ru-RU si-LK sk-SK sl-SI sq-AL sr-RS sv-SE sw-KE ta-IN te-IN th-TH tr-TR uk-UA ur-PK uz-UZ vi-VN zh-CN zh-HK zh-SG zh-TW zu-ZA';

/** How devices also call Norwegian, Hebrew and Indonesian. */
const otherNames = new Map([
  ['no', 'nb'],
  ['nn', 'nb'],
  ['iw', 'he'],
  ['in', 'id'],
]);

/** The entry for a requested id: the same language and region, else the same language. */
function match(locales: readonly string[], requested: string): string | undefined {
  const [name = '', ...rest] = requested.toLowerCase().split('@')[0]!.split(/[-_]/);
  const language = otherNames.get(name) ?? name;
  const region = rest.find(part => /^([a-z]{2}|\d{3})$/.test(part)) ?? (rest.includes('hant') ? 'tw' : '');
  return (
    locales.find(locale => locale.toLowerCase() === `${language}-${region}`) ??
    locales.find(locale => locale.toLowerCase().startsWith(`${language}-`))
  );
}

/** The locales that the classes of flash.globalization offer. */
export class GlobalizationLocales {
  static {
    as3(this, 'flash.__native.utils::GlobalizationLocales', {
      lazy: { LOCALES: () => VectorString.create(...LOCALES.split(' ')) },
    });
  }

  declare static readonly LOCALES: Vector<string>;

  /** The locale to use for a requested id, as language, hyphen and region. What the list doesn't know gets the user's own. */
  static getActualLocaleIDName(locales: readonly string[], requested: string | null): string {
    const own = new Intl.NumberFormat().resolvedOptions().locale;
    return match(locales, requested ?? '') ?? match(locales, own) ?? 'en-US';
  }
}
