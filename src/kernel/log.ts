/** Where the system's messages go. */

/** `silent` is true in release builds, `debug` lets them speak again. */
export const build = { release: import.meta.env.PROD, debug: false };

const speaks = (): boolean => !build.release || build.debug;

/** Writes one error line. Errors are never silenced: they are what a player's report is made of. */
export function logError(text: string, color = '', background = '', ...detail: unknown[]): void {
  if (color || background) console.error(`%c${text}`, `color: ${color}; background: ${background}`, ...detail);
  else console.error(text, ...detail);
}

/** For what loading can survive. */
export function warn(text: string): void {
  console.warn(`WARNING: ${text}`);
}

/** ActionScript's trace: the values as texts, separated by blanks, as one line. */
export function trace(...values: unknown[]): void {
  if (speaks()) console.log(values.map(String).join(' '));
}

/** Notes of the kernel about its own doings. */
export function debugLog(text: string): void {
  if (speaks()) console.debug(text);
}

const printed = new Set<string>();

/** Prints each key once in the life of the page. */
export function logOnce(key: string, ...values: unknown[]): void {
  if (!speaks() || printed.has(key)) return;
  printed.add(key);
  console.log(...values);
}
