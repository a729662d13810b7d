import type { Sdk } from '../Sdk';
import { Event } from './events';

/** What can need silence. The game sounds again when none of them does. */
export type MuteReason = 'background' | 'call' | 'ad';

export class Muting {
  private readonly reasons = new Set<MuteReason>();

  constructor(private readonly sdk: Sdk) {}

  has(reason: MuteReason): boolean {
    return this.reasons.has(reason);
  }

  set(reason: MuteReason, isNeeded: boolean): void {
    const wasMuted = this.reasons.size > 0;
    if (isNeeded) this.reasons.add(reason);
    else this.reasons.delete(reason);
    const isMuted = this.reasons.size > 0;
    if (isMuted !== wasMuted) this.sdk.hub.dispatch(isMuted ? Event.MUTE : Event.UNMUTE);
  }
}
