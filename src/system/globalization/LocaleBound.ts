import { GlobalizationLocales } from '../../core/utils/text/GlobalizationLocales';
import { VectorString, type Vector } from '../../core/vector/vectors';
import type { MetaTag } from '../../kernel/class';
import { native, version } from '../../kernel/metaTags';
import { as } from '../../kernel/types';
import { LastOperationStatus } from './constants';

/** The tags of the package's classes. */
export const tagsOf = (name: string): MetaTag[] => [native(`${name}Object`, `${name}Class`), version('10.1')];

/** The locales that a service of the browser knows, of those that we offer. */
export const supportedBy = (service: { supportedLocalesOf(locales: string[]): string[] }): Vector<string> =>
  VectorString.from(service.supportedLocalesOf([...GlobalizationLocales.LOCALES])) as Vector<string>;

/** What works by the rules of one locale. Trouble is no exception here: the last operation's status tells of it. */
export abstract class LocaleBound {
  /** @internal */
  declare static readonly sSupportedLocales: Vector<string>;

  /** @internal */
  readonly __requestedLocaleIDName: string | null;
  /** @internal */
  readonly __actualLocaleIDName: string;
  private __lastOperationStatus: string = LastOperationStatus.NO_ERROR;

  constructor(requestedLocaleIDName: string | null) {
    const { sSupportedLocales } = new.target as unknown as typeof LocaleBound;
    this.__requestedLocaleIDName = as(requestedLocaleIDName, String);
    this.__actualLocaleIDName = GlobalizationLocales.getActualLocaleIDName(
      sSupportedLocales,
      this.__requestedLocaleIDName,
    );
  }

  static getAvailableLocaleIDNames(): Vector<string> {
    return this.sSupportedLocales.concat() as Vector<string>;
  }

  get requestedLocaleIDName(): string | null {
    return this.__requestedLocaleIDName;
  }

  get actualLocaleIDName(): string {
    return this.__actualLocaleIDName;
  }

  get lastOperationStatus(): string {
    return this.__lastOperationStatus;
  }

  /** @internal Answers what the work gives or, where that fails, the fallback. The status then tells of it. */
  __guard<T>(work: () => T, fallback: () => T): T {
    try {
      const result = work();
      this.__lastOperationStatus = LastOperationStatus.NO_ERROR;
      return result;
    } catch {
      this.__lastOperationStatus = LastOperationStatus.ERROR_CODE_UNKNOWN;
      return fallback();
    }
  }
}
