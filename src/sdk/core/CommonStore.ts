import { DocumentStore } from './DocumentStore';

/** What all games of a portal on this site share: who the device is. */
export class CommonStore extends DocumentStore {
  async initializeAsync(): Promise<void> {
    await this.openDatabase('Quillfen.Common', 'indexedDB StorageCommon Error: at least one argument required');
    this.countLaunch();
    // Stored with the first save: a newer copy of the SDK reads it soon after.
    this.getUserId();
    await this.start();
  }
}
