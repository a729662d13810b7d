import { ModuleCPP, type Address } from './ModuleCPP';

/**
 * Decodes VP6 video, without (codec 4) and with alpha (codec 5). Every status is negative on failure. For each frame: push, decode,
 * receive, pop.
 */
export class CPPVideoDecoderFFmpeg {
  private readonly video: Address = ModuleCPP.__instance.exports.videoNew();

  get userCodecID(): int {
    return this.field(0);
  }

  /** The picture's size, known from the first decoded frame or from the file. */
  get width(): int {
    return this.field(1);
  }

  get height(): int {
    return this.field(2);
  }

  /** 1 when the pushed or last decoded frame is a key frame. */
  get keyFrame(): int {
    return this.field(3);
  }

  /** Frames a second as a file's time stamps tell; 0 for pushed frames. */
  get fps(): number {
    return new Float64Array(ModuleCPP.HEAPU8.buffer, this.video + 16, 1)[0];
  }

  /** Takes an FLV file, whose block must stay until `delete`. */
  initWithFile(file: Address, length: uint): int {
    return ModuleCPP.__instance.exports.videoInitFile(this.video, file, length);
  }

  initWithData(codecId: int): int {
    return ModuleCPP.__instance.exports.videoInit(this.video, codecId);
  }

  /** Takes the file's next frame; fails at its end. */
  pushFrameFromFile(): int {
    return ModuleCPP.__instance.exports.videoPushNext(this.video);
  }

  /** Takes one frame's bytes, whose block must stay until `popFrame`. */
  pushFrameFromData(frame: Address, length: uint): int {
    return ModuleCPP.__instance.exports.videoPush(this.video, frame, length);
  }

  decodeFrame(): int {
    return ModuleCPP.__instance.exports.videoDecode(this.video);
  }

  /** Writes luma, both chromas and alpha of each pixel, a byte each, in rows that are `stride` bytes apart. */
  receiveFrame(target: Address, length: uint, stride: uint): int {
    return ModuleCPP.__instance.exports.videoReceive(this.video, target, length, stride);
  }

  popFrame(): void {
    ModuleCPP.__instance.exports.videoPop(this.video);
  }

  delete(): void {
    ModuleCPP.__instance.exports.videoDelete(this.video);
  }

  private field(n: number): int {
    return ModuleCPP.HEAPU32[(this.video >>> 2) + n] | 0;
  }
}
