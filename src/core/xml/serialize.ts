import { StringUtils } from '../utils/text/StringUtils';
import { CDATA_TEXT, escapeAttributeValue, escapeElementValue } from './escape';
import type { Namespace } from './Namespace';
import type { QName } from './QName';
import { XML } from './XML';

/** The text that a node holds: of an element, that of its children. */
export function textOf(node: XML): string {
  switch (node._nodeKind) {
    case 'element':
      return node._children.map(textOf).join('');
    case 'text':
      return (node._value ?? '').replace(CDATA_TEXT, '$1');
    case 'attribute':
      return node._value ?? '';
    default:
      return '';
  }
}

/** The node as markup. `scope` lists the namespaces that the markup around it declares. */
export function markupOf(node: XML, indent: int, scope: readonly Namespace[]): string {
  const value = node._value ?? '';
  const pad = ' '.repeat(indent);
  switch (node._nodeKind) {
    case 'element':
      return pad + elementMarkup(node, indent, scope);
    case 'text':
      return pad + escapeElementValue(XML.prettyPrinting ? StringUtils.trim(value) : value);
    case 'attribute':
      return pad + escapeAttributeValue(value);
    case 'comment':
      return `${pad}<!--${value}-->`;
    case 'processing-instruction':
      return `${pad}<?${node._name!._localName} ${value}?>`;
  }
}

function elementMarkup(node: XML, indent: int, outer: readonly Namespace[]): string {
  const declared = node._namespaces.filter(
    ({ _prefix, _uri }) => !outer.some(known => known._uri === _uri && (known._prefix ?? '') === (_prefix ?? '')),
  );
  // A prefix that is declared anew hides the outer one.
  const hidden = new Set(declared.map(({ _prefix }) => _prefix ?? ''));
  const scope = outer.filter(({ _prefix }) => !hidden.has(_prefix ?? '')).concat(declared);

  /** The name as it is written here. Its namespace is declared on this element unless it is known already. */
  const written = (name: QName): string => {
    const namespace = name.__getNamespace(scope);
    if (!namespace._uri) return name._localName;
    if (namespace._prefix !== 'xml' && !scope.includes(namespace)) {
      declared.push(namespace);
      scope.push(namespace);
    }
    return (namespace._prefix ? `${namespace._prefix}:` : '') + name._localName;
  };
  const attributes = node._attributes.map(
    attribute => ` ${written(attribute._name!)}="${escapeAttributeValue(attribute._value ?? '')}"`,
  );
  const tag = written(node._name!);

  // The last declaration of a prefix holds: it is the one that the element's own name needs.
  const declarations = new Map<string, string>();
  for (const { _prefix, _uri } of declared.reverse())
    if (_uri && !declarations.has(_prefix ?? '')) declarations.set(_prefix ?? '', _uri);
  let markup = `<${tag}`;
  for (const [prefix, uri] of declarations)
    markup += ` xmlns${prefix ? `:${prefix}` : ''}="${escapeAttributeValue(uri)}"`;
  markup += attributes.join('');

  const children = node._children;
  if (children.length === 0) return `${markup}/>`;
  const breaksLines = XML.prettyPrinting && (children.length > 1 || children[0]!._nodeKind !== 'text');
  const lineBreak = breaksLines ? '\n' : '';
  markup += '>';
  for (const child of children)
    markup += lineBreak + markupOf(child, breaksLines ? indent + XML.prettyIndent : 0, scope);
  return `${markup}${lineBreak}${breaksLines ? ' '.repeat(indent) : ''}</${tag}>`;
}
