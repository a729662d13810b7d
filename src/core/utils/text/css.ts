/** One rule or statement of a style sheet. */
export interface CSSItem {
  selector: string;
  /** The name behind the selector's "@"; "charset" and "imports" for statements. */
  type?: string;
  /** The first comment before the rule. */
  comments?: string;
  rules?: CSSDeclaration[];
  /** What stands inside a grouping rule. */
  children?: CSSItem[];
  /** The text of a statement. */
  styles?: string;
}

export interface CSSDeclaration {
  key: string;
  value: string;
  /** Without a colon: all of it is the value. */
  defective?: true;
}

const groups = new Set(['media', 'supports', 'keyframes', 'page']);
const statements = [
  { pattern: /@charset .*?;/gi, selector: '@charset', type: 'charset' },
  { pattern: /@import .*?;/gi, selector: '@imports', type: 'imports' },
];

/**
 * Reads a style sheet; what it can't read, it leaves out. Strings, comments and blocks are taken out of the text first, so that
 * nothing in them is mistaken for a mark of the level around them. Each leaves a marker: NUL, "c" for a comment or "b" for a
 * block, its number, a full stop.
 */
export function parse(text: string): CSSItem[] {
  const pieces: string[] = [];
  const hide = (kind: string, piece: string): string => `\0${kind}${pieces.push(piece) - 1}.`;
  const restore = (part: string): string =>
    part.replace(/\0[bc]?(\d+)\./g, (_, index: string) => restore(pieces[+index]!));
  const withoutComments = (part: string): string => part.replace(/\0c\d+\./g, '');

  function parseLevel(level: string): CSSItem[] {
    const items: CSSItem[] = [];
    for (const { pattern, selector, type } of statements)
      level = level.replace(pattern, statement => {
        items.push({ selector, type, styles: restore(statement) });
        return '';
      });
    // Selector, number of its block, next selector, and so on. What follows the last block has none, and is left out.
    const parts = level.split(/\0b(\d+)\./);
    for (let i = 0; i + 1 < parts.length; i += 2) items.push(parseRule(parts[i]!, pieces[+parts[i + 1]!]!));
    return items;
  }

  function parseRule(prelude: string, block: string): CSSItem {
    const selector = withoutComments(prelude).trim();
    const item: CSSItem = { selector: restore(selector) };
    const type = /^[^]*@([a-z_-][a-z\d_-]*)/.exec(selector)?.[1];
    const comment = /\0c\d+\./.exec(prelude)?.[0];
    if (type) item.type = type;
    if (comment) item.comments = restore(comment);
    const content = withoutComments(block.slice(1, -1));
    if (type && groups.has(type)) item.children = parseLevel(content);
    else item.rules = parseDeclarations(content);
    return item;
  }

  function parseDeclarations(content: string): CSSDeclaration[] {
    const declarations: CSSDeclaration[] = [];
    for (const piece of content.split(';').map(part => part.trim())) {
      const colon = piece.indexOf(':');
      if (colon < 0 && piece) declarations.push({ key: '', value: restore(piece), defective: true });
      const key = restore(piece.slice(0, Math.max(colon, 0)).trim());
      const value = restore(piece.slice(colon + 1).replace(/\n/g, ' ')).trim();
      if (key && value) declarations.push({ key, value });
    }
    return declarations;
  }

  let rest = text
    .replace(/\0/g, '')
    .replace(/\r\n/g, '\n')
    .replace(/"(?:\\[^]|[^"\\])*"|'(?:\\[^]|[^'\\])*'|\/\*[^]*?\*\//g, piece =>
      hide(piece.startsWith('/') ? 'c' : '', piece),
    )
    .split('\n')
    .map(line => line.trim())
    .filter(Boolean)
    .join('\n');
  for (let before = ''; before !== rest;) {
    before = rest;
    rest = rest.replace(/\{[^{}"']*\}/g, block => hide('b', block));
  }
  return parseLevel(rest);
}
