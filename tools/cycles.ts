import { readFileSync } from 'node:fs';
import { posix } from 'node:path';
import { parseSync } from 'oxc-parser';

interface Module {
  imports: string[];
  /** Imported names that the module needs while it is being evaluated, and the files that they come from. */
  needs: { name: string; from: string }[];
}

const deferred = new Set(['FunctionDeclaration', 'FunctionExpression', 'ArrowFunctionExpression']);

/** Names that code refers to when it is evaluated, not later when it is called. */
function namesUsedAtOnce(node: any, found: Set<string>): Set<string> {
  if (Array.isArray(node)) for (const item of node) namesUsedAtOnce(item, found);
  else if (node && typeof node === 'object' && !deferred.has(node.type) && !node.type?.startsWith('TS')) {
    if (node.type === 'Identifier') found.add(node.name);
    for (const [key, value] of Object.entries(node)) {
      const isName = (key === 'property' || key === 'key') && !node.computed;
      const isLater = key === 'value' && node.type === 'PropertyDefinition' && !node.static;
      if (!isName && !isLater && typeof value === 'object') namesUsedAtOnce(value, found);
    }
  }
  return found;
}

export function readModule(file: string, code = readFileSync(file, 'utf8')): Module {
  const { body } = parseSync(file, code, { rawTransfer: true }).program;
  const imports: string[] = [];
  const origins = new Map<string, string>();
  const rest: unknown[] = [];
  for (const statement of body as any[]) {
    const isImport = statement.type === 'ImportDeclaration';
    if (!isImport) rest.push(statement);
    if (!statement.source?.value.startsWith('.') || (statement.importKind ?? statement.exportKind) === 'type') continue;
    const from = posix.join(posix.dirname(file), statement.source.value).replace(/(\.ts)?$/, '.ts');
    imports.push(from);
    if (isImport) for (const s of statement.specifiers) if (s.importKind !== 'type') origins.set(s.local.name, from);
  }
  const used = namesUsedAtOnce(rest, new Set());
  return { imports, needs: [...origins].filter(([name]) => used.has(name)).map(([name, from]) => ({ name, from })) };
}

/**
 * Import cycles that break the start: for each module that could be the first to be imported, replays the order of
 * evaluation and reports what is needed before it exists.
 */
export function brokenCycles(files: readonly string[], codes: Record<string, string> = {}): string[] {
  const modules = new Map(files.map(file => [file, readModule(file, codes[file])]));
  const problems = new Set<string>();
  for (const first of files) {
    const entered = new Set<string>();
    const done = new Set<string>();
    const evaluate = (file: string): void => {
      const module = modules.get(file);
      if (!module || entered.has(file)) return;
      entered.add(file);
      module.imports.forEach(evaluate);
      for (const { name, from } of module.needs)
        if (modules.has(from) && !done.has(from))
          problems.add(`${file} needs ${name} of ${from} before it is there, when ${first} is imported first`);
      done.add(file);
    };
    evaluate(first);
  }
  return [...problems];
}
