import type { Quillfen } from '../face';
import type { Sdk } from '../Sdk';
import { Event } from './events';
import { SdkEventSource, type Listener } from './SdkEventSource';

/** Where the parts of the SDK and the game meet. Each listener gets one argument: the list of the event's values. */
export class EventHub extends SdkEventSource {
  constructor(private readonly sdk: Sdk) {
    super();
  }

  override on(event: string, listener: Listener): void {
    if (this.sdk.clone) this.sdk.clone.on(event, listener);
    else super.on(event, listener);
  }

  override dispatch(event: string, ...values: unknown[]): void {
    super.dispatch(event, values);
  }

  /** The game's listeners hear the clone as well. */
  reregister(clone: Quillfen): void {
    for (const event of Object.values(Event))
      for (const listener of this.listeners.get(event) ?? []) clone.on(event, listener);
  }
}
