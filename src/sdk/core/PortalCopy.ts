import type { Sdk } from '../Sdk';
import { parseDocument, type Json } from './DocumentStore';
import { mayReplace, progressOf } from './progress';
import { LIMIT_MS, withLimit } from './withLimit';

/** For so long nobody else is expected to write. */
const FRESH_MS = 60_000;

/** The portal's copy of the player's document, to which other devices write as well. */
export class PortalCopy {
  /**
   * Nothing is sent before the portal has told what it has, nor while that is what the player has reached elsewhere: the next start
   * chooses.
   */
  private state: 'unread' | 'behind' | 'ahead' = 'unread';
  private isAsking = false;
  private askedAt = 0;
  /** What was there then. Nobody tells whether something has arrived that was sent since. */
  private progress = '';

  constructor(
    private readonly sdk: Sdk,
    private readonly getDocument: () => Json,
    private readonly keepDamaged: (text: string) => void,
  ) {}

  /** Fulfilled with nothing where the portal has no document, or none that can be read. */
  async read(): Promise<Json | null> {
    const fail = (): never => {
      throw new Error('The portal does not answer');
    };
    try {
      const text = await withLimit(this.sdk.adapter.loadUserDataAsync(), LIMIT_MS, fail);
      const found = parseDocument(text);
      if (text && !found) this.keepDamaged(text);
      this.state = 'behind';
      this.askedAt = Date.now();
      this.progress = found ? progressOf(found) : '';
      return found;
    } catch {
      this.state = 'unread';
      return null;
    }
  }

  /** Looks what the player has reached elsewhere meanwhile, before that is written over. */
  async update(): Promise<void> {
    if (this.isAsking || this.state === 'ahead') return;
    this.isAsking = true;
    const other = await this.read();
    this.isAsking = false;
    if (other && !mayReplace(this.getDocument(), other)) this.state = 'ahead';
    this.send();
  }

  /** A page that closes has no time to ask. One that was only left open has nothing to tell. */
  updateLast(): void {
    if (progressOf(this.getDocument()) === this.progress) return;
    if (Date.now() - this.askedAt < FRESH_MS) this.send();
    else void this.update();
  }

  private send(): void {
    if (this.state === 'behind') this.sdk.adapter.saveUserData(JSON.stringify(this.getDocument()));
  }
}
