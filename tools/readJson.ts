/** `JSON.parse` for what people write by hand: tells where a mistake is, and also takes a name that stands twice for one. */
export function readJson(text: string): unknown {
  const tokens = Array.from(text.matchAll(/"(?:[^"\\\n]|\\.)*"|[\w.+-]+|\S/g));
  let next = 0;

  const fail = (right: string): never => {
    const { 0: found, index } = tokens[next] ?? { 0: 'the end', index: text.length };
    const lines = text.slice(0, index).split('\n');
    throw new Error(`Line ${lines.length}, column ${lines.at(-1)!.length + 1}: ${found} stands in place of ${right}`);
  };
  const take = (mark: string): boolean => tokens[next]?.[0] === mark && !!++next;

  function readItems(end: string, readItem: () => void): void {
    for (let isFirst = true; !take(end); isFirst = false) {
      if (!isFirst && !take(',')) fail(`"," or "${end}"`);
      if (!isFirst && tokens[next]?.[0] === end) {
        next--;
        fail(`"${end}"`);
      }
      readItem();
    }
  }

  function readValue(): unknown {
    const group = new Map<string, unknown>();
    const list: unknown[] = [];
    if (take('{')) {
      readItems('}', () => {
        const name = tokens[next]?.[0].startsWith('"') ? (readPlain() as string) : fail('a name in double quotes');
        if (group.has(name)) {
          next--;
          fail('another name: it was there before');
        }
        if (!take(':')) fail('":"');
        group.set(name, readValue());
      });
      return Object.fromEntries(group);
    }
    if (!take('[')) return readPlain();
    readItems(']', () => list.push(readValue()));
    return list;
  }

  function readPlain(): unknown {
    try {
      const value = JSON.parse(tokens[next]![0]) as unknown;
      next++;
      return value;
    } catch {
      return fail('a value');
    }
  }

  const value = readValue();
  return next < tokens.length ? fail('the end') : value;
}
