/** VP6 video, as movies hold it. */
import { YUVToRGBFilter, YUVYToRGBAFilter } from '../filters/videoFilters';
import { as3 } from '../kernel/class';
import type { BitmapData } from '../render2d/bitmap/BitmapData';
import type { WebGLContext2D } from '../render2d/WebGLContext2D';
import { VideoDecoderFFmpeg } from './VideoDecoderFFmpeg';

export class VideoDecoderVP6F extends VideoDecoderFFmpeg {
  static {
    // The arrow function keeps the filter from being constructed while the class itself is being
    // set up.
    as3(this, 'flash.__native.media::VideoDecoderVP6F', { lazy: { __filterYUVToRGB: () => new YUVToRGBFilter() } });
  }

  /**
   * `declare` emits no static field. A real one would be initialised after the static block and
   * could overwrite what `as3` put there.
   */
  declare static readonly __filterYUVToRGB: YUVToRGBFilter;

  /**
   * The filter belongs to the class, not to a decoder, so context and picture are handed over on
   * each call.
   */
  override __setupFilter(ctx: WebGLContext2D, picture: BitmapData): void {
    VideoDecoderVP6F.__filterYUVToRGB.__setup(ctx, picture, 0, null, null);
  }
}

/** With alpha. */
export class VideoDecoderVP6A extends VideoDecoderFFmpeg {
  static {
    as3(this, 'flash.__native.media::VideoDecoderVP6A', { lazy: { __filterYUVYToRGBA: () => new YUVYToRGBAFilter() } });
  }

  declare static readonly __filterYUVYToRGBA: YUVYToRGBAFilter;

  override __setupFilter(ctx: WebGLContext2D, picture: BitmapData): void {
    VideoDecoderVP6A.__filterYUVYToRGBA.__setup(ctx, picture, 0, null, null);
  }
}
