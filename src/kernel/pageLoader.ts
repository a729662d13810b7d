/** The built page comes in parts. Each is a script that hands over one thing under its name. */
export interface PageParts {
  /** Starts the application. */
  main: () => void;
  /** Embedded files as Base64, by their paths: what the title needs, and what is fetched when it stands. */
  first: Record<string, string>;
  rest: Record<string, string>;
}

/** What the page's first script offers the others (`src/loader/`). */
export interface PageLoader {
  readonly parts: Partial<PageParts>;
  /** Called by the scripts of the parts. */
  bring<N extends keyof PageParts>(name: N, content: PageParts[N]): void;
  /** Fetches a part once, for all who ask. It comes when the connection allows, so this never fails. */
  load<N extends keyof PageParts>(name: N): Promise<PageParts[N]>;
  /** Runs a script that the game can't go on without, again and again until it has done its work. */
  fetchScript(address: string, isDone: () => boolean): Promise<void>;
  /** Takes away what the page showed until the game is there. */
  close(): void;
}

/** Only built pages have one; elsewhere everything is at hand. */
export const { pageLoader } = globalThis as { pageLoader?: PageLoader };
