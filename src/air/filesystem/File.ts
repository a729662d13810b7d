import { IllegalOperationError } from '../../core/errors/IllegalOperationError';
import { as3 } from '../../kernel/class';
import { ArgumentError, e2e, Error } from '../../kernel/errors';
import { surface } from '../../kernel/surface';
import { as, strict } from '../../kernel/types';
import { FileReference } from '../../net/FileReference';
import { isWithin, normalizePath, relativePath } from './paths';

/** What a path was made for. */
const kFilePermissionLocalStore = 1;
const kFilePermissionAppResource = 2;
const kFilePermissionProgrammatic = 4;

const kInvalidParamError = 2004;
const kNullPointerError = 2007;
const kInvalidCallError = 2037;

const isURL = /^(?:file|app|app-storage):/i;
/** Scheme, authority, path. */
const uriParts = /^(?:([^:/?#]+):)?(?:\/\/([^/?#]*))?([^?#]*)/;

/**
 * A path on a disk that a page doesn't have: it can be followed, compared and written as an address, but there is never
 * anything there. Below the two folders of the application no path leads out of them.
 */
export class File extends surface(FileReference, {
  accessors: { exists: 'readonly Boolean', isDirectory: 'readonly Boolean' },
  missing: { deleteFile: ['void'] },
}) {
  static {
    as3(this, 'flash.filesystem::File', {
      lazy: {
        applicationDirectory: () => rootAt('/app', kFilePermissionAppResource),
        applicationStorageDirectory: () => rootAt('/app-storage', kFilePermissionLocalStore),
      },
    });
  }

  declare static readonly applicationDirectory: File;
  declare static readonly applicationStorageDirectory: File;

  private _nativePath: string | null = null;
  private _flags: uint = 0;
  /** So many characters of the path are the folder that it must stay in. */
  private _redline: uint = 0;

  constructor(path: string | null = null) {
    super();
    const text = as(path, String);
    if (text === null) return;
    if (isURL.test(text)) this.url = text;
    else this.nativePath = text;
  }

  static get separator(): '/' {
    return '/';
  }

  static get lineEnding(): string {
    return '\n';
  }

  static get systemCharset(): string {
    return 'utf-8';
  }

  static normalizePath(path: string, components: any[] | null = null, clamp: boolean = false): string {
    const steps = strict(components, Array) as string[] | null;
    return normalizePath(as(path, String) ?? '', steps, !!clamp, File.separator);
  }

  /** @internal */
  setFileInfo(nativePath: string, flags: uint, redline: uint): void {
    this._nativePath = nativePath;
    this._flags = flags;
    this._redline = redline;
  }

  get nativePath(): string | null {
    return this._nativePath;
  }
  set nativePath(value: string | null) {
    const path = as(value, String);
    if (!path) Error.throwError(ArgumentError, kInvalidParamError);
    this.setFileInfo(File.normalizePath(path), 0, 0);
  }

  override get name(): string | undefined {
    return this._nativePath?.slice(this._nativePath.lastIndexOf(File.separator) + 1);
  }

  get parent(): File | null {
    const path = this._nativePath;
    return path === null || path.length === (this._redline || 1) ? null : this.resolveComponents(['..']);
  }

  /** A path from here; one that begins with the separator starts at the root. */
  resolvePath(path: string): File {
    const text = as(path, String) ?? Error.throwError(ArgumentError, kNullPointerError, 'path');
    const isAbsolute = text.startsWith(File.separator);
    return isAbsolute ? this.leadTo(new File(), File.normalizePath(text)) : this.resolveComponents([text]);
  }

  /** @internal */
  resolveComponents(components: any[], target: File | null = null, clamp: boolean = false): File {
    const steps = strict(components, Array);
    const file = strict(target, File) ?? new File();
    return this.leadTo(file, File.normalizePath(this.knownPath, steps, clamp));
  }

  /** A file that nobody has given a path leads nowhere. */
  private get knownPath(): string {
    return this._nativePath ?? Error.throwError(IllegalOperationError, kInvalidCallError);
  }

  private leadTo(target: File, path: string): File {
    const root = this.knownPath.slice(0, this._redline);
    if (!root || isWithin(path, root, File.separator)) target.setFileInfo(path, this._flags, this._redline);
    else if (this._flags & (kFilePermissionLocalStore | kFilePermissionAppResource))
      target.setFileInfo(root, this._flags, this._redline);
    else target.setFileInfo(path, kFilePermissionProgrammatic, 0);
    return target;
  }

  /** The steps that lead to another file, null where there are none. Only if asked to, they go up first. */
  getRelativePath(ref: FileReference, useDotDot: boolean = false): string | null {
    const other = strict(ref, FileReference) ?? Error.throwError(ArgumentError, kNullPointerError, 'ref');
    // Nobody knows where a file is that the player has picked.
    if (!(other instanceof File)) return null;
    const roots = kFilePermissionLocalStore | kFilePermissionAppResource;
    if ((this._flags & roots) !== (other._flags & roots)) return null;
    return relativePath(this._nativePath ?? '', other._nativePath ?? '', !!useDotDot, File.separator);
  }

  /** "app:/a.txt", "app-storage:/a.txt" or "file:///home/a.txt". */
  get url(): string {
    const [scheme, root] =
      this._flags & kFilePermissionLocalStore
        ? ['app-storage:', File.applicationStorageDirectory]
        : this._flags & kFilePermissionAppResource
          ? ['app:', File.applicationDirectory]
          : ['file://', null];
    const path = root ? root.getRelativePath(this) : (this._nativePath ?? '').slice(1);
    if (path === null) Error.throwError(IllegalOperationError, kInvalidCallError);
    return `${scheme}/${path.split('/').map(encodeURIComponent).join('/')}`;
  }
  set url(value: string) {
    const [, scheme = '', authority, path = ''] = uriParts.exec(as(value, String) ?? '')!;
    const refuse = (): never => Error.throwError(ArgumentError, kInvalidParamError);
    if ((authority && authority !== 'localhost') || !path.startsWith('/')) refuse();
    switch (scheme.toLowerCase()) {
      case 'file':
        this.nativePath = decode(path);
        break;
      case 'app':
        File.applicationDirectory.resolveComponents(decode(path).split('/'), this, true);
        break;
      case 'app-storage':
        File.applicationStorageDirectory.resolveComponents(decode(path).split('/'), this, true);
        break;
      default:
        refuse();
    }
  }
}

function decode(path: string): string {
  try {
    return decodeURIComponent(path);
  } catch (thrown) {
    throw e2e(thrown);
  }
}

function rootAt(path: string, flags: uint): File {
  const root = new File();
  root.setFileInfo(path, flags, path.length);
  return root;
}
