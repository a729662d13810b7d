import { gameClass } from '../../kernel/class';
import type { SoundChannel } from '../../media/SoundChannel';
import { Sound } from '../../swf/instance/Sound';

/** A sound effect. It plays once; nobody needs to keep it. */
export class SE extends Sound {
  static {
    gameClass(this, 'Game.Manager.Sound::SE');
  }

  private sndObj: Sound = this;
  private sndChannel: SoundChannel | null = null;
  private sndVolume: number = 1;

  playSound(volume: number = 1): void {
    this.stopSound();
    // A blow that is heard seconds later is worse than a silent one.
    if (this.__tag?.isAwaited) return;
    this.sndChannel = this.sndObj.play();
    this.setVolume(volume);
  }

  stopSound(): void {
    this.sndChannel?.stop();
  }

  setVolume(volume: number): void {
    this.sndVolume = volume;
    const { sndChannel: channel } = this;
    if (!channel) return;
    const transform = channel.soundTransform;
    transform.volume = this.sndVolume;
    channel.soundTransform = transform;
  }
}
