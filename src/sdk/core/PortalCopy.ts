import type { Sdk } from '../Sdk';
import { parseDocument, type Json } from './DocumentStore';
import { mayReplace, progressOf } from './progress';
import { LIMIT_MS, withLimit } from './withLimit';

/** For so long nobody else is expected to write. */
const FRESH_MS = 60_000;

/** The portal's copy of the player's document, to which other devices write as well. Nothing is sent before it has told what it has. */
export class PortalCopy {
  private answeredAt = 0;
  /** What was there then. Nobody tells whether something has arrived that was sent since. */
  private progress = '';
  /** The player has got further elsewhere. The next start chooses. */
  private isAhead = false;
  private isAsking = false;

  constructor(
    private readonly sdk: Sdk,
    private readonly getDocument: () => Json,
    private readonly keepDamaged: (text: string) => void,
  ) {}

  /** Nothing where the portal has no document, or none that can be read. Rejected where that can't be found out. */
  async read(): Promise<Json | null> {
    const fail = (): never => {
      throw new Error('The portal does not answer');
    };
    const text = await withLimit(this.sdk.adapter.loadUserDataAsync(), LIMIT_MS, fail);
    const found = parseDocument(text);
    if (text && !found) this.keepDamaged(text);
    this.answeredAt = Date.now();
    this.progress = found ? progressOf(found) : '';
    return found;
  }

  /** Looks what the player has reached elsewhere meanwhile, before that is written over. */
  async update(): Promise<void> {
    if (this.isAsking || this.isAhead) return;
    this.isAsking = true;
    try {
      const other = await this.read();
      this.isAhead = !!other && !mayReplace(this.getDocument(), other);
      this.send();
    } catch {
      // The next save asks again.
    }
    this.isAsking = false;
  }

  /** A page that closes has no time to ask. One that was only left open has nothing to tell. */
  updateLast(): void {
    if (progressOf(this.getDocument()) === this.progress) return;
    if (Date.now() - this.answeredAt < FRESH_MS) this.send();
    else void this.update();
  }

  private send(): void {
    if (!this.isAhead) this.sdk.adapter.saveUserData(JSON.stringify(this.getDocument()));
  }
}
