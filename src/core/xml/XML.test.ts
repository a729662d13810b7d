/*
 * Pins down how XML nodes and lists are read, queried, edited and written. Most tests parse a
 * short markup, act on the node and compare the markup it then writes; tables of such cases are
 * turned into one test per row. Nodes are mostly handled as untyped values, because children and
 * attributes are reached as properties. The settings are shared by the whole class, so they are
 * put back after each test, and pretty printing is off by default to keep expected markup on one
 * line.
 */
import { afterEach, beforeEach, expect, test } from 'vitest';
import { TypeError } from '../../kernel/errors';
import { valuesOf } from '../../kernel/iteration';
import { is } from '../../kernel/types';
import { Namespace } from './Namespace';
import { QName } from './QName';
import { XML } from './XML';
import { XMLList } from './XMLList';

/**
 * Restored after each test, so a test may switch a setting without undoing it. The pretty printing
 * tests also apply it to get indentation back.
 */
const defaults = {
  ignoreComments: true,
  ignoreProcessingInstructions: true,
  ignoreWhitespace: true,
  prettyPrinting: true,
  prettyIndent: 2,
};
beforeEach(() => XML.setSettings({ prettyPrinting: false }));
afterEach(() => XML.setSettings(defaults));

/** A node as scripts use it. */
const xml = (text?: unknown): any => new XML(text);
/**
 * Shows the raw value instead of the markup, which tells null from the empty text.
 */
const kindAndValue = (text?: unknown): unknown[] => {
  const node = new XML(text);
  return [node.nodeKind(), node.__getValue()];
};

test('what a text becomes', () => {
  expect(kindAndValue()).toEqual(['text', null]);
  expect(kindAndValue(null)).toEqual(['text', null]);
  expect(kindAndValue('')).toEqual(['text', '']);
  expect(kindAndValue('plain')).toEqual(['text', 'plain']);
  // Text around a CDATA section does not make an element, so the whole input is kept as the raw
  // value, with its blanks and delimiters.
  expect(kindAndValue('  <![CDATA[x]]>tail')).toEqual(['text', '  <![CDATA[x]]>tail']);
  // Comments are ignored by default, so nothing is left but an empty text.
  expect(kindAndValue('<!-- c -->')).toEqual(['text', '']);
  XML.setSettings({ ignoreComments: false });
  // Once comments are kept, a lone one becomes the node itself and the line break behind it is
  // dropped. Real text behind it, as in the next case, is refused.
  expect(kindAndValue('<!-- c -->\n')).toEqual(['comment', ' c ']);
  expect(() => xml('<!-- c -->x')).toThrow('XML parser failure: ');
});

// Each pair gives an input and the markup written for it. Blanks at the edge of a text go, so the
// one between "]]>" and "&amp;" is lost. A line break in an attribute must stay "&#10;", because a
// reader would turn a raw one into a blank.
for (const [text, markup] of [
  ['<hr/>', '<hr/>'],
  ['<a />', '<a/>'],
  ["<a b='1'/>", '<a b="1"/>'],
  ['<!-- c --><a/>', '<a/>'],
  ['<!-- x --><root>1</root><!-- y -->', '<root>1</root>'],
  ['<a> <b/> <!-- c --> </a>', '<a><b/></a>'],
  ['<a b="&quot;&lt;&amp;&#10;">&lt;&amp;&gt;</a>', '<a b="&quot;&lt;&amp;&#10;">&lt;&amp;&gt;</a>'],
  ['<a><![CDATA[x<y]]> &amp; z</a>', '<a><![CDATA[x<y]]>&amp; z</a>'],
  ['<a xmlns="u" xmlns:p="u"><b/></a>', '<a xmlns:p="u" xmlns="u"><b/></a>'],
  ['<a xml:lang="de"/>', '<a xml:lang="de"/>'],
] as const)
  test(`${text} is written ${markup}`, () => {
    expect(xml(text).toXMLString()).toBe(markup);
    // A node built from a node must equal one parsed afresh, so copying may lose nothing that
    // parsing found.
    expect(xml(xml(text)).__equals(xml(text))).toBe(true);
  });

test('whitespace, comments and instructions stay on demand', () => {
  XML.setSettings({ ignoreWhitespace: false, ignoreComments: false, ignoreProcessingInstructions: false });
  const text = '<a> <b/> <!--c--><?t d?></a>';
  // With all three settings off, the input itself is the expected output.
  expect(xml(text).toXMLString()).toBe(text);
});

test('the text of simple content, the markup of other', () => {
  XML.setSettings({ ignoreComments: false });
  // Simple content gives its bare text: the comment is skipped and the CDATA section opened, so
  // "x" and "<b>" make "x<b>". One child element, as in the next case, switches to full markup.
  expect(String(xml('<a>x<!-- c --><![CDATA[<b>]]></a>'))).toBe('x<b>');
  expect(String(xml('<a>x<b/></a>'))).toBe('<a>x<b/></a>');
  expect(String(xml('  <![CDATA[a<b]]>c'))).toBe('a<bc');
});

test('pretty printing', () => {
  XML.setSettings(defaults);
  // An element with only text stays on one line and its text is trimmed, so "  x  " becomes "x".
  // Child elements go on lines of their own, two blanks deeper per level.
  expect(xml('<a><b>  x  </b><c><d/></c></a>').toXMLString()).toBe(
    ['<a>', '  <b>x</b>', '  <c>', '    <d/>', '  </c>', '</a>'].join('\n'),
  );
});

test('namespaces are declared where they are needed', () => {
  const a = XML.__element(new QName('urn:x', 'a'), '');
  // The element was built without a declaration, so the writer adds one for its URI. The child
  // appended next has the same URI and needs none of its own.
  expect(a.toXMLString()).toBe('<a xmlns="urn:x"/>');
  a.appendChild(XML.__element(new QName('urn:x', 'b'), ''));
  expect(a.toXMLString()).toBe('<a xmlns="urn:x"><b/></a>');
  // A part of a document can be read again on its own.
  const part = xml('<p:a xmlns:p="u"><p:b p:c="1"/></p:a>').b[0];
  // The prefix is declared on the parent only, so the part must bring the declaration along when
  // it is written alone.
  expect(part.toXMLString()).toBe('<p:b xmlns:p="u" p:c="1"/>');
  expect(xml(part).__equals(part)).toBe(true);
  // What is declared anew on the way hides the outer meaning.
  const outer = xml('<a xmlns="u"><b xmlns="v"/></a>');
  outer.b[0].appendChild(xml('<a xmlns="u"/>'));
  expect(outer.toXMLString()).toBe('<a xmlns="u"><b xmlns="v"><a xmlns="u"/></b></a>');
});

test('queries by name, kind and place', () => {
  const doc = new XML('<r id="7"><a>1</a><b><a>2</a></b><a>3</a>text</r>');
  expect(doc.child('a').toXMLString()).toBe('<a>1</a><a>3</a>');
  expect(doc.descendants('a').length()).toBe(3);
  // Texts count as descendants, but the root and its attribute do not: four elements and four
  // texts make 8.
  expect(doc.descendants().length()).toBe(9 - 1);
  expect(doc.child('@id').toString()).toBe('7');
  expect([doc.attribute('id').toString(), doc.attribute('@id').toString()]).toEqual(['7', '7']);
  expect(doc.descendants('@id').length()).toBe(1);
  // A single node acts as a list of one: index 0 is the node itself and any other index gives
  // null, even when it is written as a text.
  expect([doc.child(0)![0], doc.child('1'), doc.child(1)]).toEqual([doc, null, null]);
  expect([doc.elements().length(), doc.children().length(), doc.text().toString()]).toEqual([3, 4, 'text']);
  expect([doc.hasOwnProperty('id'), doc.hasOwnProperty('b'), doc.hasOwnProperty('c')]).toEqual([true, true, false]);
  const texts = doc as any;
  // The String variants join the texts of what they find: the direct children "a" give "1" and
  // "3", so "13". With the nested one, descendants give "123".
  expect([texts.child__String('a'), texts.child__String(0), texts.child__String(1)]).toEqual(['13', String(doc), '']);
  expect([texts.descendants__String('a'), texts.child('b').child__String('a')]).toEqual(['123', '2']);
  expect(() => doc.elements('1')).toThrow('invalid element name');
  // A name without a prefix finds the child although that one lies in a namespace.
  expect(new XML('<x:a xmlns:x="u"><x:b/></x:a>').child('b').length()).toBe(1);
  const item = doc.child('b').child('a')[0]!;
  expect([item.parent()!.localName(), item.childIndex()]).toEqual(['b', 0]);
  // With a second argument the value must match too.
  expect([doc.__hasAttribute('id'), doc.__hasAttribute('id', '7'), doc.__hasAttribute('id', '8')]).toEqual([
    true,
    true,
    false,
  ]);
});

test('a copy stands alone', () => {
  const doc = xml('<r xmlns:p="u"><p:a b="1"/></r>');
  const copy = doc.a[0].copy();
  // The copy has no parent, yet equals its source. The edits that follow must not reach the
  // original document.
  expect([copy.parent(), copy.__equals(doc.a[0])]).toEqual([null, true]);
  copy.setLocalName('c');
  copy['@b'] = 2;
  expect(doc.toXMLString()).toBe('<r xmlns:p="u"><p:a b="1"/></r>');
  // Compared in both directions, so an empty attribute is not mistaken for a missing one,
  // whichever side holds it.
  expect([xml('<a b=""/>').__equals(xml('<a b="1"/>')), xml('<a b="1"/>').__equals(xml('<a b=""/>'))]).toEqual([
    false,
    false,
  ]);
});

test('a node made from another is its copy', () => {
  const a = xml('<a b="&lt;"> x &lt; y</a>');
  expect([a.__equals(xml(a)), xml(a) === a]).toEqual([true, false]);
  // The value is already unescaped to "<" when it is taken over. It must stay a text and not be
  // parsed again as the start of a tag.
  expect([String(xml(a.text()[0])), String(xml(a['@b'])), String(xml(a.text()))]).toEqual(['x < y', '<', 'x < y']);
  // A list can become a node only if it holds one root.
  expect(() => xml(new XMLList('<a/><b/>'))).toThrow('a second root element');
});

test('texts side by side become one', () => {
  const a = xml('<a/>');
  // Inserting does not merge: the blank and "abc" stay two texts until normalize joins them.
  for (const text of [' ', 'abc']) a.insertChildBefore(null, xml(text));
  expect(a.children().length()).toBe(2);
  expect(String(a.normalize())).toBe(' abc');
  expect(a.children().length()).toBe(1);
  const moved = xml('<r>a<x/>b</r>');
  // Taking x out leaves "a" and "b" side by side. They become one text, so with x at the end there
  // are two children, not three.
  moved.appendChild(moved.x[0]);
  expect(moved.children().length()).toBe(2);
});

// Each row holds a title, the markup before, the markup after and the edit. A moved child leaves
// its old place first: putting a behind c in a, b, c gives b, c, a. An appended text joins a text
// before it, but behind an element it is wrapped in a new element of the same name. A reference
// node that is no child of the root changes nothing, and index 9 in a list of one child means the
// end.
for (const [edit, before, after, change] of [
  [
    'a text takes the name of the last element',
    '<r><b/></r>',
    '<r><b/><b>x &lt; &amp;</b></r>',
    r => r.appendChild(xml('<t>x &lt; &amp;</t>').text()),
  ],
  ['a text joins the one before', '<r>a</r>', '<r>ab</r>', r => r.appendChild('b')],
  ['a number is a text too', '<r/>', '<r>5</r>', r => r.appendChild(5)],
  ['a child moves', '<r><a><x/></a><b/></r>', '<r><a/><b><x/></b></r>', r => r.b[0].appendChild(r.a.x[0])],
  ['a child moves to the end', '<r><a/><b/></r>', '<r><b/><a/></r>', r => r.appendChild(r.a[0])],
  ['a list goes to the front', '<r><c/></r>', '<r><a/><b/><c/></r>', r => r.prependChild(new XMLList('<a/><b/>'))],
  ['behind one child', '<r><a/><b/></r>', '<r><a/><x/><b/></r>', r => r.insertChildAfter(r.a[0], xml('<x/>'))],
  [
    'behind a child that stands further on',
    '<r><a/><b/><c/></r>',
    '<r><b/><c/><a/></r>',
    r => r.insertChildAfter(r.c[0], r.a[0]),
  ],
  ['behind none', '<r><a/></r>', '<r><x/><a/></r>', r => r.insertChildAfter(null, xml('<x/>'))],
  ['behind a stranger', '<r><a/></r>', '<r><a/></r>', r => r.insertChildAfter(xml('<a/>'), xml('<x/>'))],
  ['before one child', '<r><a/><b/></r>', '<r><a/><x/><b/></r>', r => r.insertChildBefore(r.b[0], xml('<x/>'))],
  ['all children', '<r><a/>t</r>', '<r><x/><y/></r>', r => r.setChildren(new XMLList('<x/><y/>'))],
  [
    'a list for one child',
    '<r><a/><b/><c/></r>',
    '<r><a/><x/><y/><c/></r>',
    r => r.__replaceChildAt(1, new XMLList('<x/><y/>')),
  ],
  ['nothing for one child', '<r><a/><b/></r>', '<r><a/></r>', r => r.__replaceChildAt(1, new XMLList())],
  ['beyond the end', '<r><a/></r>', '<r><a/><x/></r>', r => r.__replaceChildAt(9, xml('<x/>'))],
  ['by name', '<r><a/><b/><a/></r>', '<r><x/><b/></r>', r => r.replace('a', xml('<x/>'))],
] as [string, string, string, (root: any) => unknown][])
  test(`edit: ${edit}`, () => {
    const root = xml(before);
    change(root);
    expect(root.toXMLString()).toBe(after);
  });

test('a node cannot hold itself', () => {
  const root = xml('<r><a/></r>');
  // The root is offered to its own child, which would close a circle and make every walk through
  // the tree endless.
  for (const edit of ['appendChild', 'prependChild', 'setChildren'])
    expect(() => root.a[0][edit](root)).toThrow('cannot assign parent xml as child');
  // Unlike appendChild, this method takes no plain text.
  expect(() => root.insertChildAfter(null, 'x')).toThrow(TypeError);
  // The refused edits must leave the tree as it was.
  expect(root.toXMLString()).toBe('<r><a/></r>');
});

// Rows as above, but the edit is a property write or a delete. Writing r.i with two i elements
// changes the first in place and removes the second. A text is never parsed, so "a < b<c/>" ends
// up escaped. The undeclared prefix in "q:b" is dropped and b gets no namespace. Reading the
// missing r.a.b still gives something to write to, and the write of c then creates the whole path.
// Index 5 behind two a elements adds a third right after them, before b.
for (const [expression, before, after, write] of [
  ['new child', '<r><a/></r>', '<r><a/><b>5</b></r>', r => (r.b = 5)],
  ['child in place of all of its name', '<r><a/><i/><b/><i/></r>', '<r><a/><i>5</i><b/></r>', r => (r.i = 5)],
  ['a text with markup stays a text', '<r/>', '<r><note>a &lt; b&lt;c/&gt;</note></r>', r => (r.note = 'a < b<c/>')],
  ['elements', '<r><a/><i/><b/></r>', '<r><a/><x/><y/><b/></r>', r => (r.i = new XMLList('<x/><y/>'))],
  ['an attribute as the text of a child', '<r id="7"/>', '<r id="7"><i>7</i></r>', r => (r.i = r['@id'])],
  [
    'the names of methods',
    '<r><name>a</name></r>',
    '<r><name>b</name><copy>c</copy></r>',
    r => ((r.name = 'b'), (r.copy = 'c')),
  ],
  ['what is no name', '<r/>', '<r/>', r => ((r['a b'] = 1), (r['@c d="'] = 1))],
  [
    'with a prefix',
    '<r xmlns:p="u"/>',
    '<r xmlns:p="u" xml:lang="de"><p:a>1</p:a><b>2</b></r>',
    r => ((r['p:a'] = 1), (r['q:b'] = 2), (r['@xml:lang'] = 'de')),
  ],
  ['a name that means something to the platform', '<r/>', '<r><__proto__>1</__proto__></r>', r => (r['__proto__'] = 1)],
  ['attribute', '<r id="7"/>', '<r id="&lt;&quot;" b="1"/>', r => ((r['@id'] = '<"'), (r['@b'] = 1))],
  ['all attributes', '<r a="1" b="2"/>', '<r a="x"/>', r => (r['@*'] = 'x')],
  ['a path that is not there yet', '<r/>', '<r><a><b><c>1</c></b></a></r>', r => (r.a.b.c = 1)],
  ['an item', '<r><a x="1">1</a><a>2</a></r>', '<r><a x="1">9</a><a>2</a></r>', r => (r.a[0] = 9)],
  ['behind the last item', '<r><a/><a/><b/></r>', '<r><a/><a/><a>3</a><b/></r>', r => (r.a[5] = 3)],
  ['through a list of one', '<r><a/></r>', '<r><a i="1"><b>2</b></a></r>', r => ((r.a['@i'] = 1), (r.a.b = 2))],
  ['delete children', '<r><a/><b/><a/></r>', '<r><b/></r>', r => delete r.a],
  ['delete an item', '<r><a>1</a><a>2</a></r>', '<r><a>1</a></r>', r => delete r.a[1]],
  ['delete attributes', '<r a="1" b="2"/>', '<r b="2"/>', r => delete r['@a'] && delete r['@nothing']],
] as [string, string, string, (root: any) => unknown][])
  test(`write: ${expression}`, () => {
    const root = xml(before);
    write(root);
    expect(root.toXMLString()).toBe(after);
  });

test('reading by name', () => {
  const r = xml('<r id="7"><item>1</item><item>2</item><name>N</name><text>T</text></r>');
  expect([String(r['@id']), r.item.length(), String(r.item[1]), r['*'].length()]).toEqual(['7', 2, '2', 4]);
  // Index 0 of a node is the node itself. Names that read as numbers, Infinity among them, are
  // indexes and not element names, so they give undefined instead of an empty list.
  expect([r[0] === r, r[1], r.Infinity, r.item[2]]).toEqual([true, undefined, undefined, undefined]);
  // Both a method and, left alone, the elements of that name.
  expect([String(r.name()), `${r.name}`, r.name[0].localName(), `${r.text}`, r.text().length()]).toEqual([
    'r',
    'N',
    'name',
    'T',
    0,
  ]);
  // Both checks hold for the same value, so neither can be used to tell a method from a list of
  // elements.
  expect([is(r.name, XMLList), is(r.name, Function)]).toEqual([true, true]);
  expect(['item' in r, 'nothing' in r]).toEqual([true, false]);
  expect(valuesOf(r.item).map(String)).toEqual(['1', '2']);
  // A node alone has no place to put a second item, and in the next case a list of two leaves open
  // which item is meant.
  expect(() => (r[1] = 'x')).toThrow('Assignment to indexed XML is not allowed.');
  expect(() => (r.item.x = 1)).toThrow('Assignment to lists with more than one item is not supported.');
});

test('namespaces can be declared and taken back', () => {
  const r = xml('<r/>');
  // This name makes a declaration, not an ordinary attribute.
  r['@xmlns:p'] = 'urn:x';
  expect(r.toXMLString()).toBe('<r xmlns:p="urn:x"/>');
  // Declaring p again replaces its URI, so "urn:x" is gone. The call returns the node, which
  // allows the chain.
  r.addNamespace(new Namespace('p', 'urn:y')).addNamespace(new Namespace('q', 'urn:z'));
  expect(r.namespaceDeclarations().map(String)).toEqual(['urn:y', 'urn:z']);
  r.setNamespace(new Namespace('p', 'urn:y'));
  // The element now carries the prefix itself, and the declaration of p has moved behind that of
  // q.
  expect([r.toXMLString(), r.namespace().prefix]).toEqual(['<p:r xmlns:q="urn:z" xmlns:p="urn:y"/>', 'p']);
  // The first removal has no effect, since the element's own name still uses that namespace. The
  // second finds q by its URI alone.
  r.removeNamespace(r.namespace()).removeNamespace('urn:z');
  expect(r.toXMLString()).toBe('<p:r xmlns:p="urn:y"/>');
  const child = xml('<a xmlns:p="1"><b xmlns:q="2"/></a>').b[0];
  // The parent's p is in scope beside the child's own q, which makes two. An unknown prefix gives
  // null.
  expect([child.namespace('p').uri, child.namespace('x'), child.inScopeNamespaces().length]).toEqual(['1', null, 2]);
});

test('lists', () => {
  const list = new XMLList('<a/><b>2</b>');
  // The items of a parsed list hang under a common element named "root", so their parent is not
  // null.
  expect([list.length(), list[0]!.parent()!.localName()]).toEqual([2, 'root']);
  // A list of several items is written as markup, a list of one simple element gives its text, and
  // an empty list the empty text.
  expect([list.toXMLString(), String(new XMLList('<b>2</b>')), String(new XMLList())]).toEqual([
    '<a/><b>2</b>',
    '2',
    '',
  ]);
  // Items are compared by content, as the node asked for is a new object.
  expect(list.contains(new XML('<a/>'))).toBe(true);
  expect(list.__filter(item => String(item) === '2').toXMLString()).toBe('<b>2</b>');
  expect(JSON.stringify([list[1], new XMLList('3')])).toBe('["2","3"]');
  expect([...list].map(item => item.localName())).toEqual(['a', 'b']);
  // Methods of a single node work on a list only while it holds exactly one item.
  expect(() => list.nodeKind()).toThrow('The nodeKind method only works on lists containing one item.');
  expect(() => new XMLList('<a>')).toThrow('XML parser failure');

  const three: any = new XMLList('3');
  // Content that reads as a number is added to a number: 3 and 4 make 7, and NaN stays NaN. If
  // either side is a text that does not qualify, the two are joined, as in "34" and "a4".
  expect([three.__plus(4), three.__plus('4'), three.__plus(NaN), (new XMLList('a') as any).__plus(4)]).toEqual([
    7,
    '34',
    NaN,
    'a4',
  ]);
  // Two lists are joined item by item: two and one make three.
  expect(list.__plus(three)).toHaveProperty('_children.length', 3);
  // A list of one simple item also answers to methods of texts and numbers.
  expect([three.indexOf('3'), three.toFixed(1)]).toEqual([0, '3.0']);

  // This must come before the list is parsed, because ignored instructions never get into it.
  XML.setSettings({ ignoreProcessingInstructions: false });
  const instructions = new XMLList('<?x 1?><?y 2?>');
  // The star selects every instruction, while the empty name selects none.
  expect(['x', '*', ''].map(name => instructions.processingInstructions(name).length())).toEqual([1, 2, 0]);
});
