/*
 * Checks the older document model from outside: texts are parsed and written back, and nodes are
 * moved, cloned and asked for namespaces. Comparing written markup tests parser, tree and
 * `toString` together.
 */
import { afterEach, expect, test } from 'vitest';
import { Error, TypeError } from '../../kernel/errors';
import { XML } from './XML';
import { XMLDocument } from './XMLDocument';
import { XMLNode } from './XMLNode';

// The setting belongs to the class `XML`, not to a document, so a test that turns it off would
// change what later tests parse.
afterEach(() => XML.setSettings({ ignoreComments: true }));

// Pairs of source and result. Quotes become double, an element without children ends in " />", and
// CDATA comes back as escaped text because the parser hands it out as a text.
for (const [source, written] of [
  ['<a><b>t</b></a>', '<a><b>t</b></a>'],
  ["<a x='1'/>", '<a x="1" />'],
  ['<a><b/></a>', '<a><b /></a>'],
  ['<a> <b>&lt; &amp;</b> </a>', '<a> <b>&lt; &amp;</b> </a>'],
  ['<a><![CDATA[<x>]]></a>', '<a>&lt;x&gt;</a>'],
  ['<p:a xmlns:p="u" p:x="1"><b xmlns="v"/></p:a>', '<p:a xmlns:p="u" p:x="1"><b xmlns="v" /></p:a>'],
  ['plain', 'plain'],
] as const)
  test(`${source} is written ${written}`, () => expect(String(new XMLDocument(source))).toBe(written));

test('blank texts are dropped on demand, and comments leave a gap', () => {
  const document = new XMLDocument();
  expect(String(document)).toBe('<>');
  document.ignoreWhite = true;
  document.parseXML('<a> <b> t </b> </a>');
  expect(String(document)).toBe('<a><b>t</b></a>');
  XML.setSettings({ ignoreComments: false });
  document.parseXML('<a><!-- c --></a>');
  expect(document.firstChild!.firstChild).toMatchObject({ nodeType: 3, nodeValue: '' });
  document.xmlDecl = '<?xml version="1.0"?>';
  // The empty text left by the comment counts as a child, hence `<a></a>` and not `<a />`.
  expect(String(document)).toBe('<?xml version="1.0"?><a></a>');
});

test('elements are found by their id, also after another parse', () => {
  const document = new XMLDocument('<a><b id="__proto__"/><b id="k"/></a>');
  const [first, second] = document.firstChild!.childNodes;
  document.parseXML('<c/>');
  // The map has no prototype, so even `__proto__` is a plain key, and parsing `<c/>` has not
  // emptied it.
  expect([document.idMap.__proto__, document.idMap.k]).toEqual([first, second]);
});

test('a faulty text leaves an empty document', () => {
  const document = new XMLDocument('<a/>');
  expect(() => document.parseXML('<a><b></a>')).toThrow(Error);
  // The parser sets `XML.ignoreWhitespace` to the document's false while it reads. True here shows
  // that it is put back after a failure too.
  expect([document.nodeName, document.childNodes, XML.ignoreWhitespace]).toEqual(['', [], true]);
});

test('links and the list of children stay in step', () => {
  const list = new XMLNode(1, 'r');
  const [a, b, c] = ['a', 'b', 'c'].map(name => new XMLNode(1, name)) as [XMLNode, XMLNode, XMLNode];
  // Walks the chain both ways and compares it with `childNodes`. The first call makes that array,
  // so the later calls test whether each change has updated it.
  const names = (): string[] => {
    const forward: string[] = [];
    for (let node = list.firstChild; node; node = node.nextSibling) forward.push(node.nodeName!);
    const backward: string[] = [];
    for (let node = list.lastChild; node; node = node.previousSibling) backward.unshift(node.nodeName!);
    expect([backward, list.childNodes.map(node => node.nodeName)]).toEqual([forward, forward]);
    return forward;
  };
  expect(names()).toEqual([]);
  list.appendChild(a);
  list.appendChild(c);
  list.insertBefore(b, c);
  // `a` is a child already, so it stays first instead of moving to the end.
  list.appendChild(a);
  expect(names()).toEqual(['a', 'b', 'c']);
  b.appendChild(a);
  expect(names()).toEqual(['b', 'c']);
  expect(() => a.appendChild(list)).toThrow('XML recursion failure');
  // With null this takes the path of `appendChild`, which refuses `b` because it holds `a`.
  expect(() => a.insertBefore(b, null)).toThrow('XML recursion failure');
  // `b` is already a child of the list, which raises the same error as a foreign `before`.
  expect(() => list.insertBefore(b, c)).toThrow('The before XMLNode parameter must be a child of the caller.');
  expect(() => list.appendChild({} as any)).toThrow(TypeError);
  c.removeNode();
  expect(names()).toEqual(['b']);
});

test('a clone has attributes of its own', () => {
  const node = new XMLDocument('<a x="1"><b/></a>').firstChild!;
  const [flat, deep] = [node.cloneNode(false), node.cloneNode(true)];
  flat.attributes.x = 2;
  expect([String(node), String(flat), String(deep)]).toEqual([
    '<a x="1"><b /></a>',
    '<a x="2" />',
    '<a x="1"><b /></a>',
  ]);
});

test('prefixes are looked up on the way to the top', () => {
  const node = new XMLDocument('<a xmlns="u" xmlns:p="v"><p:b/></a>').firstChild!.firstChild!;
  expect([node.prefix, node.localName, node.namespaceURI]).toEqual(['p', 'b', 'v']);
  expect(['p', '', 'q'].map(prefix => node.getNamespaceForPrefix(prefix))).toEqual(['v', 'u', null]);
  expect(['v', 'u', 'w'].map(uri => node.getPrefixForNamespace(uri))).toEqual(['p', '', null]);
});
