/**
 * The built page keeps its embedded files in a script of their own, which is most of what there is to load. This one fetches it while
 * the application arrives and begins to run, and the loading screen shows how much of it is there.
 */
interface Host {
  downloadAsync(url: string, size: number): Promise<void>;
}

const SCRIPT = 'data.js';
const page = window as { Quillfen?: Host; embeddedFiles?: Promise<void> };

const runElement = (): Promise<void> =>
  new Promise((resolve, reject) => {
    const script = document.createElement('script');
    script.src = SCRIPT;
    script.onload = () => resolve();
    script.onerror = reject;
    document.head.append(script);
  });

async function load(size: number): Promise<void> {
  // From a file, a page may run scripts but not read them; and some portals let none run that were read.
  if (page.Quillfen && location.protocol !== 'file:')
    try {
      return await page.Quillfen.downloadAsync(SCRIPT, size);
    } catch {}
  return runElement();
}

/** The application waits for it. Servers that compress the script don't tell its size, so the build does. */
page.embeddedFiles = load(Number(document.currentScript!.dataset.size));
