import { readFile } from 'node:fs/promises';
import { glob } from 'tinyglobby';
import type { Plugin } from 'vite';

/** Those of the packages that have one of these modules. */
export async function licencesOf(modules: readonly string[]): Promise<string> {
  const folders = new Set(modules.flatMap(id => /^.*\/node_modules\/(@[^/]+\/)?[^/]+/.exec(id)?.[0] ?? []));
  const texts = [...folders].sort().map(async folder => {
    const name = folder.split('/node_modules/').pop()!;
    const [file] = await glob('{licen[cs]e,copying}*', { cwd: folder, absolute: true, caseSensitiveMatch: false });
    if (!file) throw new Error(`${name} is in the release, and its package has no licence to put beside it`);
    return `\n\n======== ${name} ========\n\n${await readFile(file, 'utf8')}`;
  });
  return (await Promise.all(texts)).join('');
}

/** Puts beside the pages what the makers of fonts and libraries want to be told with them. */
export function licences(): Plugin {
  const modules: string[] = [];
  return {
    name: 'licences',
    apply: 'build',
    async generateBundle(_, bundle) {
      for (const output of Object.values(bundle)) if (output.type === 'chunk') modules.push(...output.moduleIds);
      // The last script that is built.
      if (this.environment.name !== 'client') return;
      const emit = async (fileName: string, file: string, more = ''): Promise<string> =>
        this.emitFile({
          type: 'asset',
          fileName,
          originalFileName: file,
          source: (await readFile(file, 'utf8')) + more,
        });
      await emit('fonts.txt', 'art/fonts/licences.txt');
      await emit('libraries.txt', 'codec/built/licences.txt', await licencesOf(modules));
    },
  };
}
