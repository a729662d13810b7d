import type { ByteArray } from '../core/utils/ByteArray';
import { as3 } from '../kernel/class';
import { ASM } from '../kernel/codec/ASM';
import { ASMMemOwner } from '../kernel/codec/ASMMemOwner';
import { ModuleCPP } from '../kernel/codec/ModuleCPP';
import { BitmapData } from '../render2d/bitmap/BitmapData';
import type { WebGLContext2D } from '../render2d/WebGLContext2D';
import { VideoDecoder } from './VideoDecoder';

/** Decodes with the codec module. */
export class VideoDecoderFFmpeg extends VideoDecoder {
  static {
    as3(this, 'flash.__native.media::VideoDecoderFFmpeg');
  }

  override width(): int {
    return this.__externalDecoder?.width ?? 0;
  }

  override height(): int {
    return this.__externalDecoder?.height ?? 0;
  }

  override fps(): number {
    return this.__externalDecoder?.fps ?? 0;
  }

  override pushFrameFromFile(): void {
    const decoder = this.__externalDecoder;
    if (decoder && decoder.pushFrameFromFile() >= 0) this.__keyFrame = decoder.keyFrame === 1;
  }

  override pushFrameFromData(frame: ByteArray): boolean {
    const decoder = this.__externalDecoder;
    if (!decoder) return false;
    this.clearFrameData();
    const { length } = frame;
    this.__frameData = ASM.getBuffer(length, ASMMemOwner.OWNER_VIDEO);
    ModuleCPP.HEAPU8.set(frame.__data(), this.__frameData);
    if (decoder.pushFrameFromData(this.__frameData, length) < 0) {
      this.clearFrameData();
      return false;
    }
    this.__keyFrame = decoder.keyFrame === 1;
    return true;
  }

  override popFrame(): void {
    this.__externalDecoder?.popFrame();
    this.clearFrameData();
  }

  clearFrameData(): void {
    if (this.__frameData) ASM.freeBuffer(this.__frameData);
    this.__frameData = 0;
  }

  override decodeFrame(index: uint): boolean {
    const decoder = this.__externalDecoder;
    if (!decoder || decoder.decodeFrame() < 0) return false;
    this.__keyFrame = decoder.keyFrame === 1;
    this.__frameBDDirty = true;
    return true;
  }

  override predrawFrame(ctx: WebGLContext2D): boolean {
    if (!this.__frameBDDirty || !this.__externalDecoder) return false;
    this.__uploadFrame();
    return true;
  }

  /** @internal */
  __uploadFrame(): void {
    const width = this.width();
    const height = this.height();
    if (this.__frameBD?._width !== width || this.__frameBD._height !== height) {
      this.__frameBD?.dispose();
      this.__frameBD = new BitmapData(width, height, true, 0);
    }
    const texture = this.__frameBD.__getTexture();
    if (!texture) return;
    const stride = 4 * width;
    const size = stride * height;
    const pixels = ASM.getBuffer(size, ASMMemOwner.OWNER_VIDEO);
    try {
      if (this.__externalDecoder!.receiveFrame(pixels, size, stride) < 0) return;
      texture.fragmentUploadFromCPPMemory(pixels, size, 0, 0, width, height);
      this.__frameBDDirty = false;
    } finally {
      ASM.freeBuffer(pixels);
    }
  }

  override dispose(): void {
    if (this.__externalBuffer) ASM.freeBuffer(this.__externalBuffer);
    this.__externalBuffer = 0;
    this.__externalDecoder?.delete();
    this.__externalDecoder = null;
    this.clearFrameData();
    this.__frameBD?.dispose();
    this.__frameBD = null;
  }
}
