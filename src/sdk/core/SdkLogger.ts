import { phone } from '../phone';
import type { Sdk } from '../Sdk';

const styles = {
  banner: 'color: white; font-size: x-large; background-color: gray; padding: 20px',
  log: 'color: gray; font-style: italic; padding: 5px',
  error: 'color: red; font-size: x-medium; background-color: pink; padding: 5px',
  debug: 'color: blue; font-size: x-medium; background-color: lightblue; padding: 5px',
};

const textOf = (value: unknown): unknown => {
  if (typeof value !== 'object' || value === null) return String(value);
  try {
    return JSON.stringify(value);
  } catch {
    return value;
  }
};

const errorText = (value: unknown): string => {
  const { stack, message } = Object(value) as Partial<Error>;
  return String(stack || message || value);
};

const MOST_KEPT = 50;

/** Lines on the console. Only the SDK that serves the page writes them, unless it is told to. */
export class SdkLogger {
  logEnabled = false;
  debugEnabled = false;
  /** Lets another SDK on the page write too. */
  force = false;
  /** The last lines that nobody has wanted to see yet. */
  private readonly kept: ['log' | 'debug', string][] = [];

  constructor(private readonly sdk: Sdk) {}

  /** Whoever looks for a fault begins after it has happened, so what has been written before comes now. */
  setDevelop(isLogging: boolean, isDebugging: boolean, isForced: boolean): void {
    Object.assign(this, { logEnabled: isLogging, debugEnabled: isDebugging, force: isForced });
    if (isLogging) this.log("The SDK's log is on");
    for (const [style, text] of this.kept.splice(0)) this.write(style, text);
  }

  banner(version: string): void {
    this.print('banner', `♕ Quillfen SDK ${version} ♕`);
  }

  log(...values: unknown[]): void {
    this.write('log', values.map(textOf).join(' '));
  }

  error(value: unknown): void {
    this.print('error', errorText(value));
  }

  debug(value: unknown): void {
    this.write('debug', errorText(value));
  }

  private write(style: 'log' | 'debug', text: string): void {
    if (!this[`${style}Enabled`]) {
      this.kept.push([style, text]);
      if (this.kept.length > MOST_KEPT) this.kept.shift();
      return;
    }
    this.print(style, text);
    if (style === 'log' && this.sdk.isPhoneBuild) phone()?.consent?.log(text);
  }

  private print(style: keyof typeof styles, text: string): void {
    if (this.force || this.sdk.isLive) console.log(`%c${text}`, styles[style]);
  }
}
