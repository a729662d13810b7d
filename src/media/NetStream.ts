import { EventDispatcher } from '../events/EventDispatcher';
import { as3 } from '../kernel/class';
import { stackTraceOf } from '../kernel/errors';
import { logError } from '../kernel/log';
import { frame } from '../render2d/frame';
import type { WebGLContext2D } from '../render2d/WebGLContext2D';
import type { TagVideoFrame } from '../swf/tags/videoTags';
import type { SoundTransform } from './SoundTransform';
import type { VideoDecoder } from './VideoDecoder';
import { VideoKeyFrame } from './VideoKeyFrame';
import { VideoManager } from './VideoManager';

/** No frame has this number. */
const NONE = -1;

/**
 * Brings a video to the object that shows it. The videos of movies are there; streams from a network are not.
 *
 * A timeline says which frame is to be seen. Only when that is about to be drawn is it decoded, from the nearest key frame before it
 * or from the frame on show, whichever is nearer.
 */
export class NetStream extends EventDispatcher {
  static {
    as3(this, 'flash.net::NetStream');
  }

  audioReliable: boolean = false;
  audioSampleAccess: boolean = false;
  backBufferTime: number = 30;
  bufferTime: number = 1;
  bufferTimeMax: number = 0;
  checkPolicyFile: boolean = false;
  client: object | null = null;
  dataReliable: boolean = false;
  inBufferSeek: boolean = false;
  maxPauseBufferTime: number = 60;
  multicastAvailabilitySendToAll: boolean = false;
  multicastAvailabilityUpdatePeriod: number = NaN;
  multicastFetchPeriod: number = NaN;
  multicastPushNeighborLimit: number = NaN;
  multicastRelayMarginDuration: number = NaN;
  multicastWindowDuration: number = NaN;
  useHardwareDecoder: boolean = true;
  useJitterBuffer: boolean = false;
  videoReliable: boolean = false;
  videoSampleAccess: boolean = false;
  videoStreamSettings: object | null = null;
  soundTransform: SoundTransform | null = null;

  /** @internal */
  _disposed: boolean = false;
  /** @internal The frame of the stage in which somebody last looked at the video. */
  _usedInFrame: int = frame.number;
  /** @internal */
  _videoDecoder: VideoDecoder | null = null;
  /** @internal The frame that was decoded last. */
  _currentFrame: int = NONE;
  /** @internal One of the key frames that are known; the others hang from it. */
  _currentKeyFrame: VideoKeyFrame | null = null;

  private __characterID: int = 0;
  private __codecID: int = 0;
  private __frames: readonly (TagVideoFrame | undefined)[] = [];
  private __wantedFrame: int = NONE;
  private __isUndecodable: boolean = false;

  constructor() {
    super();
  }

  /** Frees all that the stream holds. It shows nothing any more. */
  dispose(): void {
    this.__sleep();
    this._disposed = true;
    this._currentKeyFrame = null;
    this.__frames = [];
  }

  // --- For the runtime -----------------------------------------------------------------------------------------------

  /** @internal */
  __setCharacterID(id: int): void {
    this.__characterID = id;
  }

  /** @internal */
  __getCharacterID(): int {
    return this.__characterID;
  }

  /** @internal */
  __setCodecID(id: int): void {
    this.__codecID = id;
  }

  /** @internal Chooses the frame to be seen. Whether that is another one. */
  __setFrameWithTag(frames: readonly TagVideoFrame[], index: uint): boolean {
    this.__frames = frames;
    if (index === this.__wantedFrame || this._disposed || this.__isUndecodable) return false;
    this.__wantedFrame = index;
    return true;
  }

  /** @internal Prepares the picture. Whether it is a new one. */
  __predrawFrame(ctx: WebGLContext2D, width: int, height: int): boolean {
    try {
      if (this.__wantedFrame !== NONE) this.__seekFrame(this.__wantedFrame);
      return this._currentFrame !== NONE && this._videoDecoder!.width() > 0 && this._videoDecoder!.predrawFrame(ctx);
    } catch (error) {
      // The codec module's memory is exhausted. The rest of the stage goes on.
      logError(stackTraceOf(error));
      this.dispose();
      return true;
    }
  }

  /** @internal */
  __drawFrame(ctx: WebGLContext2D, width: int, height: int): void {
    this._videoDecoder?.drawFrame(ctx, width, height);
  }

  /** @internal Frees the decoder and its picture until somebody looks at the video again. */
  __sleep(): void {
    this._videoDecoder?.dispose();
    this._videoDecoder = null;
    this._currentFrame = NONE;
  }

  /** @internal Decodes what the frame needs. False when nothing new is to be seen. */
  __seekFrame(index: int): boolean {
    if (index === this._currentFrame || !this.__startDataDecoding()) return false;
    if (index === 0 || index === this._currentFrame + 1) return this.__decodeFrame(index);
    if (!this.__findKeyFrame(index)) return false;
    const { _currentKeyFrame: keyFrame, _currentFrame: current } = this;
    const isOnTheWay = current <= index && keyFrame!.hasFrame(current);
    for (let i = isOnTheWay ? current + 1 : keyFrame!.frameIndex; i <= index; i++)
      if (!this.__decodeFrame(i)) return false;
    return true;
  }

  /** @internal */
  __startDataDecoding(): boolean {
    if (this._disposed || this.__isUndecodable) return false;
    this._videoDecoder ??= VideoManager.initDecoderWithData(this.__codecID);
    this.__isUndecodable = !this._videoDecoder;
    return !this.__isUndecodable;
  }

  /** @internal */
  __decodeFrame(index: int): boolean {
    const decoder = this._videoDecoder!;
    const data = this.__frames[index]?.videoData;
    // Movies leave out frames that look like the one before.
    if (data?.length) {
      const isDecoded = decoder.pushFrameFromData(data) && decoder.decodeFrame(index);
      decoder.popFrame();
      if (!isDecoded) return false;
      if (decoder.keyFrame()) this.__setKeyFrame(index);
    }
    this._currentFrame = index;
    this._currentKeyFrame?.setDeltaFrame(index);
    return true;
  }

  private __isKeyFrame(index: int): boolean {
    const decoder = this._videoDecoder!;
    const data = this.__frames[index]?.videoData;
    if (!data?.length) return false;
    const isKeyFrame = decoder.pushFrameFromData(data) && decoder.keyFrame();
    decoder.popFrame();
    return isKeyFrame;
  }

  /** @internal Goes to the key frame that the frame builds on. False when there is none. */
  __findKeyFrame(index: int): boolean {
    let known = this._currentKeyFrame;
    while (known && known.frameIndex > index) known = known.prevKeyFrame;
    while (known?.nextKeyFrame && known.nextKeyFrame.frameIndex <= index) known = known.nextKeyFrame;
    // Between what is known and the frame there may be a nearer one.
    const last = known ? known.frameIndex + known.deltaFrames : NONE;
    let i = index;
    while (i > last && !this.__isKeyFrame(i)) i--;
    if (i > last) this.__setKeyFrame(i);
    else if (known) this._currentKeyFrame = known;
    else return false;
    this._currentKeyFrame!.setDeltaFrame(index);
    return true;
  }

  /** @internal Goes to the key frame with that number, which may be new. */
  __setKeyFrame(index: int): void {
    let before = this._currentKeyFrame;
    let after: VideoKeyFrame | null = null;
    while (before && before.frameIndex > index) {
      after = before;
      before = before.prevKeyFrame;
    }
    while (before?.nextKeyFrame && before.nextKeyFrame.frameIndex <= index) before = before.nextKeyFrame;
    if (before?.frameIndex === index) {
      this._currentKeyFrame = before;
      return;
    }
    if (before) after = before.nextKeyFrame;
    const keyFrame = (this._currentKeyFrame = new VideoKeyFrame(index, 0, before, after));
    if (before) before.nextKeyFrame = keyFrame;
    if (after) after.prevKeyFrame = keyFrame;
  }
}
