import type { Sdk } from '../Sdk';
import { parseDocument, type Json } from './DocumentStore';
import { progressOf } from './joinProgress';
import type { Storage } from './Storage';
import { LIMIT_MS, withLimit } from './withLimit';

/** For so long nobody else is expected to write. */
const FRESH_MS = 60_000;

/** The portal's copy of the player's document, to which other devices write as well. Nothing is sent before it has told what it has. */
export class PortalCopy {
  private answeredAt = 0;
  /** What was there then. Nobody tells whether something has arrived that was sent since. */
  private progress = '';
  /** The last progress that was sent. */
  private sent = '';
  private isAsking = false;
  private hasFailed = false;
  /** It answers, but what it was sent isn't there. */
  private isRefusing = false;

  constructor(
    private readonly sdk: Sdk,
    private readonly storage: Storage,
  ) {}

  /** Nothing where the portal has no progress, or none that can be read. Rejected where that can't be found out. */
  async read(): Promise<Json | null> {
    const fail = (): never => {
      throw new Error('The portal does not answer');
    };
    const text = await withLimit(this.sdk.adapter.loadUserDataAsync(), LIMIT_MS, fail).catch((error: unknown) => {
      this.hasFailed = true;
      throw error;
    });
    this.hasFailed = false;
    const found = parseDocument(text);
    if (text && !found) this.storage.keepDamaged(text);
    this.answeredAt = Date.now();
    this.progress = progressOf(found ?? {}).data;
    return this.progress ? found : null;
  }

  /** Whether what it is sent will be there, as far as is known. */
  get isKeeping(): boolean {
    return !!this.sdk.adapter.portal.keepsProgress && !this.hasFailed && !this.isRefusing;
  }

  /** Sends what the portal lacks, with what the player has reached elsewhere meanwhile. Another device may write at the same time. */
  async update(): Promise<void> {
    if (this.isAsking) return;
    this.isAsking = true;
    const found = await this.read().catch(() => null);
    if (found) this.storage.meet(found);
    this.isAsking = false;
    const progress = this.storage.getUserData();
    // Without an answer the next save asks again.
    if (this.hasFailed) return;
    const isThere = progress === this.progress;
    if (isThere || progress === this.sent) this.isRefusing = !isThere;
    if (isThere) return;
    this.send();
    if (progress === this.sent) return;
    this.sent = progress;
    // Look once more whether it is there.
    this.storage.requestSave();
  }

  /** A page that closes has no time to ask. One that was only left open has nothing to tell. */
  updateLast(): void {
    if (this.storage.getUserData() === this.progress) return;
    if (!this.hasFailed && Date.now() - this.answeredAt < FRESH_MS) this.send();
    else void this.update();
  }

  private send(): void {
    this.sdk.adapter.saveUserData(this.storage.getDocumentText());
  }
}
