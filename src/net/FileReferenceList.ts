import { Event } from '../events/Event';
import { EventDispatcher } from '../events/EventDispatcher';
import { as3 } from '../kernel/class';
import { sends } from '../kernel/metaTags';
import type { FileFilter } from './FileFilter';
import { FileReference } from './FileReference';
import { pickFiles } from './pickFiles';

/** Lets the player pick several files at once. */
export class FileReferenceList extends EventDispatcher {
  static {
    as3(this, 'flash.net::FileReferenceList', { meta: [sends('select', 'Event'), sends('cancel', 'Event')] });
  }

  private _files: FileReference[] | undefined;

  constructor() {
    super();
  }

  get fileList(): FileReference[] | undefined {
    return this._files;
  }

  browse(typeFilter: FileFilter[] | null = null): boolean {
    pickFiles(typeFilter, true, files => {
      if (files.length) this._files = files.map(file => new FileReference().__fromFile(file));
      this.dispatchEvent(new Event(files.length ? Event.SELECT : Event.CANCEL));
    });
    return true;
  }
}
