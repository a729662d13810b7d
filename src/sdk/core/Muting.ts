import type { Sdk } from '../Sdk';
import { page } from '../page';
import { Event } from './events';

/** Why the game is silent. It sounds again when no reason is left. "button" is the portal's own: the game goes on. */
export type MuteReason = 'background' | 'call' | 'ad' | `late ad of ${string}` | 'panel' | 'offline' | 'button';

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
      if (!isNeeded) this.silence();
      return;
    }
    const before = this.state;
    if (isNeeded) this.reasons.add(reason);
    else this.reasons.delete(reason);
    const { state } = this;
    // A newer copy hears of the phone as well, and mustn't wake the game under an ad.
    if (state === before || (state !== 'covered' && page.Quillfen?.isMuted)) return;
    if (state === 'on') this.sdk.hub.dispatch(Event.UNMUTE);
    else this.silence();
  }

  private get state(): 'on' | 'silent' | 'covered' {
    if (!this.reasons.size) return 'on';
    return this.reasons.size === 1 && this.reasons.has('button') ? 'silent' : 'covered';
  }

  /** The player has got to the game: nothing is in front of it, whatever was said. */
  clear(): void {
    for (const reason of ['ad', ...this.reasons] as const) if (reason !== 'button') this.set(reason, false);
    this.silence();
  }

  /** Where there is a reason. A game that somebody else has woken sounds again. */
  private silence(): void {
    const { state } = this;
    if (state !== 'on') this.sdk.hub.dispatch(Event.MUTE, state === 'silent');
  }
}
