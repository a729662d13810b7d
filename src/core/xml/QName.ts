import { as3 } from '../../kernel/class';
import { as } from '../../kernel/types';
import { Namespace } from './Namespace';

/** A name within a namespace. The local name "*" and the namespace "*" stand for any. */
export class QName {
  static {
    as3(this, 'QName');
  }

  /** @internal Null shows as the namespace "*". */
  _uri: string | null;
  /** @internal */
  _localName: string;
  /** @internal */
  _prefix: string | null | undefined;
  /** @internal True for names of attributes. */
  _isAttribute: boolean;

  /** `()`, `(name)` or `(namespace, name)`. A lone name has no namespace, even when it is taken from another name. */
  constructor(...values: [] | [name: unknown] | [namespace: unknown, name: unknown]) {
    const [namespace, name] = values.length < 2 ? ['', values[0]] : values;
    this._uri = '';
    this._localName = '';
    this._prefix = undefined;
    this._isAttribute = false;

    if (namespace instanceof QName || namespace instanceof Namespace) {
      this._uri = namespace._uri ?? String(namespace);
      this._prefix = as(namespace._prefix, String);
    } else if (namespace !== undefined) this._uri = typeof namespace === 'string' ? namespace : null;

    if (name instanceof QName) this._localName = name._localName;
    else if (name !== undefined) this._localName = name === null ? 'null' : (name as string);
  }

  get uri(): any {
    return this._uri;
  }
  set uri(value: any) {
    this._uri = as(value, String);
  }

  get localName(): string {
    return this._localName;
  }
  set localName(value: string) {
    this._localName = as(value, String)!;
  }

  get prefix(): any {
    return this._prefix;
  }
  set prefix(value: any) {
    this._prefix = value;
  }

  toString(): string {
    return this._uri === '' ? String(this._localName) : `${this._uri ?? '*'}::${this._localName}`;
  }

  valueOf(): this {
    return this;
  }

  /** @internal The namespace that the name stands for: one of the list, with the same prefix if possible, or a new one. */
  __getNamespace(list: readonly Namespace[] = []): Namespace {
    const same = list.filter(namespace => namespace._uri === this._uri);
    return (
      same.find(namespace => (namespace._prefix ?? '') === (this._prefix ?? '')) ??
      same[same.length - 1] ??
      (this._prefix ? new Namespace(this._prefix, this._uri) : new Namespace(this._uri))
    );
  }

  /** @internal Whether one of the names selects the other. */
  __matches(other: QName, localOnly: boolean): boolean {
    const anyName = this._localName === '*' || other._localName === '*';
    const sameName = anyName || this._localName === other._localName;
    if (this._uri === '*' || other._uri === '*' || localOnly) return sameName;
    return sameName && this._uri === other._uri;
  }

  /** @internal */
  __equals(other: QName, localOnly: boolean): boolean {
    if (this._localName !== other._localName) return false;
    return localOnly || (this._uri === other._uri && (this._prefix ?? null) === (other._prefix ?? null));
  }
}
