/*
 * Sorts the promises of a clipboard into two queues and opens them from timers, so that
 * addPromises returns before a file is written. The synchronous queue opens one promise per tick,
 * and each is written whole inside open(). The asynchronous queue keeps at most two promises
 * active; a DONE event frees a place and pulls in the next one at once. Errors are dealt with in
 * the wrapper: the manager sees just a false from open() or the DONE event.
 */
import { EventDispatcher } from '../../events/EventDispatcher';
import type { Event } from '../../events/Event';
import { IOErrorEvent } from '../../events/loading/IOErrorEvent';
import { Timer } from '../../events/timers/Timer';
import { TimerEvent } from '../../events/timers/TimerEvent';
import { as3, closure } from '../../kernel/class';
import { native, tag } from '../../kernel/metaTags';
import { as, is, strict } from '../../kernel/types';
import { IFilePromise } from '../../media/capture/IFilePromise';
import { File } from '../filesystem/File';
import { Clipboard } from './Clipboard';
import { ClipboardFormats } from './ClipboardFormats';
import { MacFilePromiseWrapper } from './MacFilePromiseWrapper';

const MAX_ACTIVE_ASYNC_PROMISES = 2;
const QUEUE_DELAY_MS = 100;

/** Writes the files that were promised in a drag into the folder where they were dropped, a few at a time. */
export class FilePromiseManager extends EventDispatcher {
  static {
    as3(this, 'flash.desktop::FilePromiseManager', {
      meta: [native('FilePromiseManagerObject', 'FilePromiseManagerClass')],
      memberMeta: { addPromises: [tag('cppcall', {})] },
    });
  }

  /** Half an hour without news. */
  static readonly DATA_EVENT_TIMEOUT: int = 1_800_000;
  static readonly FILE_PROMISE_ERR_OPEN: int = 1;
  static readonly FILE_PROMISE_ERR_CLOSE: int = 2;
  static readonly FILE_PROMISE_ERR_TIMEOUT: int = 3;

  private readonly _syncPromises: MacFilePromiseWrapper[] = [];
  private readonly _asyncPromises: MacFilePromiseWrapper[] = [];
  private readonly _activePromises: MacFilePromiseWrapper[] = [];
  private readonly _syncPromisesTimer = new Timer(QUEUE_DELAY_MS);
  private readonly _asyncPromisesTimer = new Timer(QUEUE_DELAY_MS);

  constructor() {
    super();
    this._syncPromisesTimer.addEventListener(TimerEvent.TIMER, closure(this, 'processSyncPromises'));
    this._asyncPromisesTimer.addEventListener(TimerEvent.TIMER, closure(this, 'processAsyncPromises'));
  }

  /**
   * Reads the codes through this, so it has to be called on the class and not passed around as a
   * bare function.
   */
  static newFilePromiseErrorEvent(errorCode: int): Event {
    const message = errorCode === this.FILE_PROMISE_ERR_TIMEOUT ? 'No data came in time.' : 'There is nothing to read.';
    return new IOErrorEvent(IOErrorEvent.IO_ERROR, false, false, message, errorCode);
  }

  /** False where a clipboard promises nothing. */
  addPromises(clipboard: Clipboard, dropFolderPath: string): boolean {
    const promises = strict(clipboard, Clipboard)?.getData(ClipboardFormats.FILE_PROMISE_LIST_FORMAT);
    // An empty list still gives true: it is a list of promises, and nothing gets queued.
    if (!Array.isArray(promises)) return false;
    const folder = new File(as(dropFolderPath, String));
    // Entries that aren't file promises are skipped without an error.
    for (const promise of promises)
      if (is(promise, IFilePromise))
        (promise.isAsync ? this._asyncPromises : this._syncPromises).push(new MacFilePromiseWrapper(promise, folder));
    if (this._syncPromises.length) this._syncPromisesTimer.start();
    // With two promises active no timer is needed, since onAsyncPromiseDone drains the queue when
    // one of them ends.
    if (this._asyncPromises.length && this._activePromises.length < MAX_ACTIVE_ASYNC_PROMISES)
      this._asyncPromisesTimer.start();
    return true;
  }

  /** @internal */
  processSyncPromises(event: TimerEvent | null = null): void {
    // Stopped before the work and started again after it, so a long write is followed by a full
    // pause and not by a tick that is already due.
    this._syncPromisesTimer.stop();
    this._syncPromises.shift()?.open();
    if (this._syncPromises.length) this._syncPromisesTimer.start();
  }

  /** @internal */
  processAsyncPromises(event: TimerEvent | null = null): void {
    this._asyncPromisesTimer.stop();
    // With five promises waiting and none active, two are opened here and three stay queued until
    // a DONE event.
    while (this._asyncPromises.length && this._activePromises.length < MAX_ACTIVE_ASYNC_PROMISES) {
      const promise = this._asyncPromises.shift()!;
      // A promise that failed to open has already reported its error and cleaned up, and sends no
      // DONE. It must not take a place, which would then stay taken.
      if (!promise.open()) continue;
      promise.addEventListener(MacFilePromiseWrapper.DONE, closure(this, 'onAsyncPromiseDone'));
      this._activePromises.push(promise);
    }
  }

  /** @internal */
  onAsyncPromiseDone(event: Event): void {
    const index = this._activePromises.indexOf(event.target as MacFilePromiseWrapper);
    if (index >= 0) this._activePromises.splice(index, 1);
    this.processAsyncPromises();
  }
}
