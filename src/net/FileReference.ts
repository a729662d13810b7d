import { ByteArray } from '../core/utils/ByteArray';
import { XML } from '../core/xml/XML';
import { Event } from '../events/Event';
import { EventDispatcher } from '../events/EventDispatcher';
import { IOErrorEvent } from '../events/loading/IOErrorEvent';
import { as3 } from '../kernel/class';
import { ArgumentError } from '../kernel/errors';
import { sends } from '../kernel/metaTags';
import { as, strict } from '../kernel/types';
import type { FileFilter } from './FileFilter';
import { pickFiles } from './pickFiles';
import { URLRequest } from './URLRequest';

/** Browsers read a saved file while the player may still be asked where to put it. */
const RELEASE_MS = 60_000;

/** A file of the player's: one that he picks, or one that he is given. */
export class FileReference extends EventDispatcher {
  static {
    as3(this, 'flash.net::FileReference', {
      meta: [
        sends('uploadCompleteData', 'DataEvent'),
        sends('httpResponseStatus', 'HTTPStatusEvent'),
        sends('httpStatus', 'HTTPStatusEvent'),
        sends('select', 'Event'),
        sends('securityError', 'SecurityErrorEvent'),
        sends('progress', 'ProgressEvent'),
        sends('open', 'Event'),
        sends('ioError', 'IOErrorEvent'),
        sends('complete', 'Event'),
        sends('permissionStatus', 'PermissionEvent'),
        sends('cancel', 'Event'),
      ],
    });
  }

  private _data: ByteArray | undefined;
  private _name: string | undefined;
  private _file: File | undefined;

  constructor() {
    super();
  }

  get creationDate(): Date | null {
    return null;
  }

  get creator(): string | null {
    return null;
  }

  get modificationDate(): Date | null {
    return null;
  }

  /** What the last `load` has read. */
  get data(): ByteArray | undefined {
    return this._data;
  }

  get extension(): string | undefined {
    return undefined;
  }

  get name(): string | undefined {
    return this._name;
  }

  get size(): number {
    return this._file?.size ?? 0;
  }

  /** The end of the name, from its last dot. */
  get type(): string | undefined {
    return this._file?.name.slice(this._file.name.lastIndexOf('.'));
  }

  /** Lets the player pick a file. Browsers allow it for a short time after a click. */
  browse(typeFilter: FileFilter[] | null = null): boolean {
    pickFiles(typeFilter, false, ([file]) => {
      if (file) this.__fromFile(file);
      this.dispatchEvent(new Event(file ? Event.SELECT : Event.CANCEL));
    });
    return true;
  }

  /** Reads the picked file. */
  load(): void {
    const reader = new FileReader();
    reader.onload = () => {
      this._data = new ByteArray().__fromArrayBuffer(reader.result as ArrayBuffer);
      this.dispatchEvent(new Event(Event.COMPLETE));
    };
    reader.onerror = () => this.__fail();
    // Nothing to read is the caller's mistake, which he hears of like any other.
    if (!this._file) return this.__fail();
    reader.readAsArrayBuffer(this._file);
    this.dispatchEvent(new Event(Event.OPEN));
  }

  /** Gives the player a text, XML or bytes as a file. The name counts where the reference has none yet. */
  save(data: any, defaultFileName: string | null = null): void {
    this._name ||= as(defaultFileName, String) || 'saved_file';
    const content = contentOf(data);
    this.dispatchEvent(new Event(Event.OPEN));
    try {
      const href = URL.createObjectURL(new Blob([content], { type: 'octet/stream' }));
      setTimeout(() => URL.revokeObjectURL(href), RELEASE_MS);
      const link = Object.assign(document.createElement('a'), { href, download: this._name });
      document.body.append(link);
      link.click();
      link.remove();
    } catch {
      return this.__fail();
    }
    this.dispatchEvent(new Event(Event.COMPLETE));
  }

  cancel(): void {}

  requestPermission(): void {}

  download(request: URLRequest, defaultFileName: string | null = null): void {
    strict(request, URLRequest);
  }

  upload(request: URLRequest, uploadDataFieldName: string = 'Filedata', testUpload: boolean = false): void {
    strict(request, URLRequest);
  }

  uploadUnencoded(request: URLRequest): void {
    strict(request, URLRequest);
  }

  /** @internal */
  __fromFile(file: File): this {
    this._file = file;
    this._name = file.name;
    return this;
  }

  private __fail(): void {
    this.dispatchEvent(new IOErrorEvent(IOErrorEvent.IO_ERROR));
  }
}

function contentOf(data: unknown): string | Uint8Array<ArrayBuffer> {
  if (data instanceof ByteArray) return data.__data();
  if (data instanceof XML) return data.toXMLString();
  if (typeof data === 'string') return data;
  throw new ArgumentError('invalid data');
}
