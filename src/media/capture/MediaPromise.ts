import type { File } from '../../air/filesystem/File';
import { IDataInput } from '../../core/utils/IDataInput';
import { Event } from '../../events/Event';
import { EventDispatcher } from '../../events/EventDispatcher';
import { IFilePromise } from './IFilePromise';
import { ErrorEvent } from '../../events/loading/ErrorEvent';
import { IOErrorEvent } from '../../events/loading/IOErrorEvent';
import { ProgressEvent } from '../../events/loading/ProgressEvent';
import { as3, closure, definitionOf } from '../../kernel/class';
import { api, native } from '../../kernel/metaTags';
import { surface } from '../../kernel/surface';
import { strict } from '../../kernel/types';
import { promiseEvents } from './InputMediaStream';

type FileStream = EventDispatcher & IDataInput & { openAsync(file: unknown, mode: string): void; close(): void };

const forwarded = [Event.COMPLETE, ProgressEvent.PROGRESS, IOErrorEvent.IO_ERROR, Event.CLOSE];

/** A picture or video that the player takes with the device. Nobody on a page can tell where it is. */
export class MediaPromise extends surface(EventDispatcher, {
  empty: { mediaType: 'readonly String', relativePath: 'readonly String' },
  hooks: { getURI: ['String'], getMediaStreamObject: ['flash.media::InputMediaStream'] },
  hidden: ['reflectURLStreamEvent'],
}) {
  static {
    as3(this, 'flash.media::MediaPromise', {
      implements: [IFilePromise],
      meta: [api('669'), native('MediaPromiseObject', 'MediaPromiseClass', { construct: 'native' }), ...promiseEvents],
    });
  }

  private _stream: IDataInput | null = null;

  constructor() {
    super();
  }

  get isAsync(): boolean {
    return true;
  }

  get file(): File | null {
    const address = this.getURI();
    return address ? fileAt(address) : null;
  }

  open(): IDataInput | null {
    const address = this.getURI();
    if (address) {
      const stream = new (definitionOf<new () => FileStream>('flash.filesystem::FileStream')!)();
      this._stream = stream;
      this.registerEventHandlers();
      stream.openAsync(fileAt(address), 'read');
      return stream;
    }
    const stream = this.getMediaStreamObject();
    if (!stream) return null;
    this._stream = strict(stream, IDataInput);
    this.registerEventHandlers();
    stream.open();
    return this._stream;
  }

  close(): void {
    (this._stream as Partial<FileStream> | null)?.close?.();
  }

  reportError(event: ErrorEvent): void {
    this.dispatchEvent(strict(event, ErrorEvent)!);
  }

  private registerEventHandlers(): void {
    const stream = this._stream as unknown as EventDispatcher | null;
    for (const type of forwarded) stream?.addEventListener(type, closure(this, 'reflectURLStreamEvent'));
  }

  private unregisterEventHandlers(): void {
    const stream = this._stream as unknown as EventDispatcher | null;
    for (const type of forwarded) stream?.removeEventListener(type, closure(this, 'reflectURLStreamEvent'));
  }

  /** @internal */
  reflectURLStreamEvent(event: Event): void {
    if (event instanceof IOErrorEvent) return this.reportError(event);
    this.dispatchEvent(event);
    if (event.type === Event.CLOSE) this.unregisterEventHandlers();
  }
}

const fileAt = (address: string): File => new (definitionOf<typeof File>('flash.filesystem::File')!)(address);
