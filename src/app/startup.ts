/** The road from the page to a running stage. */
import { Stage } from '../display/Stage';
import { definitionOf, type Class } from '../kernel/class';
import { ASM } from '../kernel/codec/ASM';
import { ModuleCPP } from '../kernel/codec/ModuleCPP';
import { codecReady } from '../kernel/codec/start';
import { compiler } from '../kernel/compiler';
import { stackTraceOf } from '../kernel/errors';
import { logError, logOnce } from '../kernel/log';
import { pageLoader } from '../kernel/pageLoader';
import { project, type StageParams, type TextStore } from '../kernel/project';
import { runScript } from '../kernel/runScript';
import { getCtx } from '../render2d/getCtx';
import { showError } from './errorPage';
import { construct } from './prepare';

/** What host services add to the start. */
export const host: {
  /** Gives a store that also keeps what the platform's own doesn't take. */
  openStore?: () => Promise<TextStore>;
} = {};

let started: Promise<void> | undefined;

/** Readies storage, drawing context and codec module. */
export const kernel = (): Promise<void> => (started ??= startKernel());

async function startKernel(): Promise<void> {
  const opening = host.openStore?.();
  getCtx();
  await codecReady();
  project.store = (await opening) ?? null;
  ASM.ready();
  const grow = ModuleCPP.origRealloc.bind(ModuleCPP);
  ModuleCPP.origRealloc = size => {
    ASM.heapRealloc(size);
    return grow(size);
  };
}

const banner = 'font-size: medium; color: white; background: slateblue; padding: 0 16px';

/** Tells the console once what is starting, and with which tools it was built. */
export function logStart(): void {
  logOnce('startProject', `%cStarting a project "${project.name}"`, banner);
  logOnce('compilerVersion', `%c${JSON.stringify(compiler.version)}`, banner);
}

/** Builds the project's stage. A failure on the way is shown in the parent. */
export async function createStage(
  params: StageParams | null = {},
  flashVars?: unknown,
  attributes?: { id?: string } | null,
  callback?: (stage: Stage) => void,
): Promise<void> {
  const options = typeof params === 'object' && params !== null ? params : {};
  project.onerror = error => showError(error, options.parent);
  project.name = '17Thornwatch';
  compiler.arguments = {
    locale: 'en_US',
    'default-size': '700 470',
    'default-background-color': '0xebdbf5',
    'default-frame-rate': '21',
    'compiler.include-libraries': 'lib/Buttons.swc',
  };
  compiler.version = { 'vantry-sdk': '4.16.0', player: '33.0.10.69' };
  let stage: Stage;
  try {
    await kernel();
    await construct();
    logStart();
    env.restore();
    const main = definitionOf<Class>('Thornwatch')!;
    const { width = 0, height = 0 } = options;
    stage = new Stage(main, width, height, flashVars, options, attributes);
    pageLoader?.close();
  } catch (error) {
    project.onerror(error);
    return;
  }
  // The game runs: a failure of the page's own code is no reason to take it away.
  if (typeof callback === 'function') callback(stage);
}

/** The settings panel glows like the game's own buttons. */
const lantern = {
  size: { panel: { corner: 30 }, icon: { width: 76, height: 76 } },
  color: { main: '#ffdc86', icon: 0x2b1f42, buttonSelect: '#fff6cf', shadowToggle: '#15122a', shadowPanel: '#ffc45a' },
};

/** Starts the project in an element of the page. */
export const startProject = (
  parent?: HTMLElement | string,
  base?: string,
  flashVars?: unknown,
  attributes?: { id?: string } | null,
  callback?: (stage: Stage) => void,
): Promise<void> =>
  createStage(
    {
      parent,
      base,
      autoSize: 300,
      panel: { align: 'right', buttons: ['displayState', 'sound'], config: lantern },
      stats: { align: 'left' },
      mobile: { orientation: 'auto', maximize: true },
    },
    flashVars,
    attributes,
    callback,
  );

/** Starts the project when the page has a body, unless the page takes that on itself with `startProjectAvailable`. */
export function startWhenReady(browser: Window & { startProjectAvailable?: unknown } = window): void {
  const start = (): void => {
    if (typeof browser.startProjectAvailable === 'function') browser.startProjectAvailable();
    else void startProject(browser.document.body);
  };
  if (browser.document.body) start();
  else browser.addEventListener('load', start, { once: true });
}

/** Loads scripts one after another, then calls back; the first that fails ends it. */
export async function loadScriptsInSequence(callback?: () => void, urls?: readonly string[] | null): Promise<void> {
  try {
    for (const url of urls ?? []) await runScript(url);
  } catch (error) {
    logError(stackTraceOf(error));
    return;
  }
  callback?.();
}

const kept = new Map<string, unknown>();
const page = globalThis as Record<string, unknown>;

/** Page globals that something of ours stands in for. */
export const env = {
  /** Puts a value in the place of a global and answers the one that stood there. */
  set(name: string, value: unknown): unknown {
    if (!kept.has(name)) kept.set(name, page[name]);
    page[name] = value;
    return kept.get(name);
  },
  get: (name: string): unknown => (kept.has(name) ? kept.get(name) : page[name]),
  /** Gives the page its own globals back. */
  restore(): void {
    for (const [name, value] of kept) page[name] = value;
    kept.clear();
  },
};
