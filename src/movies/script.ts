/** Loads scripts, and the classes of movies that are not part of the application (their fragments): `asc.script`. */
import { absoluteURL } from '../kernel/baseAddress';
import { ArgumentError, e2e, Error } from '../kernel/errors';
import { isHashName } from '../kernel/movieHash';
import { runScript } from '../kernel/runScript';
import { fragments } from './embedded';

type Names = string | readonly unknown[] | null | undefined;

const textsOf = (names: Names): string[] =>
  [names ?? []].flat().filter((name): name is string => typeof name === 'string');

interface Waiting {
  resolve(): void;
  reject(error: unknown): void;
}

export class ScriptLoader {
  /** Addresses that are loaded, or being loaded. */
  private readonly loads = new Map<string, Promise<void>>();
  /** Fragments whose script has not reported yet. */
  private readonly waiting = new Map<string, Waiting>();

  constructor(private readonly runScript: (url: string) => Promise<void>) {}

  /** Loads scripts one after another, each once in the life of the page. The first that fails ends the call. */
  async load(urls: Names): Promise<void> {
    for (const url of textsOf(urls)) await this.once(url, () => this.runScript(url));
  }

  /** Resolves when the classes of all these movies are there. */
  async loadFragment(names: Names): Promise<void> {
    for (const name of textsOf(names)) {
      if (fragments[name]) continue;
      const url = this.fragmentURL(name);
      await this.once(url, () => this.runFragment(url, name));
    }
  }

  /** The address of a movie's fragment. Only hash names have one: an address of some other shape could lead elsewhere. */
  fragmentURL(name: string): string {
    if (!isHashName(name)) throw new ArgumentError(`Fragment "${name}": a hash name is "__" and 32 hex digits.`);
    return `fragments/${name}.js`;
  }

  /** Called by a fragment's script when it has defined its classes. */
  fragmentComplete(name: string): void {
    this.settle(name)?.resolve();
  }

  /** Called by a fragment's script that failed. */
  fragmentError(name: string): void {
    this.settle(name)?.reject(new Error(`Fragment ${name} reports that it failed.`));
  }

  private settle(name: string): Waiting | undefined {
    const url = this.fragmentURL(name);
    const waiting = this.waiting.get(url);
    this.waiting.delete(url);
    return waiting;
  }

  /** A fragment has loaded when it says so; that its script has run tells nothing. */
  private runFragment(url: string, name: string): Promise<void> {
    return new Promise((resolve, reject) => {
      this.waiting.set(url, { resolve, reject });
      this.runScript(url).catch((error: unknown) => {
        this.waiting.delete(url);
        const hint = `It brings a movie's classes; where there are none, it is asc.script.fragmentComplete("${name}").`;
        reject(new Error(`${e2e(error).message}. ${hint}`));
      });
    });
  }

  private once(url: string, start: () => Promise<void>): Promise<void> {
    let load = this.loads.get(url);
    if (!load) {
      load = start().catch((error: unknown) => {
        this.loads.delete(url);
        throw error;
      });
      this.loads.set(url, load);
    }
    return load;
  }
}

export const script = new ScriptLoader(url => runScript(absoluteURL(url)));
