/* oxlint-disable no-unused-private-class-members -- declared for those who build on it */
import { gameClass } from '../../kernel/class';
import type { SoundChannel } from '../../media/SoundChannel';
import { Sound } from '../../swf/instance/Sound';

/** A sound effect. */
export class SE extends Sound {
  static {
    gameClass(this, 'Game.Manager.Sound::SE');
  }

  private sndObj: Sound = this;
  private sndChannel: SoundChannel | null = null;
  private sndVolume: number = 1;

  playSound(volume: number = 1): void {}
  stopSound(): void {}
  setVolume(volume: number): void {}
}
