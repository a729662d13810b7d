import { Event } from '../../events/Event';
import { as3, closure } from '../../kernel/class';
import type { Sound } from '../../media/Sound';
import type { SoundChannel } from '../../media/SoundChannel';
import { SoundMixer } from '../../media/SoundMixer';
import { SoundTransform } from '../../media/SoundTransform';

/** A point of a volume curve: milliseconds from where the sound starts, and the volumes there, from 0 to 1. */
export interface EnvelopePoint {
  time: number;
  left: number;
  right: number;
}

/** The graph runs while the fades are made, so that a sound must not be heard before it has them. */
const SILENT = new SoundTransform(0);

/** Plays a stretch of a sound, as often as its movie says. */
export class SoundChannelInternal {
  static {
    as3(this, 'flash.__native.format.swf.media::SoundChannelInternal');
  }

  private _channel: SoundChannel | null = null;

  /** Times are in milliseconds. `handler` is called once, at the end of all plays or when they are stopped. */
  constructor(
    private readonly _sound: Sound,
    private readonly _startTime: number,
    private readonly _stopTime: number,
    private _loops: int,
    private readonly _envelope: readonly EnvelopePoint[],
    private handler: ((channel: SoundChannelInternal) => void) | null,
  ) {}

  /** False also when somebody has silenced the whole page, which calls no handler. */
  get isPlaying(): boolean {
    return this._channel !== null && SoundMixer.__isSoundChannelRegistered(this._channel);
  }

  /** @internal */
  __play(): void {
    const duration = this._stopTime - this._startTime;
    const channel = (this._channel = this._sound.play(this._startTime, 0, SILENT, duration));
    channel.addEventListener(Event.SOUND_COMPLETE, closure(this, '__complete'));
    const nodes = channel._webAudioNodes;
    if (!nodes) return;
    // The stretch may begin and end anywhere in a wave, which would click.
    nodes.smoothVolume(0, 1);
    for (const { time, left, right } of this._envelope) {
      nodes.leftPeak(left, time / 1000, 1);
      nodes.rightPeak(right, time / 1000, 1);
    }
    nodes.smoothVolume(1, 0, duration / 1000, false);
  }

  stop(): void {
    this.__stop();
    const { handler } = this;
    this.handler = null;
    handler?.(this);
  }

  /** @internal */
  __complete(): void {
    this.__stop();
    if (--this._loops > 0) this.__play();
    else this.stop();
  }

  private __stop(): void {
    this._channel?.removeEventListeners(Event.SOUND_COMPLETE);
    this._channel?.stop();
    this._channel = null;
  }
}
