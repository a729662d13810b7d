import { parseDocument, type Json } from './DocumentStore';

/**
 * The furthest progress of all pages on this device, in the string storage: a page that closes can look there and write there at once, while
 * the database may drop what comes in its last moments. Where there is no room for it, the database has to do.
 */
export class NewestProgress {
  private mine: string | null = null;

  constructor(private readonly getPlace: () => string) {}

  /** What another page has left there, or an earlier one. */
  readOther(): Json | null {
    try {
      const text = localStorage.getItem(this.getPlace());
      return text === this.mine ? null : parseDocument(text);
    } catch {
      return null;
    }
  }

  write({ user }: Json): void {
    const text = JSON.stringify({ user });
    try {
      localStorage.setItem(this.getPlace(), text);
      this.mine = text;
    } catch {
      this.clear();
    }
  }

  /** What was there before would be taken for another page's. */
  private clear(): void {
    try {
      localStorage.removeItem(this.getPlace());
      this.mine = null;
    } catch {
      // The player allows no storage.
    }
  }
}
