/*
 * Builds a tree of nodes from a text and writes it back. `parseXML` empties the document, pulls
 * tags from an `XMLParser` one at a time and hangs each new node under the innermost open element.
 * Any failure empties the document again before the error is raised, so no half-built tree
 * remains.
 */
import { as3 } from '../../kernel/class';
import { Error } from '../../kernel/errors';
import { XMLNode } from './XMLNode';
import { XMLNodeType } from './XMLNodeType';
import { END_OF_DOCUMENT, XMLParser } from './XMLParser';
import { XMLTag } from './XMLTag';

const { CDATA_NODE, DOCUMENT_TYPE_NODE, ELEMENT_NODE, TEXT_NODE, XML_DECLARATION } = XMLNodeType;

/**
 * Failures that `parseXML` finds itself. They share `errorIds` with the statuses of the parser and
 * must differ from those.
 */
const UNTERMINATED_ELEMENT = -9;
const ELEMENT_NEVER_BEGUN = -10;

/** How a parse ended, and the error that it raises then. */
const errorIds = new Map([
  [-2, 1091],
  [-3, 1092],
  [-4, 1093],
  [-5, 1094],
  [-6, 1090],
  [-7, 1000],
  [-8, 1095],
  [UNTERMINATED_ELEMENT, 1096],
  [ELEMENT_NEVER_BEGUN, 2070],
]);

/** A document of the older model: a node without a name above the root element. */
export class XMLDocument extends XMLNode {
  static {
    as3(this, 'flash.xml::XMLDocument');
  }

  xmlDecl: any;
  docTypeDecl: any;
  /** Elements by the value of their attribute "id". A new parse adds to it. */
  idMap: Record<string, XMLNode>;
  /** Trims texts when parsing, and drops those that are blank. */
  ignoreWhite: boolean;

  /**
   * The fields are set before parsing because `parseXML` reads `ignoreWhite` and fills `idMap`. A
   * source given here is therefore read with its blanks kept.
   */
  constructor(source: string | null = null) {
    super(ELEMENT_NODE, null);
    this.xmlDecl = null;
    this.docTypeDecl = null;
    this.idMap = Object.create(null) as Record<string, XMLNode>;
    this.ignoreWhite = false;
    if (source !== null) this.parseXML(source);
  }

  createElement(name: string): XMLNode {
    return new XMLNode(ELEMENT_NODE, name);
  }

  createTextNode(text: string): XMLNode {
    return new XMLNode(TEXT_NODE, text);
  }

  parseXML(source: string): void {
    this.clear();
    const parser = new XMLParser();
    parser.startParse(source, this.ignoreWhite);

    const tag = new XMLTag();
    // The open elements, innermost last. The document lies at the bottom and is never popped.
    const open: XMLNode[] = [this];
    let failure = 0;
    let status = parser.getNext(tag);
    for (; status === 0; status = parser.getNext(tag)) {
      const current = open[open.length - 1]!;
      const value = tag.value!;
      if (tag.type === TEXT_NODE || tag.type === CDATA_NODE) current.appendChild(this.createTextNode(value));
      else if (tag.type === XML_DECLARATION) this.xmlDecl = `${this.xmlDecl ?? ''}<?${value}?>`;
      else if (tag.type === DOCUMENT_TYPE_NODE) this.docTypeDecl = value;
      else if (tag.type === ELEMENT_NODE && !value.startsWith('/')) {
        // For `<a><b/></a>` the tags are "a", "b" and "/a": `a` is appended and pushed, `b` is
        // only appended since no closing tag follows, and "/a" pops `a`.
        const element = this.createElement(value);
        element._attributes = tag.attrs;
        // Of several elements with the same id the last one wins.
        if (tag.attrs && 'id' in tag.attrs) this.idMap[String(tag.attrs.id)] = element;
        current.appendChild(element);
        if (!tag.empty) open.push(element);
      } else if (tag.type === ELEMENT_NODE) {
        if (open.length > 1 && value.slice(1) === current.nodeName) open.pop();
        else failure = ELEMENT_NEVER_BEGUN;
      }
    }
    // A status other than the regular end outranks a mismatch found in the loop.
    if (status !== END_OF_DOCUMENT) failure = status;
    else if (open.length > 1) failure = UNTERMINATED_ELEMENT;
    if (failure === 0) return;
    this.clear();
    this.nodeName = '';
    Error.throwError(Error, errorIds.get(failure) ?? 2071);
  }

  private clear(): void {
    // Needs the copy: `removeNode` splices the very array that `childNodes` returns, and the loop
    // would skip children.
    for (const child of this.childNodes.slice()) child.removeNode();
    this._attributes = null;
    this.xmlDecl = null;
    this.docTypeDecl = null;
  }

  override toString(): string {
    return `${this.xmlDecl ?? ''}${this.docTypeDecl ?? ''}${this.firstChild ? this.childNodes.join('') : '<>'}`;
  }
}
