import { ByteArray } from '../../core/utils/ByteArray';
import { as3 } from '../../kernel/class';
import { SoundCompression } from '../data/constants';
import type { TagSoundStreamBlock, TagSoundStreamHead } from '../tags/soundTags';

/** The count of samples and the seek value in front of each frame's share of an MP3. */
const MP3_HEADER = 4;

/** The sound that runs along a timeline, put together from the shares of its frames. */
export class SoundStream {
  static {
    as3(this, 'flash.__native.format.swf.timeline::SoundStream');
  }

  startFrame: uint = 0;
  numFrames: uint = 0;
  numSamples: uint = 0;
  compression: uint = 0;
  rate: uint = 0;
  size: uint = 0;
  type: uint = 0;
  private readonly _data = new ByteArray();

  constructor(head: TagSoundStreamHead | null = null) {
    if (!head) return;
    this.compression = head.streamSoundCompression;
    this.rate = head.streamSoundRate;
    this.size = head.streamSoundSize;
    this.type = head.streamSoundType;
  }

  get data(): ByteArray {
    return this._data;
  }

  /** @internal */
  __append({ soundData }: TagSoundStreamBlock): void {
    this.numFrames++;
    if (this.compression !== SoundCompression.MP3 || soundData.length < MP3_HEADER) return;
    const bytes = soundData.__data();
    const samples = bytes[0]! | (bytes[1]! << 8);
    if (samples === 0) return;
    this.numSamples += samples;
    this._data.__write(bytes.subarray(MP3_HEADER));
  }

  toString(): string {
    const { startFrame, numFrames, numSamples, data } = this;
    return `[SoundStream] StartFrame: ${startFrame}, Frames: ${numFrames}, Samples: ${numSamples}, Bytes: ${data.length}`;
  }
}
