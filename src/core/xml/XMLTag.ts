import { as3 } from '../../kernel/class';
import { as, strict } from '../../kernel/types';
import type { Attributes } from './XMLNode';

/** One step of a document that is read tag by tag. */
export class XMLTag {
  static {
    as3(this, 'flash.xml::XMLTag', { final: true });
  }

  /** One of `XMLNodeType`. */
  type: uint;
  /** True for an element that no closing tag follows. */
  empty: boolean;
  /** The name of an element, with "/" in front where it ends; or a text. */
  value: string | null;
  attrs: Attributes | null;

  constructor(type: uint = 0, empty: boolean = false, value: string | null = null, attrs: Attributes | null = null) {
    this.type = type >>> 0;
    this.empty = Boolean(empty);
    this.value = as(value, String);
    this.attrs = attrs;
  }

  /** @internal */
  __copyFrom(tag: XMLTag): this {
    const { type, empty, value, attrs } = strict(tag, XMLTag)!;
    this.type = type;
    this.empty = empty;
    this.value = value;
    this.attrs = attrs;
    return this;
  }
}
