import { removeScriptElement } from './ByteUtils';

export interface ScriptOptions {
  attributes?: Record<string, string>;
  /** Gets the element once the script has run, before it's taken away. */
  whenRun?: (script: HTMLScriptElement) => void;
}

/** Runs a script as an element of the page, and then takes that away. Rejected if it can't be had. */
export async function runScript(address: string, { attributes = {}, whenRun }: ScriptOptions = {}): Promise<void> {
  const script = document.createElement('script');
  for (const [name, value] of Object.entries(attributes)) script.setAttribute(name, value);
  const run = new Promise<void>((resolve, reject) => {
    script.onload = () => resolve();
    script.onerror = () => reject(new Error(`${address} can't be loaded`));
  });
  script.src = address;
  document.head.append(script);
  try {
    await run;
    whenRun?.(script);
  } finally {
    removeScriptElement(script);
  }
}
