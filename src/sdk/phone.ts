import { LIMIT_MS, withLimit } from './core/withLimit';

/** What the phone application around the page offers. Its bridge may lack any of these services. */
export interface PhoneBridge {
  /** Values of the application's build: gets an object with those that it knows. */
  config?: { read(names: string[], done: (values: Record<string, unknown>) => void, failed: () => void): void };
  accessibility?: { usePreferredTextZoom(isOn: boolean): void };
  keepAwake?: { keepAwake(): void };
  advertisingId?: {
    getTracking(done: (state: 'undecided' | 'allowed' | 'denied') => void, failed: () => void): void;
    requestTracking(): void;
  };
  /** "RINGING", "IDLE" and others. */
  calls?: { onStateChange(listener: (state: string) => void): void };
  network?: { readonly type: string };
  consent?: { log(text: string): void };
  app?: { readonly directory: string; exit(): void };
  browser?: { open(address: string, options: { hidden: boolean }): PhonePage };
}

/** A page of its own, in front of the application or hidden. */
export interface PhonePage {
  on(event: 'loaded' | 'failed', listener: () => void): void;
  /** Gets the value of the script's last statement. */
  run(script: string, done: (values: unknown[]) => void): void;
  close(): void;
}

/** The bridge, where the page runs in the phone application. It sends its events through the document. */
export const phone = (): PhoneBridge | undefined => (globalThis as { phoneBridge?: PhoneBridge }).phoneBridge;

/** Settles when the bridge says that it can be used, which some do twice. */
export const phoneReady = new Promise<unknown>(resolve =>
  globalThis.document?.addEventListener('deviceready', resolve, { once: true }),
);

/** Settles then, or when somebody has waited long enough: some never say it. */
let waited: Promise<unknown> | undefined;

/** Asks the bridge at once, and where it can't be used before it is ready, again then. */
export async function askPhone<T>(ask: () => T | Promise<T>): Promise<T> {
  try {
    return await ask();
  } catch {
    await (waited ??= withLimit(phoneReady, LIMIT_MS, () => {}));
    return ask();
  }
}

export const isPhoneOffline = (): boolean => phone()?.network?.type === 'none';
