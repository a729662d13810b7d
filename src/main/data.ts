/**
 * The built page keeps its embedded files in a script of their own, which is most of what there is to load. It comes while the rest of
 * the application begins to run, and the loading screen shows how much of it is there.
 */
import { Error } from '../kernel/errors';
import { logError } from '../kernel/log';

interface Loader {
  downloadAsync(url: string, size: number): Promise<void>;
}

const SCRIPT = 'data.js';

const runElement = (): Promise<void> =>
  new Promise((resolve, reject) => {
    const script = document.createElement('script');
    script.src = SCRIPT;
    script.onload = () => resolve();
    script.onerror = () => reject(new Error(`${SCRIPT} does not load`));
    document.head.append(script);
  });

async function load(size: number): Promise<void> {
  const { Quillfen: host } = window as { Quillfen?: Loader };
  // From a file, a page may run scripts but not read them; and some portals let none run that were read.
  if (host && location.protocol !== 'file:')
    try {
      return await host.downloadAsync(SCRIPT, size);
    } catch {}
  return runElement();
}

/** How many bytes there are; none while the modules hold their files themselves. */
const size = Number(document.currentScript?.dataset.embedded ?? 0);

export const embeddedFiles: Promise<void> = size ? load(size).catch(logError) : Promise.resolve();
