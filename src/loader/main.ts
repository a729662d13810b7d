/**
 * The built page's first script. It stands within the page, so it is there when nothing else comes: it fetches the other scripts side by
 * side, goes on trying while the connection fails, and starts the game.
 */
import type { PageLoader, PageParts } from '../kernel/pageLoader';
import { fetchScript, read, runElement, runText, type Options } from './fetchScript';
import { built, canRead } from './page';
import * as screen from './screen';
import { pause } from './waiting';

/** The game waits no longer for the host SDK when everything else is there. */
const HOST_LIMIT_MS = 5000;
const HOST_PAUSE_MS = 500;
const OLD_BROWSER = 'Requires a modern browser to run the application.';

interface Globals {
  pageLoader: PageLoader;
  Quillfen?: object;
  __QuillfenInited?: boolean;
}
const globals = window as unknown as Globals;

type Part = keyof PageParts;

/** Of the first part, in characters: the most that any try has brought. */
let loaded = 0;
/** For the SDK's loading screen. */
const tellProgress = (): boolean =>
  dispatchEvent(new CustomEvent('gameprogress', { detail: [loaded, Number(built.size)] }));

const options: Record<Part, Options> = {
  main: {},
  first: {
    onProgress(count) {
      loaded = Math.max(loaded, count);
      tellProgress();
    },
  },
  rest: { isSpare: true },
};

const parts: Partial<PageParts> = {};
const loads: Partial<Record<Part, Promise<void>>> = {};
const loader: PageLoader = (globals.pageLoader = {
  parts,
  bring: (name, content) => void (parts[name] = content),
  async load(name) {
    await (loads[name] ??= fetchScript(built[name], () => name in parts, options[name]));
    return parts[name]!;
  },
  // Read, so that the player hears if nothing comes.
  fetchScript: (address, isDone) => fetchScript(address, isDone, { onProgress() {} }),
  close: screen.close,
});

let hasStarted = false;

/** The phone application's bridge, and the SDK that looks for it. Some browsers refuse the SDK, and the game goes without. */
async function fetchHost(others: Promise<unknown>): Promise<void> {
  await Promise.race([runElement('bridge.js'), others]);
  let isLast = false;
  void others.then(() => (isLast = true));
  for (let ms = HOST_PAUSE_MS; !hasStarted; ms *= 2) {
    const wasLast = isLast;
    await (canRead ? read(built.sdk, ms > HOST_PAUSE_MS).then(runText) : runElement(built.sdk));
    // What has come before the SDK is news to its loading screen.
    if (globals.Quillfen) tellProgress();
    if (globals.Quillfen || wasLast) return;
    await Promise.race([pause(ms), others]);
  }
}

async function start(): Promise<void> {
  const parsed = new Promise(resolve => addEventListener('DOMContentLoaded', resolve));
  const main = loader.load('main');
  const others = Promise.all([main, loader.load('first')]);
  const host = Promise.race([fetchHost(others), others.then(() => pause(HOST_LIMIT_MS))]);
  const [run] = await Promise.all([main, host, parsed]);
  hasStarted = true;
  // An SDK that still comes finds the place taken.
  if (!globals.Quillfen) globals.__QuillfenInited = true;
  try {
    run();
  } catch (error) {
    screen.giveUp(OLD_BROWSER);
    throw error;
  }
}

screen.open();
// The youngest thing that the game takes for granted.
if ('allSettled' in Promise) void start();
else screen.giveUp(OLD_BROWSER);
