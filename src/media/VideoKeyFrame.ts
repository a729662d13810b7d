import { as3 } from '../kernel/class';

/** A frame of a video that needs none before it, in a list of all that are known, by their numbers. */
export class VideoKeyFrame {
  static {
    as3(this, 'flash.__native.media::VideoKeyFrame');
  }

  constructor(
    public frameIndex: int = 0,
    /** How many frames after it are known to build on it. */
    public deltaFrames: uint = 0,
    public prevKeyFrame: VideoKeyFrame | null = null,
    public nextKeyFrame: VideoKeyFrame | null = null,
  ) {}

  setDeltaFrame(index: int): void {
    this.deltaFrames = Math.max(this.deltaFrames, index - this.frameIndex);
  }

  hasFrame(index: int): boolean {
    return index >= this.frameIndex && index <= this.frameIndex + this.deltaFrames;
  }
}
