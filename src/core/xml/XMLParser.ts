/*
 * Reads a whole source at once with `XML` and flattens the resulting tree into a list of tags,
 * which `getNext` then hands out in document order. `startParse` has to come first and drops what
 * an earlier source left. The status stays at 0 while there are tags and keeps its value once
 * below 0.
 */
import { as3 } from '../../kernel/class';
import { strict } from '../../kernel/types';
import type { QName } from './QName';
import { XML } from './XML';
import type { Attributes } from './XMLNode';
import { XMLNodeType } from './XMLNodeType';
import { XMLTag } from './XMLTag';

const { ELEMENT_NODE, TEXT_NODE } = XMLNodeType;

export const END_OF_DOCUMENT = -1;
const UNREADABLE = -3;

const written = ({ _prefix, _localName }: QName): string => (_prefix ? `${_prefix}:${_localName}` : _localName);

/** Turns a document into a sequence of tags. */
export class XMLParser {
  static {
    as3(this, 'flash.xml::XMLParser', { final: true });
  }

  /** @internal */
  __tags: XMLTag[] = [];
  /** @internal The next tag to hand out. */
  __pos: int = 0;
  /** @internal Below 0 once the sequence has ended or failed. */
  __status: int = 0;

  startParse(source: string, ignoreWhite: boolean): void {
    this.__tags = [];
    this.__pos = 0;
    this.__status = 0;
    const { ignoreWhitespace } = XML;
    // The setting is shared by all users of `XML`, so it is borrowed for this one call and put
    // back even when reading fails.
    XML.ignoreWhitespace = ignoreWhite;
    try {
      this.flatten(new XML(source));
    } catch {
      // Whatever goes wrong while reading ends in this one status; the reason is lost.
      this.__status = UNREADABLE;
    } finally {
      XML.ignoreWhitespace = ignoreWhitespace;
    }
  }

  /** Copies the next tag into `tag` and answers 0, or a status below 0 when there is none. */
  getNext(tag: XMLTag): int {
    const target = strict(tag, XMLTag)!;
    // The end shows one call after the last tag: with three tags the fourth call answers -1.
    if (this.__status === 0 && this.__pos === this.__tags.length) this.__status = END_OF_DOCUMENT;
    if (this.__status === 0) target.__copyFrom(this.__tags[this.__pos++]!);
    return this.__status;
  }

  private flatten(node: XML): void {
    // A comment that `XML` has kept also lands here and becomes an empty text.
    if (node._nodeKind !== 'element') {
      this.__tags.push(new XMLTag(TEXT_NODE, false, node.toString()));
      return;
    }
    const attributes: Attributes = Object.create(null);
    // Declarations come before the other attributes, whatever their order in the source.
    for (const { _prefix, _uri } of node._namespaces) attributes[_prefix ? `xmlns:${_prefix}` : 'xmlns'] = _uri;
    for (const { _name, _value } of node._attributes) attributes[written(_name!)] = _value;
    const name = written(node._name!);
    const isEmpty = node._children.length === 0;
    this.__tags.push(new XMLTag(ELEMENT_NODE, isEmpty, name, Object.keys(attributes).length > 0 ? attributes : null));
    for (const child of node._children) this.flatten(child);
    // `<a><b>t</b></a>` yields "a", "b", "t", "/b", "/a". An empty element gets no closing tag, as
    // its `empty` flag tells.
    if (!isEmpty) this.__tags.push(new XMLTag(ELEMENT_NODE, false, `/${name}`));
  }
}
