/**
 * The built page's first script. It stands within the page, so it is there when nothing else comes: it fetches the other scripts side by
 * side, goes on trying while the connection fails, and starts the game. Where a site forbids scripts within pages, it comes as a file.
 */
import type { PageLoader, PageParts } from '../kernel/pageLoader';
import { enterFolder } from './enterFolder';
import {
  addressOf,
  fetchScript,
  mendCache,
  read,
  runElement,
  runRead,
  whenRun,
  type Begun,
  type OnProgress,
  type Options,
} from './fetchScript';
import { offerInstalling } from './install';
import { built, canRead } from './page';
import * as screen from './screen';
import { pause } from './waiting';
import './wholePage';

/** The game waits no longer for the host SDK when everything else is there. */
const HOST_LIMIT_MS = 5000;
const HOST_PAUSE_MS = 500;
/** Nor for the answer to a question that few pages have. */
const FOLDER_LIMIT_MS = 3000;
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

const parts: Partial<PageParts> = {};
/** What has come of them so far. On a bad line neither ever comes in one go. */
const begun: Record<'first' | 'rest', Begun> = { first: { text: '' }, rest: { text: '' } };

/** Embedded files are data: read, they needn't run as a script. */
async function bringFiles(name: 'first' | 'rest', address: string, onProgress?: OnProgress): Promise<void> {
  if (canRead) {
    const text = await read(address, onProgress, begun[name]);
    try {
      parts[name] = JSON.parse(text.slice(text.indexOf('{'), -1)) as PageParts[typeof name];
    } catch {
      // Nothing has come, or something else.
    }
  }
  if (!canRead) await runElement(address);
}

const options: Record<Part, Options> = {
  main: { run: (address, isAgain) => (isAgain ? runRead(address) : runElement(address)) },
  first: {
    run: address =>
      bringFiles('first', address, count => {
        loaded = Math.max(loaded, count);
        tellProgress();
      }),
    begun: begun.first,
  },
  rest: { run: address => bringFiles('rest', address), begun: begun.rest, isSpare: true },
};

const loads: Partial<Record<Part, Promise<void>>> = {};
const loader: PageLoader = (globals.pageLoader = {
  parts,
  bring: (name, content) => void (parts[name] = content),
  async load(name) {
    await (loads[name] ??= fetchScript(built[name], () => name in parts, options[name]));
    return parts[name]!;
  },
  fetchScript,
  close() {
    screen.close();
    mendCache();
  },
});

let hasStarted = false;

/** The phone application's bridge, and the SDK that looks for it. Some browsers refuse the SDK, and the game goes without. */
async function fetchHost(others: Promise<unknown>): Promise<void> {
  await Promise.race([runElement('bridge.js'), others]);
  // Several copies may come, after several tries. The page keeps the first.
  whenRun(() => {
    if (globals.Quillfen) globals.__QuillfenInited = true;
  });
  let isLast = false;
  void others.then(() => (isLast = true));
  for (let tries = 0; !hasStarted; tries++) {
    const wasLast = isLast;
    await runRead(addressOf(built.sdk, tries));
    // What has come before the SDK is news to its loading screen.
    if (globals.Quillfen) tellProgress();
    if (globals.Quillfen || wasLast) return;
    await Promise.race([pause(HOST_PAUSE_MS * 2 ** tries), others]);
  }
}

async function start(): Promise<void> {
  await Promise.race([enterFolder(), pause(FOLDER_LIMIT_MS)]);
  offerInstalling();
  const parsed =
    document.readyState === 'loading' && new Promise(resolve => addEventListener('DOMContentLoaded', resolve));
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
// The newest feature of browsers that the game needs.
if ('allSettled' in Promise) void start();
else screen.giveUp(OLD_BROWSER);
