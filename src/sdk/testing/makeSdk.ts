import { expect, onTestFinished, vi } from 'vitest';
import { makeNoAds, type AdManager } from '../ads/AdManager';
import { page } from '../page';
import { Sdk } from '../Sdk';
import defaults from '../settings.json';
import type { Settings } from '../settings';

interface Options {
  settings?: Partial<Settings>;
  ads?: Partial<AdManager>;
  makeAdManager?: (sdk: Sdk) => AdManager;
  /** "iwin" and others. */
  portal?: string;
  isPhoneBuild?: boolean;
}

/** A copy of the SDK that serves the page of the test. What it shows goes with that. */
export function makeSdk({
  settings,
  ads,
  makeAdManager = () => ({ ...makeNoAds(), ...ads }),
  portal,
  isPhoneBuild,
}: Options = {}): Sdk {
  const portalHosts: Record<string, string> = portal ? { [location.hostname]: portal } : {};
  const sdk = new Sdk({
    settings: { ...defaults, portalHosts, ...settings },
    makeAdManager,
    isPhoneBuild,
  });
  page.Quillfen = sdk.face;
  onTestFinished(() => document.getElementById('sdk_root_div')?.remove());
  return sdk;
}

/** What somebody reads who switches the log on now. */
export function readLog({ face }: Sdk): string {
  const print = vi.spyOn(console, 'log').mockImplementation(() => {});
  face.setDevelop(true, true).setDevelop(false, false);
  const lines = print.mock.calls.map(([text]) => String(text));
  print.mockRestore();
  return lines.join('\n');
}

let games = 0;
/** Each game has a store of its own. */
export const newGame = (): string => `game${games++}.${Date.now()}`;

/** Writes down what a portal or another stranger is asked, as "name(values)". */
export const recorder = (calls: string[]) =>
  function record(name: string, result?: unknown) {
    return vi.fn((...values: unknown[]) => {
      calls.push(`${name}(${values.map(value => JSON.stringify(value)).join(', ')})`);
      return result;
    });
  };

/** Lets promises and short timers run out. */
export const settle = (ms = 0): Promise<void> => new Promise(resolve => setTimeout(resolve, ms));

/** Lets the device keep what a page has saved, and then what that page has found there from others. */
export async function settleDevice({ storage }: Sdk): Promise<void> {
  // Each comes after all others.
  for (let i = 0; i < 2; i++) await storage['database']!.setItem('heard', '');
}

/** Lets hours pass until something is done; the database takes its own time. */
export async function hurry(promise: Promise<unknown>): Promise<void> {
  let isDone = false;
  void promise.then(() => (isDone = true));
  for (let waits = 0; !isDone && waits < 500; waits++) {
    await new Promise(resolve => requestAnimationFrame(resolve));
    vi.advanceTimersByTime(500);
  }
  vi.useRealTimers();
  expect(isDone).toBe(true);
}
