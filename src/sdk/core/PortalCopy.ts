import { textAt, type Json } from './DocumentStore';
import { progressIn } from './joinCopies';
import type { Storage } from './Storage';
import { LIMIT_MS, withLimit } from './withLimit';

/** For so long nobody else is expected to write. */
const FRESH_MS = 60_000;
/** A message may get lost once. */
const MOST_TRIES = 2;

/** The portal's copy of the player's document, to which other devices write as well. Nothing is sent before it has told what it has. */
export class PortalCopy {
  /** 0 if it hasn't when it was asked last. */
  private answeredAt = 0;
  /** What the player had reached there then, and in whose document. Both are empty where there was none. */
  private there = '';
  private owner = '';
  private sent = '';
  /** So often something was sent since the portal has last had anything new. */
  private tries = 0;
  private isAsking = false;
  /** The last one that the log has. Each save finds it anew. */
  private fault = '';

  constructor(private readonly storage: Storage) {}

  /** Nothing where there is none, or where that can't be found out in time. */
  async read(isStart = false, limitMs = LIMIT_MS): Promise<Json | null> {
    const answer = (isStart || this.storage.isPlaying()) && this.storage.sdk.adapter.loadUserDataAsync();
    const giveUp = (): never => {
      throw new Error('No answer in time');
    };
    const text = await withLimit(Promise.resolve(answer), limitMs, giveUp).catch((error: unknown) => {
      this.explain(String(error));
      return false as const;
    });
    const found = this.storage.readText(text);
    const owner = found ? textAt(found, 'user.player') : '';
    // Once somebody else has signed in, on another page, the portal answers with what is his. At the start all of it is the player's.
    const isOwn = isStart || owner === this.owner || owner === this.storage.getSlotName();
    this.answeredAt = text !== false && isOwn ? Date.now() : 0;
    if (!this.answeredAt) return null;
    this.owner = owner;
    this.there = found ? progressIn(found) : '';
    return found;
  }

  /** Whether what it is sent will be there, as far as is known. */
  get isKeeping(): boolean {
    return !!this.answeredAt && this.tries < MOST_TRIES;
  }

  /** Sends what the portal lacks, with what the player has reached elsewhere meanwhile. Another device may write at the same time. */
  async update(): Promise<void> {
    if (this.isAsking) return;
    this.isAsking = true;
    const before = this.there;
    const found = await this.read();
    this.isAsking = false;
    // Without an answer the next save asks again.
    if (!this.answeredAt) return;
    if (found && this.there !== before) this.storage.meet(found);
    const mine = progressIn(this.storage.document);
    if (this.there !== before || this.there === mine) this.tries = 0;
    if (this.there === mine) return;
    if (this.sent === mine && this.tries >= MOST_TRIES) return this.explain("What it was sent isn't there");
    // Look once more whether it is there.
    if (this.send(mine)) this.storage.requestSave();
  }

  private explain(fault: string): void {
    if (fault !== this.fault) this.storage.sdk.log.log(`The portal doesn't keep the game: ${fault}`);
    this.fault = fault;
  }

  /** A page that closes has no time to ask. One that was only left open has nothing to tell. */
  updateLast(): void {
    const mine = progressIn(this.storage.document);
    if (mine === this.there || mine === this.sent) return;
    if (Date.now() - this.answeredAt < FRESH_MS && this.storage.isPlaying()) this.send(mine);
    else void this.update();
  }

  /** Answers whether the portal takes anything yet. */
  private send(progress: string): boolean {
    const isTaken = this.storage.sdk.adapter.saveUserData(this.storage.getDocumentText());
    if (isTaken) {
      this.tries++;
      this.sent = progress;
    }
    return isTaken;
  }
}
