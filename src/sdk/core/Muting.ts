import type { Sdk } from '../Sdk';
import { page } from '../page';
import { Event } from './events';

/** Why the game is silent. It sounds again when no reason is left. */
export type MuteReason = 'background' | 'call' | 'ad' | `late ad of ${string}` | 'panel' | 'offline';

export class Muting {
  private readonly reasons = new Set<MuteReason>();

  constructor(private readonly sdk: Sdk) {}

  has(reason: MuteReason): boolean {
    return this.reasons.has(reason);
  }

  set(reason: MuteReason, isNeeded: boolean): void {
    // A newer copy shows the ads, but the one that was here first knows of the phone.
    if (reason === 'ad' && page.Quillfen && !this.sdk.isLive) {
      page.Quillfen.isMuted = isNeeded;
      return;
    }
    const wasMuted = this.reasons.size > 0;
    if (isNeeded) this.reasons.add(reason);
    else this.reasons.delete(reason);
    const isMuted = this.reasons.size > 0;
    // A newer copy hears of the phone as well, and mustn't wake the game under an ad.
    if (isMuted !== wasMuted && (isMuted || !page.Quillfen?.isMuted))
      this.sdk.hub.dispatch(isMuted ? Event.MUTE : Event.UNMUTE);
  }

  /** The player has got to the game: nothing is in front of it, whatever was said. */
  clear(): void {
    for (const reason of ['ad', ...this.reasons] as const) this.set(reason, false);
  }
}
