import { Event } from '../../events/Event';
import { Timer } from '../../events/timers/Timer';
import { IOErrorEvent } from '../../events/loading/IOErrorEvent';
import { TimerEvent } from '../../events/timers/TimerEvent';
import { gameClass } from '../../kernel/class';
import { trace } from '../../kernel/log';
import type { SoundChannel } from '../../media/SoundChannel';
import { SoundMixer } from '../../media/SoundMixer';
import { Sound } from '../../swf/instance/Sound';
import { listenOnce } from '../../swf/listenOnce';
import { listen, unlisten } from '../listen';

/** How much louder or quieter a fade makes the music at each tick of 50 ms. */
const FADE = 0.01;

/** A piece of music. Its symbol's class extends this one. */
export class BGM extends Sound {
  static {
    gameClass(this, 'Game.Manager.Sound::BGM');
  }

  private sndObj: Sound = this;
  /** The latest play, also when it is over. */
  private sndChannel: SoundChannel | null = null;
  private sndVolume: number = 1;
  private sndPan: number = 0;
  /** Where `pauseSound` stopped, in milliseconds. */
  private sndPosTime: number = 0;
  private sndFadeIn: boolean = false;
  private sndFadeOut: boolean = false;
  private loop: boolean = false;
  private sndTimer: Timer = new Timer(50);

  constructor() {
    super();
    listen(this.sndTimer, TimerEvent.TIMER, this, this.sndTimerHandler);
    this.sndTimer.start();
  }

  playSound(): void {
    this.stopSound();
    this.start();
    trace('playSound() ');
  }

  playSoundLoop(): void {
    this.stopSound();
    this.loop = true;
    this.start();
    trace('playSoundLoop() ');
  }

  stopSound(): void {
    if (!this.sndChannel) return;
    this.halt(this.sndChannel);
    this.loop = false;
    trace('stopSound() ');
  }

  pauseSound(): void {
    if (!this.sndChannel) return;
    this.sndPosTime = this.sndChannel.position;
    this.halt(this.sndChannel);
    trace(`pauseSound(), Position :${this.sndPosTime}`);
  }

  /** Music that is repeated goes on being so, from its beginning. */
  resumeSound(): void {
    const { loop } = this;
    this.stopSound();
    this.loop = loop;
    this.start(this.sndPosTime);
    trace('resumeSound() ');
  }

  setVolume(volume: number): void {
    this.sndVolume = volume;
    this.applyTransform();
  }

  setPan(pan: number): void {
    this.sndPan = pan;
    this.applyTransform();
  }

  /** Up to the full volume in five seconds; `reset` begins in silence. */
  fadeIn(reset: boolean): void {
    this.sndFadeIn = true;
    this.sndFadeOut = false;
    if (reset) this.setVolume(0);
    trace('Fade In Effect ');
  }

  /** Down to silence in five seconds; `reset` begins at the full volume. */
  fadeOut(reset: boolean): void {
    this.sndFadeOut = true;
    this.sndFadeIn = false;
    if (reset) this.setVolume(1);
    trace('Fade Out Effect ');
  }

  /** @internal */
  get __isPlaying(): boolean {
    return !!this.sndChannel && SoundMixer.__isSoundChannelRegistered(this.sndChannel);
  }

  /** @internal Calls back when the piece has come and is decoded, also if it's damaged: at once where that is so already. */
  __whenThere(begin: () => void): void {
    if (this._bufferReady) begin();
    else listenOnce(this.__tag!.getInstance()!, [Event.COMPLETE, IOErrorEvent.IO_ERROR], begin);
  }

  /** @internal Other music begins, and this is never played again. */
  __dismiss(): void {
    this.stopSound();
    this.sndTimer.stop();
  }

  private start(position: number = 0): void {
    this.sndChannel = this.sndObj.play(position);
    if (this.loop) listen(this.sndChannel!, Event.SOUND_COMPLETE, this, this.sound_loop);
    this.applyTransform();
  }

  private halt(channel: SoundChannel): void {
    channel.stop();
    unlisten(channel, Event.SOUND_COMPLETE, this, this.sound_loop);
  }

  private applyTransform(): void {
    const { sndChannel: channel } = this;
    if (!channel) return;
    const transform = channel.soundTransform;
    transform.volume = this.sndVolume;
    transform.pan = this.sndPan;
    channel.soundTransform = transform;
  }

  private sound_loop(event: Event): void {
    this.start();
    trace('Loop Back ');
  }

  private sndTimerHandler(event: Event): void {
    if (this.sndFadeIn) {
      const volume = this.sndVolume + FADE;
      this.sndFadeIn = volume <= 1;
      this.setVolume(Math.min(volume, 1));
    } else if (this.sndFadeOut) {
      const volume = this.sndVolume - FADE;
      this.sndFadeOut = volume >= 0;
      this.setVolume(Math.max(volume, 0));
    }
  }
}
