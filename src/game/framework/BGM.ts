/* oxlint-disable no-unused-private-class-members -- declared for those who build on it */
import { gameClass } from '../../kernel/class';
import type { SoundChannel } from '../../media/SoundChannel';
import { Sound } from '../../swf/instance/Sound';

/** A piece of music. */
export class BGM extends Sound {
  static {
    gameClass(this, 'Game.Manager.Sound::BGM');
  }

  private sndObj: Sound = this;
  private sndChannel: SoundChannel | null = null;
  private sndVolume: number = 1;
  private sndPan: number = 0;
  private sndPosTime: number = 0;
  private sndFadeIn: boolean = false;
  private sndFadeOut: boolean = false;
  private loop: boolean = false;

  playSound(): void {}
  playSoundLoop(): void {}
  stopSound(): void {}
  pauseSound(): void {}
  resumeSound(): void {}
  setVolume(volume: number): void {}
  setPan(pan: number): void {}
  fadeIn(reset: boolean): void {}
  fadeOut(reset: boolean): void {}
}
