/*
 * Writes XML as text in a fixed form and takes a signature out of a copy of its document. A single
 * node is serialized and passed to the hook c14nTransform, while a list is finished here with a
 * regular expression and needs no hook. Both write with the global XML.prettyPrinting switched off
 * for that moment.
 */
import { XML } from '../../core/xml/XML';
import { XMLList } from '../../core/xml/XMLList';
import { as3 } from '../../kernel/class';
import { Error } from '../../kernel/errors';
import { api, native } from '../../kernel/metaTags';
import { surface } from '../../kernel/surface';
import { strict } from '../../kernel/types';

/** One text for XML that means the same. */
export class XMLCanonicalizer extends surface(Object, {
  hooks: { c14nTransform: ['String', 'String'] },
}) {
  static {
    as3(this, 'flash.security::XMLCanonicalizer', {
      meta: [api('661'), native('XMLCanonicalizerObject', 'XMLCanonicalizerClass', { construct: 'native' })],
    });
  }

  CanonicalizeXML(xml: XML): string {
    const node = strict(xml, XML)!;
    // The hook runs inside the callback too, so the setting is restored after its failure as well.
    // A null answer becomes an Error that quotes the text.
    return unformatted(() => {
      const text = node.toXMLString();
      return this.c14nTransform(text) ?? fail(text);
    });
  }

  /** Writes empty elements with both their tags; everything else stays as it is. */
  CanonicalizeXMLList(list: XMLList): string {
    const nodes = strict(list, XMLList)!;
    // $1 is the element name and $2 its attributes, which therefore stay in the opening tag and
    // are not repeated in the closing one.
    return unformatted(() => nodes.toXMLString()).replace(/<([^\s/<>]+)([^<>]*)\/>/g, '<$1$2></$1>');
  }
}

function fail(text: string): never {
  throw new Error(`error encountered while canonicalizing ${text}`);
}

function unformatted(write: () => string): string {
  // Shared by all XML, so the caller's value is saved and put back whether write returns or
  // throws.
  const { prettyPrinting } = XML;
  XML.prettyPrinting = false;
  try {
    return write();
  } finally {
    XML.prettyPrinting = prettyPrinting;
  }
}

/** Takes the signature out of the document that it signs. */
export class XMLSignatureEnvelopedTransformer {
  static {
    as3(this, 'flash.security::XMLSignatureEnvelopedTransformer', {
      meta: [
        api('661'),
        native('XMLSignatureEnvelopedTransformerObject', 'XMLSignatureEnvelopedTransformerClass', {
          construct: 'native',
        }),
      ],
    });
  }

  transform(signature: XML, document: XML): XML {
    const signed = strict(signature, XML)!;
    const copy = strict(document, XML)!.copy();
    // Both the name and the whole content must match, so other signatures stay. Nodes are removed
    // from the copy only; the caller's document keeps its signature.
    for (const node of copy.descendants('*').__iterator(true) as XML[])
      if (node.localName() === 'Signature' && node.__equals(signed)) node.parent()?.__removeChild(node);
    return copy;
  }
}
