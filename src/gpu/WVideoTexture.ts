import { Event } from '../events/Event';
import { as3, closure } from '../kernel/class';
import { scheduler } from '../kernel/scheduler';
import { twins } from './twins';
import type { WContext3D } from './WContext3D';
import { WTextureBase } from './WTextureBase';

/** What a video texture uses of a stream: the page element that plays it. The videos of movies have none. */
export interface VideoSource {
  readonly __video?: HTMLVideoElement;
}

const HAVE_ENOUGH_DATA = 4;

/** The current frame of a stream. `TEXTURE_READY` tells when there is one. */
export class WVideoTexture extends WTextureBase {
  static {
    as3(this, 'flash.__native.renderer3D.textures::WVideoTexture');
  }

  __videoWidth: int = 0;
  __videoHeight: int = 0;
  __netStream: VideoSource | null = null;

  constructor(context: WContext3D) {
    super(context, context.__gl.TEXTURE_2D);
    this.__mipmapped = true;
  }

  get videoWidth(): int {
    return this.__videoWidth;
  }

  get videoHeight(): int {
    return this.__videoHeight;
  }

  attachNetStream(stream: VideoSource | null): void {
    this.__netStream?.__video?.removeEventListener('canplay', closure(this, '__textureReady'));
    this.__netStream = stream;
    const video = stream?.__video;
    if (!video) return;
    if (video.readyState === HAVE_ENOUGH_DATA) scheduler.setTimeout(closure(this, '__textureReady'), 0);
    else video.addEventListener('canplay', closure(this, '__textureReady'));
  }

  /** Cameras have no picture here. */
  attachCamera(camera: unknown): void {}

  __textureReady(): void {
    const video = this.__netStream?.__video;
    if (!video) return;
    this.__videoWidth = video.videoWidth | 0;
    this.__videoHeight = video.videoHeight | 0;
    this.dispatchEvent(new Event(Event.TEXTURE_READY));
  }

  /** Takes over the frame on show. */
  getGLTexture(): WebGLTexture | null {
    const { __gl: gl, __textureTarget: target } = this;
    const video = this.__netStream?.__video;
    if (video && !video.paused) {
      const bound = this.__bind(true);
      gl.texImage2D(target, 0, gl.RGBA, gl.RGBA, gl.UNSIGNED_BYTE, video);
      gl.bindTexture(target, bound);
    }
    return this.__textureID;
  }

  /** Every draw must fetch the frame. */
  __sampledAs(): boolean {
    return false;
  }

  protected __setAnisotropy(): void {}
}

export const [WGL20VideoTexture, WGL10VideoTexture] = twins(WVideoTexture, 'textures', 'VideoTexture');
