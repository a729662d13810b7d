import { as3 } from '../../kernel/class';
import { as } from '../../kernel/types';
import { isXMLName } from './isXMLName';
import { QName } from './QName';

/**
 * The address of a namespace with the prefix that stands for it in a document. Without a given prefix it is undefined,
 * which some operations tell apart from null.
 */
export class Namespace {
  static {
    as3(this, 'Namespace');
  }

  /** @internal */
  _prefix: string | null | undefined;
  /** @internal */
  _uri: string | null;

  /** `()`, `(uri)`, `(namespace)` or `(prefix, uri)`. A URI alone is the prefix too where it can be one. */
  constructor(...values: [] | [uri: unknown] | [prefix: unknown, uri: unknown]) {
    const [first] = values;
    if (values.length === 1 && first instanceof Namespace) {
      this._prefix = as(first._prefix, String);
      this._uri = as(first._uri, String);
      return;
    }
    const uri = values.length === 0 ? '' : values[values.length - 1];
    this._prefix = values.length === 0 || first === '' || isXMLName(first) ? String(first ?? '') : undefined;
    this._uri = String((uri instanceof QName ? uri._uri : null) ?? uri);
  }

  get prefix(): any {
    return this._prefix;
  }
  set prefix(value: any) {
    this._prefix = as(value, String);
  }

  get uri(): string | null {
    return this._uri;
  }
  set uri(value: string | null) {
    this._uri = as(value, String);
  }

  toString(): string {
    return this._uri!;
  }

  valueOf(): this {
    return this;
  }
}
