import { removeScriptElement } from './ByteUtils';

export interface ScriptOptions {
  attributes?: Record<string, string>;
  /** A script that has run, or another of the page, may look for its element later. */
  keepsElement?: boolean;
  /** Gets the element once the script has run, before it's taken away. */
  whenRun?: (script: HTMLScriptElement) => void;
}

/**
 * Runs a script as an element of the page, and then takes that away. Rejected as soon as it's known that the script can't be had, as behind
 * an ad blocker. All scripts of strangers come this way, so that nobody waits for one that won't come.
 */
export async function runScript(
  address: string,
  { attributes = {}, keepsElement = false, whenRun }: ScriptOptions = {},
): Promise<void> {
  const script = document.createElement('script');
  for (const [name, value] of Object.entries(attributes)) script.setAttribute(name, value);
  const run = new Promise<void>((resolve, reject) => {
    script.onload = () => resolve();
    script.onerror = () => {
      removeScriptElement(script);
      reject(new Error(`${address} can't be loaded`));
    };
  });
  script.src = address;
  document.head.append(script);
  try {
    await run;
    whenRun?.(script);
  } finally {
    if (!keepsElement) removeScriptElement(script);
  }
}
