/*
 * Provides an event dispatcher whose product queries and commands all answer with false or null.
 * The constructor ignores its arguments, and only `download` does some work: it checks and joins
 * the path before handing it to `doDownload`, so bad names still throw.
 */
import { as3 } from '../kernel/class';
import { ArgumentError } from '../kernel/errors';
import { native, sends, tag } from '../kernel/metaTags';
import { EventDispatcher } from './EventDispatcher';

/** Exists for scripts that name it: nothing can be installed or started. */
export class ProductManager extends EventDispatcher {
  static {
    as3(this, 'adobe.utils::ProductManager', {
      final: true,
      meta: [
        native('ProductManagerObject', 'ProductManagerClass'),
        tag('ExcludeClass', {}),
        sends('error', 'ErrorEvent'),
        ...['verifyError', 'diskError', 'networkError'].map(name => sends(name, 'IOErrorEvent')),
        ...['complete', 'cancel'].map(name => sends(name, 'Event')),
      ],
    });
  }

  constructor(name: string | null = null, shared: boolean = false) {
    super();
  }

  static get isAllowed(): boolean {
    return false;
  }

  get running(): boolean {
    return false;
  }

  get installed(): boolean {
    return false;
  }

  get installedVersion(): string | null {
    return null;
  }

  launch(parameters: string | null = null): boolean {
    return false;
  }

  download(caption: string | null = null, fileName: string | null = null, pathElements: any[] | null = null): boolean {
    // The file name goes last: `['a', 'b']` with `'c'` gives `'a/b/c'`. Without a file name the
    // path is null and the elements aren't checked.
    const path = fileName === null ? null : [...(pathElements ?? []), fileName].map(validate).join('/');
    return this.doDownload(caption, path);
  }

  /** @internal */
  doDownload(caption: string | null, path: string | null): boolean {
    return false;
  }

  doSelfUpgrade(os: string): boolean {
    return false;
  }
}

function validate(name: string): string {
  // Accepts letters, digits, underscores and hyphens, so `'a-1'` passes while `'a.b'` or `'a/b'`
  // throws.
  if (!/^[\w-]*$/.test(name)) throw new ArgumentError();
  return name;
}
