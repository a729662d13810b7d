/*
 * Makes a texture that gets its picture from a stream or camera and not from uploads. Content
 * attaches a source and waits for the event that `__wrap` forwards from the `WVideoTexture`; the
 * size is read from that same native object.
 */
import { as3 } from '../../kernel/class';
import { native, sends } from '../../kernel/metaTags';
import { strict } from '../../kernel/types';
import type { VideoSource, WVideoTexture } from '../WVideoTexture';
import { Context3D } from './Context3D';
import { TextureBase } from './TextureBase';

/** The picture of a video stream. An event tells when there is one. */
export class VideoTexture extends TextureBase {
  static {
    as3(this, 'flash.display3D.textures::VideoTexture', {
      final: true,
      meta: [
        native('TextureVideo3DObject', 'TextureVideo3DClass', { construct: 'native' }),
        sends('renderState', 'TextureVideoEvent'),
      ],
    });
  }

  private readonly __wVideoTexture: WVideoTexture;

  constructor(context3D: Context3D) {
    super(context3D);
    this.__wVideoTexture = this.__wrap(strict(context3D, Context3D)!.__wctx3D.createVideoTexture());
  }

  /**
   * Asked of the native texture at each access and not stored here, so content should not expect a
   * value that stays fixed.
   */
  get videoWidth(): int {
    return this.__wVideoTexture.videoWidth;
  }

  get videoHeight(): int {
    return this.__wVideoTexture.videoHeight;
  }

  attachNetStream(netStream: VideoSource): void {
    this.__wVideoTexture.attachNetStream(netStream);
  }

  /**
   * The source is typed as unknown and passed on without a check here.
   */
  attachCamera(theCamera: unknown): void {
    this.__wVideoTexture.attachCamera(theCamera);
  }
}
