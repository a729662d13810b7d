import { Rectangle } from '../core/geom/Rectangle';
import type { ByteArray } from '../core/utils/ByteArray';
import { as3 } from '../kernel/class';
import type { CPPVideoDecoderFFmpeg } from '../kernel/codec/CPPVideoDecoderFFmpeg';
import type { Address } from '../kernel/codec/ModuleCPP';
import type { BitmapData } from '../render2d/bitmap/BitmapData';
import type { WebGLContext2D } from '../render2d/WebGLContext2D';

/**
 * Turns the frames of a video into pictures. For each frame: push, `decodeFrame`, `popFrame`. Before a drawing: `predrawFrame`,
 * which hands a new picture to the GPU, and then `drawFrame`. At the end `dispose`.
 */
export class VideoDecoder {
  static {
    as3(this, 'flash.__native.media::VideoDecoder');
  }

  // What the codec module answers when a step fails.
  static readonly __UNKNOWN_ERROR: int = -1;
  static readonly __PARSE_FILE_ERROR: int = -2;
  static readonly __PUSH_FRAME_ERROR: int = -3;
  static readonly __DECODE_FRAME_ERROR: int = -4;
  static readonly __GET_FRAME_ERROR: int = -5;

  static readonly __sHelperRect = new Rectangle();

  /** The codec module's decoder. */
  __externalDecoder: CPPVideoDecoderFFmpeg | null = null;
  /** A whole video file in the codec module's memory; 0 for none. */
  __externalBuffer: Address = 0;
  /** The pushed frame there. */
  __frameData: Address = 0;
  /** The last picture, in luma, both chromas and alpha. */
  __frameBD: BitmapData | null = null;
  /** A new picture waits for `predrawFrame`. */
  __frameBDDirty: boolean = true;
  __keyFrame: boolean = false;

  width(): int {
    return 0;
  }

  height(): int {
    return 0;
  }

  pushFrameFromFile(): void {}

  pushFrameFromData(frame: ByteArray): boolean {
    return false;
  }

  popFrame(): void {}

  /** Whether the frame that was pushed or decoded last needs none before it. */
  keyFrame(): boolean {
    return this.__keyFrame;
  }

  decodeFrame(index: uint): boolean {
    return false;
  }

  /** Frames a second, where that is known. */
  fps(): number {
    return 0;
  }

  /** Whether there was a new picture. */
  predrawFrame(ctx: WebGLContext2D): boolean {
    return false;
  }

  /** Draws the top left part of the picture, of this size. */
  drawFrame(ctx: WebGLContext2D, width: int, height: int): void {
    const picture = this.__frameBD;
    if (!picture || width <= 0 || height <= 0) return;
    const { blendModeShaders } = ctx.__render2D.__version;
    if (blendModeShaders.hasBlendProgram(ctx.__blendMode)) this.__drawBlended(ctx, picture, width, height);
    else this.__drawConverted(ctx.save(), picture, width, height);
  }

  private __drawConverted(ctx: WebGLContext2D, picture: BitmapData, width: int, height: int): void {
    this.__setupFilter(ctx, picture);
    ctx.drawImage(picture, false, false, true, VideoDecoder.__sHelperRect.__setTo(0, 0, width, height));
    ctx.restore();
  }

  /** The mode has a program of its own, which needs the picture in colours. */
  private __drawBlended(ctx: WebGLContext2D, picture: BitmapData, width: int, height: int): void {
    const colored = ctx.popBuffer(Math.min(width, picture._width), Math.min(height, picture._height), true);
    this.__drawConverted(ctx.saveAndReset().setRenderToBitmapData(colored), picture, width, height);
    ctx.drawImage(colored, false, false);
    colored.dispose();
  }

  dispose(): void {}

  /** @internal */
  __setExternalDecoder(decoder: CPPVideoDecoderFFmpeg): void {
    this.__externalDecoder = decoder;
  }

  /** @internal */
  __setExternalBuffer(buffer: Address): void {
    this.__externalBuffer = buffer;
  }

  /** @internal Sets the program that draws the picture in its colours. */
  __setupFilter(ctx: WebGLContext2D, picture: BitmapData): void {}
}
