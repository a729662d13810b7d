/*
 * Wraps a promise in the form that the native hooks expect. The constructor hands over five
 * closures, through which the promise can be opened, closed and asked about itself. For an
 * asynchronous promise, open() also subscribes this object to the data source, and the on...
 * handlers pass what they hear to the matching native hook until close() ends the subscription.
 */
import type { IDataInput } from '../../core/utils/IDataInput';
import type { Event } from '../../events/Event';
import type { ErrorEvent } from '../../events/loading/ErrorEvent';
import type { HTTPStatusEvent } from '../../events/loading/HTTPStatusEvent';
import { IOErrorEvent } from '../../events/loading/IOErrorEvent';
import type { ProgressEvent } from '../../events/loading/ProgressEvent';
import { as3, closure } from '../../kernel/class';
import { native } from '../../kernel/metaTags';
import { surface } from '../../kernel/surface';
import { strict } from '../../kernel/types';
import { IFilePromise } from '../../media/capture/IFilePromise';
import { hearOf } from './MacFilePromiseWrapper';

/** Hands a promise to the system, which reads it by itself. A page has none that would. */
export class FilePromiseWrapper extends surface(Object, {
  hooks: {
    nativeInitMethodClosures: ['void', 'Function', 'Function', 'Function', 'Function', 'Function'],
    nativeOnDataSourceEvent: ['void', 'String'],
    nativeOnDataSourceProgress: ['void', 'int', 'int'],
    nativeOnDataSourceIOError: ['void', 'String', 'int', 'flash.events::ErrorEvent'],
    nativeOnDataSourceSecurityError: ['void', 'String', 'int', 'flash.events::ErrorEvent'],
    nativeOnHTTPStatus: ['void', 'int', 'flash.events::HTTPStatusEvent'],
  },
}) {
  static {
    as3(this, 'flash.desktop::FilePromiseWrapper', {
      meta: [native('FilePromiseWrapperObject', 'FilePromiseWrapperClass')],
    });
  }

  private readonly _filePromise: IFilePromise;
  /**
   * Kept from open() so that close() can unsubscribe from the same source; null until then.
   */
  private _dataSource: IDataInput | null = null;

  constructor(promise: IFilePromise) {
    super();
    this._filePromise = strict(promise, IFilePromise)!;
    // The hook takes five plain functions, told apart by their position alone, so the order
    // matters.
    this.nativeInitMethodClosures(
      closure(this, 'open'),
      closure(this, 'close'),
      closure(this, 'reportError'),
      closure(this, 'relativePath'),
      closure(this, 'isAsync'),
    );
  }

  get filePromise(): IFilePromise {
    return this._filePromise;
  }

  /** @internal */
  open(): IDataInput | null {
    this._dataSource = this._filePromise.open();
    // A synchronous source isn't listened to: the caller gets it back and can read it right away.
    // isAsync is asked again in close(), and has to give the same answer there or the listeners
    // stay.
    if (this._filePromise.isAsync) hearOf(this._dataSource, this, true);
    return this._dataSource;
  }

  /** @internal */
  close(): void {
    // Unsubscribes before the promise closes, so that a close event fired by the source on the way
    // isn't passed on.
    if (this._filePromise.isAsync) hearOf(this._dataSource, this, false);
    this._filePromise.close();
  }

  /** @internal */
  reportError(event: ErrorEvent): void {
    this._filePromise.reportError(event);
  }

  /** @internal */
  relativePath(): string {
    return this._filePromise.relativePath;
  }

  /** @internal */
  isAsync(): boolean {
    return this._filePromise.isAsync;
  }

  /** @internal */
  onDataSourceEvent(event: Event): void {
    this.nativeOnDataSourceEvent(event.type);
  }

  /** @internal */
  onDataSourceProgress(event: ProgressEvent): void {
    // The hook is declared with ints, so both counts are cut to 32-bit integers.
    this.nativeOnDataSourceProgress(event.bytesLoaded | 0, event.bytesTotal | 0);
  }

  /** @internal */
  onErrorEvent(event: ErrorEvent): void {
    // hearOf sends two types of event here, I/O errors and security errors, so whatever isn't the
    // first is the second.
    if (event.type === IOErrorEvent.IO_ERROR) this.nativeOnDataSourceIOError(event.text, event.errorID, event);
    else this.nativeOnDataSourceSecurityError(event.text, event.errorID, event);
  }

  /** @internal */
  onHttpStatus(event: HTTPStatusEvent): void {
    this.nativeOnHTTPStatus(event.status, event);
  }
}
