import { DisplayObject } from '../display/DisplayObject';
import { DIRTY_CONTENT } from '../display/internal/bits';
import { as3 } from '../kernel/class';
import { slot, strict } from '../kernel/types';
import { NetStream } from './NetStream';
import { VideoInternal } from './VideoInternal';

const [WIDTH, HEIGHT] = [320, 240];
const camera = slot('flash.media::Camera');

/** Shows the video of a stream. */
export class Video extends DisplayObject {
  static {
    as3(this, 'flash.media::Video', {
      fields: { deblocking: 0, smoothing: false, __width: WIDTH, __height: HEIGHT, __netStream: null },
    });
  }

  declare readonly __internal: VideoInternal;
  /** Kept for scripts alone, like `smoothing`. */
  declare deblocking: int;
  declare smoothing: boolean;
  /** @internal */
  declare __width: int;
  /** @internal */
  declare __height: int;
  /** @internal */
  declare __netStream: NetStream | null;

  /** 320 × 240 unless told otherwise. */
  constructor(width?: int, height?: int) {
    super();
    // One that comes back to the timeline is constructed again, and has its size.
    if (width !== undefined) this.__width = width | 0;
    if (height !== undefined) this.__height = height | 0;
  }

  override __createInternal(): VideoInternal {
    return new VideoInternal(this);
  }

  get videoWidth(): int {
    return this.__width || WIDTH;
  }

  get videoHeight(): int {
    return this.__height || HEIGHT;
  }

  /** There are no cameras here. */
  attachCamera(value: object | null): void {
    camera(value);
  }

  /** Null ends the video. */
  attachNetStream(value: NetStream | null): void {
    const stream = strict(value, NetStream);
    if (stream === this.__netStream) return;
    this.__netStream = stream;
    this.__setDirty(DIRTY_CONTENT);
  }

  clear(): void {}

  /** @internal */
  __attachedNetStream(): NetStream | null {
    return this.__netStream;
  }

  /** A video that came with a movie goes with it. */
  override __stopAllMovieClips(forUnload: boolean, swfUID: int): void {
    if (swfUID > -1 && swfUID === this.__internal.__swfUID) {
      this.__netStream?.dispose();
      this.__netStream = null;
    }
    super.__stopAllMovieClips(forUnload, swfUID);
  }

  override toString(): string {
    return '[object Video]';
  }
}
