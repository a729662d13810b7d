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

const errorText = (value: unknown): unknown => {
  const { stack, message } = Object(value) as Partial<Error>;
  return stack || message || value;
};

/** Lines on the console. Only the SDK that serves the page writes them, unless it is told to. */
export class SdkLogger {
  logEnabled = false;
  debugEnabled = false;
  /** Lets another SDK on the page write too. */
  force = false;

  constructor(private readonly sdk: Sdk) {}

  banner(version: string): void {
    this.print('banner', `♕ Quillfen SDK ${version} ♕`);
  }

  log(...values: unknown[]): void {
    if (!this.logEnabled) return;
    const text = values.map(textOf).join(' ');
    this.print('log', text);
    if (this.sdk.isPhoneBuild) phone()?.consent?.log(text);
  }

  error(value: unknown): void {
    this.print('error', errorText(value));
  }

  debug(value: unknown): void {
    if (this.debugEnabled) this.print('debug', errorText(value));
  }

  private print(style: keyof typeof styles, text: unknown): void {
    if (this.force || this.sdk.isLive) console.log(`%c${String(text)}`, styles[style]);
  }
}
