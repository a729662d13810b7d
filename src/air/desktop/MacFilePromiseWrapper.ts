/*
 * Carries the data of one promise into a new file. open() picks a free path, opens the stream and
 * then the promise; a synchronous promise is copied and closed on the spot, while an asynchronous
 * one is copied piece by piece as progress events arrive. The end comes through close(), or
 * through abort(), which also deletes the file. For an asynchronous promise that had opened, both
 * lead to a DONE event, on which FilePromiseManager relies to open the next. hearOf is shared with
 * FilePromiseWrapper and needs the same handler names on both classes.
 */
import { ByteArray } from '../../core/utils/ByteArray';
import type { IDataInput } from '../../core/utils/IDataInput';
import { Event } from '../../events/Event';
import { EventDispatcher } from '../../events/EventDispatcher';
import { IEventDispatcher } from '../../events/IEventDispatcher';
import { ErrorEvent } from '../../events/loading/ErrorEvent';
import { HTTPStatusEvent } from '../../events/loading/HTTPStatusEvent';
import { IOErrorEvent } from '../../events/loading/IOErrorEvent';
import { ProgressEvent } from '../../events/loading/ProgressEvent';
import { SecurityErrorEvent } from '../../events/loading/SecurityErrorEvent';
import { Timer } from '../../events/timers/Timer';
import { TimerEvent } from '../../events/timers/TimerEvent';
import { as3, closure, type Fn } from '../../kernel/class';
import { ArgumentError, e2e, Error } from '../../kernel/errors';
import { is, strict } from '../../kernel/types';
import { IFilePromise } from '../../media/capture/IFilePromise';
import { File } from '../filesystem/File';
import { FileMode, FileStream } from '../filesystem/FileStream';
import { isWithin } from '../filesystem/paths';
import { FilePromiseManager } from './FilePromiseManager';

/** What a source of data may tell, and who takes it here. */
const sourceEvents = [
  [Event.OPEN, 'onDataSourceEvent'],
  [Event.CLOSE, 'onDataSourceEvent'],
  [Event.COMPLETE, 'onDataSourceEvent'],
  [ProgressEvent.PROGRESS, 'onDataSourceProgress'],
  [ProgressEvent.SOCKET_DATA, 'onDataSourceProgress'],
  [IOErrorEvent.IO_ERROR, 'onErrorEvent'],
  [SecurityErrorEvent.SECURITY_ERROR, 'onErrorEvent'],
  [HTTPStatusEvent.HTTP_STATUS, 'onHttpStatus'],
  [HTTPStatusEvent.HTTP_RESPONSE_STATUS, 'onHttpStatus'],
] as const;

/** The listener begins to hear of a source of data, or ends that. */
export function hearOf(
  data: IDataInput | null,
  listener: Record<(typeof sourceEvents)[number][1], Fn>,
  isOn: boolean,
): void {
  const source = strict(data as unknown, IEventDispatcher);
  for (const [type, handler] of sourceEvents) {
    // Removal works only if closure gives the same function for the same listener and name, so a
    // fresh arrow function would not do here.
    if (isOn) source?.addEventListener(type, closure(listener, handler));
    else source?.removeEventListener(type, closure(listener, handler));
  }
}

/** The file for a promise. It lies below the folder, and is never one that is there already. */
export function resolvePath(folder: File, relativePath: string): File {
  // Leading slashes go, so '/a.txt' means a.txt inside the folder and not a path from the root.
  const path = relativePath.replace(/^[\\/]+/, '');
  const at = (name: string): File => {
    const file = folder.resolvePath(name);
    // Refuses the folder itself, which an empty path would give, and whatever leads out of it,
    // such as '../a.txt'. Each numbered candidate below goes through the same check.
    if (file.nativePath === folder.nativePath || !isWithin(file.nativePath!, folder.nativePath!, File.separator))
      throw new ArgumentError(`A promised file must lie in the folder that it is dropped on: ${relativePath}`);
    return file;
  };
  let file = at(path);
  // The extension starts at the last dot that has no slash after it: 'x/a.tar.gz' splits into
  // 'x/a.tar' and '.gz'. With the s flag the pattern matches any string, line breaks included, so
  // exec can't give null.
  const [, stem, extension] = /^(.*?)(\.[^./]*)?$/s.exec(path)!;
  // If a.txt exists, a(2).txt is tried, then a(3).txt, until a name is free.
  for (let n = 2; file.exists; n++) file = at(`${stem}(${n})${extension ?? ''}`);
  return file;
}

/** Writes what one promise delivers into one file. Of a promise that is not kept nothing stays. */
export class MacFilePromiseWrapper extends EventDispatcher {
  static {
    as3(this, 'flash.desktop::MacFilePromiseWrapper');
  }

  /** @internal The event after the last data. */
  static readonly DONE = 'asyncFilePromiseDone';

  private readonly _promise: IFilePromise;
  private readonly _baseDirectory: File;
  /**
   * Read when an instance is made, not when the module loads. This module and FilePromiseManager
   * import each other, so a read at load time could come too early.
   */
  private readonly _timeout = new Timer(FilePromiseManager.DATA_EVENT_TIMEOUT);
  private readonly _buffer = new ByteArray();
  private _file: File | null = null;
  private _stream: FileStream | null = null;
  private _data: IDataInput | null = null;
  /**
   * Set once open() has succeeded. It keeps close() from sending DONE for a failed open(), which
   * the caller already learns of by the false.
   */
  private _isOpen = false;

  constructor(promise: IFilePromise, baseDirectory: File) {
    super();
    this._promise = strict(promise, IFilePromise)!;
    this._baseDirectory = strict(baseDirectory, File)!;
  }

  open(): boolean {
    const promise = this._promise;
    try {
      // Assigned only after a free path was found. If resolvePath throws, _file stays null and
      // abort() has nothing to delete; otherwise it names a file that wasn't there before.
      this._file = resolvePath(this._baseDirectory, promise.relativePath);
      this._stream = new FileStream();
      this._stream.open(this._file, FileMode.WRITE);
      this._data = promise.open();
      // Thrown although it is an event, to share the reporting and cleaning up in the catch below.
      if (!this._data) throw FilePromiseManager.newFilePromiseErrorEvent(FilePromiseManager.FILE_PROMISE_ERR_OPEN); // oxlint-disable-line no-throw-literal
      if (promise.isAsync) {
        this.listen(true);
        this._timeout.start();
      } else {
        this.copyData();
        this.close();
      }
    } catch (thrown) {
      const error = e2e(thrown);
      this.reportError(
        error instanceof ErrorEvent
          ? error
          : new IOErrorEvent(error.name, false, false, error.message, (error as Error).errorID),
      );
      this.abort();
      return false;
    }
    this._isOpen = true;
    return true;
  }

  private listen(isOn: boolean): void {
    hearOf(this._data, this, isOn);
    if (isOn) this._timeout.addEventListener(TimerEvent.TIMER, closure(this, 'onTimeout'));
    else this._timeout.removeEventListener(TimerEvent.TIMER, closure(this, 'onTimeout'));
  }

  private copyData(): void {
    const data = this._data!;
    while (data.bytesAvailable > 0) {
      // Without this, a piece of 100 bytes after one of 300 would leave 200 old bytes in the
      // buffer, and they would be written again.
      this._buffer.clear();
      data.readBytes(this._buffer);
      this._stream!.writeBytes(this._buffer, 0, this._buffer.length);
    }
  }

  private close(): void {
    try {
      this._promise.close();
      this._stream?.close();
    } catch {
      // There is nothing left that could be done.
    }
    // A synchronous promise has no timer running and no listeners, and nobody waits for its DONE.
    if (!this._promise.isAsync) return;
    this._timeout.stop();
    // Data may still be null, or no dispatcher, if open() failed early; hearOf insists on the
    // type.
    if (is(this._data, IEventDispatcher)) this.listen(false);
    if (this._isOpen) this.dispatchEvent(new Event(MacFilePromiseWrapper.DONE));
  }

  private abort(): void {
    // The stream has to let go of the file before it can be deleted. DONE is sent in here too, so
    // the manager may have opened the next promise before the deletion.
    this.close();
    try {
      if (this._file?.exists) this._file.deleteFile();
    } catch {
      // Somebody else holds the file.
    }
  }

  private reportError(event: ErrorEvent): void {
    try {
      this._promise.reportError(event);
    } catch {
      // Who promised doesn't want to know.
    }
  }

  /** @internal */
  onDataSourceEvent(event: Event): void {
    // Both close and complete end the file; open needs no answer.
    if (event.type !== Event.OPEN) this.close();
  }

  /** @internal */
  onDataSourceProgress(event: ProgressEvent): void {
    // The timer rests during the copy and starts afresh afterwards, so the limit counts from the
    // last progress and not from the start. After a failed copy it isn't started again.
    this._timeout.reset();
    try {
      this.copyData();
    } catch {
      return this.abort();
    }
    this._timeout.start();
  }

  /** @internal */
  onErrorEvent(event: ErrorEvent): void {
    // The promise hears of the error before abort() closes it.
    this.reportError(event);
    this.abort();
  }

  /** @internal */
  onHttpStatus(event: HTTPStatusEvent): void {
    // A 404 or a 500 ends the promise and removes the file, so that the body of an error page
    // isn't kept; 200 or 304 changes nothing.
    if (event.status >= 400 && event.status <= 599) this.abort();
  }

  /** @internal */
  onTimeout(event: TimerEvent): void {
    const { FILE_PROMISE_ERR_TIMEOUT } = FilePromiseManager;
    this.reportError(FilePromiseManager.newFilePromiseErrorEvent(FILE_PROMISE_ERR_TIMEOUT) as ErrorEvent);
    this.abort();
  }
}
