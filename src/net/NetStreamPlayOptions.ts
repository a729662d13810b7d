import { EventDispatcher } from '../events/EventDispatcher';
import { as3 } from '../kernel/class';

/** Which stream to play, and how it takes over from the one that plays. */
export class NetStreamPlayOptions extends EventDispatcher {
  static {
    as3(this, 'flash.net::NetStreamPlayOptions', { dynamic: true });
  }

  streamName: string | null = null;
  oldStreamName: string | null = null;
  start: number = -2;
  len: number = -1;
  offset: number = -1;
  transition: string | null = null;

  constructor() {
    super();
  }
}
