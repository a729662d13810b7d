export type Listener = (...values: any[]) => unknown;

/** Hands events to whoever has asked for them, with their values as arguments. */
export class SdkEventSource {
  protected readonly listeners = new Map<string, Listener[]>();

  on(event: string, listener: Listener): void {
    // A new list each time: a dispatch that runs goes on with the old one.
    this.listeners.set(event, [...(this.listeners.get(event) ?? []), listener]);
  }

  dispatch(event: string, ...values: unknown[]): void {
    for (const listener of this.listeners.get(event) ?? []) {
      try {
        listener(...values);
      } catch {
        // One bad listener is no reason for the others to miss the event.
      }
    }
  }

  clear(): void {
    this.listeners.clear();
  }
}
