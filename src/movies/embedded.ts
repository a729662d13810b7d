/** What the application carries inside itself: movies, fonts and data files. `app/prepare.ts` decodes them before the stage starts. */
import type { ByteArray } from '../core/utils/ByteArray';

/** Gives the content of a file, or promises it where it has not come yet. */
export type Fetch = () => Uint8Array<ArrayBuffer> | Promise<Uint8Array<ArrayBuffer>>;

export interface BuiltinFile {
  /** Gives the content; scripts that are fetched at run time bring `base64` instead. */
  load?: () => Uint8Array<ArrayBuffer>;
  base64?: string;
  byteLength?: uint;
  /** 0 for a library's own movie, 1 for a file of the project. */
  domainType?: 0 | 1;
  /** MP3 files that a movie leaves out, by the names of their symbols. */
  sounds?: Record<string, Fetch>;
  /** Size of a picture; 32 × 32 where it is not known. */
  width?: int;
  height?: int;
  bytes?: ByteArray;
  /** What was made of the file: a movie, sound or bitmap, else its bytes. */
  instance?: unknown;
  /** True for movies that were loaded later and only stand here to be found. */
  runtime?: boolean;
}

export interface BuiltinFont {
  load?: () => Uint8Array<ArrayBuffer>;
  base64?: string;
  byteLength?: uint;
  /** The name under which the page knows the font, once it is registered. */
  fontName?: string;
}

const record = <T>(): Record<string, T> => Object.create(null);

/** By "{library}/path", movies also by their hash name. */
export const files = record<BuiltinFile>();
/** By "{library}/kind|style::name". */
export const fonts = record<BuiltinFont>();
/** Libraries and movies whose classes are part of the application. */
export const fragments = record<{ timestamp: number }>();
export const relation = {
  /** Path of a movie → its hash name. */
  fragments: record<string>(),
  /** Hash of a movie's content → its path. */
  compressed: record<string>(),
};

export interface Library {
  /** As it stands in paths: "Gamepad". */
  name: string;
  /** The library's movie: its path and the hash name of its classes. */
  movie?: {
    path: string;
    hash: string;
    load?: () => Uint8Array<ArrayBuffer>;
    domainType?: 0 | 1;
    sounds?: Record<string, Fetch>;
  };
  /** Other files by their paths. */
  files?: Record<string, () => Uint8Array<ArrayBuffer>>;
  /** Fonts: "device|bold::Segoe UI Bold", or "embedded|regular::hash name|character id|family". */
  fonts?: Record<string, () => Uint8Array<ArrayBuffer>>;
}

/** Files what a library brings. */
export function embedLibrary({ name, movie, files: data = {}, fonts: faces = {} }: Library): void {
  const own = (path: string): string => `{${name}}/${path}`;
  for (const [path, load] of Object.entries(data)) files[own(path)] ??= { load, domainType: 1 };
  for (const [key, load] of Object.entries(faces)) fonts[own(key)] ??= { load };
  fragments[name] = { timestamp: Date.now() };
  if (!movie) return;
  const { path, hash, load, domainType = 0, sounds } = movie;
  if (load) files[hash] = files[own(path)] ??= { load, domainType, sounds };
  fragments[hash] = { timestamp: Date.now() };
  relation.fragments[own(path)] = hash;
}
