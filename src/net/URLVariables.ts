import { as3 } from '../kernel/class';
import { Error, TypeError } from '../kernel/errors';
import { as } from '../kernel/types';

/**
 * The names and values of a query or form, as members of the object. Any name may come: one like "toString" hides what the
 * object has from its class, so the runtime itself calls `URLVariables.prototype.toString.call(variables)`.
 */
export class URLVariables {
  static {
    as3(this, 'flash.net::URLVariables', { dynamic: true });
  }

  [name: string]: any;

  constructor(source: string | null = null) {
    const text = as(source, String);
    if (text !== null) decode(this, text);
  }

  /** Adds to what the object holds. A name that comes again gets a list of its values. */
  decode(source: string): void {
    decode(this, as(source, String) ?? Error.throwError(TypeError, 1009));
  }

  /** The variables as a query. */
  toString(): string {
    return Object.keys(this)
      .flatMap(name => [this[name]].flat().map(value => `${encode(name)}=${encode(value)}`))
      .join('&');
  }
}

function decode(target: URLVariables, source: string): void {
  pairsOf(source).forEach((value, name) => {
    const held = Object.getOwnPropertyDescriptor(target, name);
    // Not by assignment, which would reach what the object inherits.
    Object.defineProperty(target, name, {
      value: held ? [held.value, value].flat() : value,
      writable: true,
      enumerable: true,
      configurable: true,
    });
  });
}

function pairsOf(source: string): URLSearchParams {
  // Much else passes for an address too: "xml:lang=en" would be one without a query.
  if (/^[a-z][a-z\d+.-]*:\/\//i.test(source))
    try {
      return new URL(source).searchParams;
    } catch {
      // No address after all.
    }
  const query = source.indexOf('?');
  const isInName = query >= 0 && !source.slice(0, query).includes('=');
  return new URLSearchParams(`?${isInName ? source.slice(query + 1) : source}`);
}

/** Half of a character, as it remains of an emoji that was cut, has no bytes to write. */
const encode = (value: unknown): string => encodeURIComponent(String(value).replace(/[\ud800-\udfff]/gu, '\ufffd'));
