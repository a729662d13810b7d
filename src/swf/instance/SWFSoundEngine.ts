import { Event } from '../../events/Event';
import { IOErrorEvent } from '../../events/loading/IOErrorEvent';
import { as3 } from '../../kernel/class';
import type { Sound } from '../../media/Sound';
import type { SWFSoundInfo } from '../data/sounds';
import { listenOnce } from '../listenOnce';
import type { TagDefineSound } from '../tags/soundTags';
import { SoundChannelInternal } from './SoundChannelInternal';

/** 1 in the envelopes of movies. */
const FULL_VOLUME = 32768;

/** Plays the sounds that a display object's timeline starts, or a button's changes of state. */
export class SWFSoundEngine {
  static {
    as3(this, 'flash.__native.format.swf.media::SWFSoundEngine');
  }

  /** What plays, by sound. */
  private readonly _channels = new Map<Sound, Set<SoundChannelInternal>>();
  /** What is to be done when a sound is decoded. */
  private readonly _queue = new Map<TagDefineSound, SWFSoundInfo[]>();

  /** Starts the sound, or stops it. */
  process(soundTag: TagDefineSound, soundInfo: SWFSoundInfo): void {
    const sound = soundTag.getInstance() as Sound | null;
    if (!sound) return;
    if (!sound._bufferReady) return this.__waitBuffer(soundTag, soundInfo, sound);
    // Damaged, or there is no audio.
    if (!sound._buffer) return;
    let playing = this._channels.get(sound);
    if (!playing) this._channels.set(sound, (playing = new Set()));
    for (const channel of playing) if (!channel.isPlaying) playing.delete(channel);
    if (soundInfo.syncStop) for (const channel of playing) channel.stop();
    else if (!soundInfo.syncNoMultiple || playing.size === 0) this.__start(sound, playing, soundTag, soundInfo);
  }

  /** For an object that is gone. */
  stopAll(): void {
    for (const playing of this._channels.values()) for (const channel of playing) channel.stop();
    this._channels.clear();
    // The click that led to another screen is still to be heard. Nobody could stop what repeats itself.
    for (const [tag, waiting] of this._queue)
      this._queue.set(
        tag,
        waiting.filter(info => !(info.hasLoops && info.loopCount > 1)),
      );
  }

  private __waitBuffer(soundTag: TagDefineSound, soundInfo: SWFSoundInfo, sound: Sound): void {
    const waiting = this._queue.get(soundTag);
    if (waiting) return void waiting.push(soundInfo);
    this._queue.set(soundTag, [soundInfo]);
    listenOnce(sound, [Event.COMPLETE, IOErrorEvent.IO_ERROR], () => {
      const infos = this._queue.get(soundTag)!;
      this._queue.delete(soundTag);
      for (const info of infos) this.process(soundTag, info);
    });
  }

  private __start(
    sound: Sound,
    playing: Set<SoundChannelInternal>,
    { soundSampleCount: samples }: TagDefineSound,
    { hasInPoint, inPoint, hasOutPoint, outPoint, hasLoops, loopCount, hasEnvelope, envelopeRecords }: SWFSoundInfo,
  ): void {
    // Movies count in samples, of which a sound has as many for two sides as for one.
    const millisecondsOf = (position: uint): number => Math.trunc((position * sound.length) / (samples || Infinity));
    const start = hasInPoint && inPoint <= samples ? millisecondsOf(inPoint) : 0;
    const stop = hasOutPoint && outPoint <= samples ? millisecondsOf(outPoint) : sound.length;
    if (stop <= start) return;
    const envelope = (hasEnvelope ? envelopeRecords : []).map(({ pos44, leftLevel, rightLevel }) => ({
      time: pos44 / 44.1,
      left: leftLevel / FULL_VOLUME,
      right: rightLevel / FULL_VOLUME,
    }));
    const channel = new SoundChannelInternal(sound, start, stop, hasLoops ? loopCount : 1, envelope, ended =>
      playing.delete(ended),
    );
    playing.add(channel);
    channel.__play();
  }
}
