/*
 * Holds what the kinds of texture share: disposal, access for the context and the forwarding of
 * the ready event. A subclass creates its native texture after `super()` and must pass it to
 * `__wrap` before anything else is called.
 */
import { Event } from '../../events/Event';
import { EventDispatcher } from '../../events/EventDispatcher';
import { as3, closure } from '../../kernel/class';
import { api, native } from '../../kernel/metaTags';
import type { WTextureBase } from '../WTextureBase';
import type { Context3D } from './Context3D';

/** A texture as content sees it. */
export class TextureBase extends EventDispatcher {
  static {
    as3(this, 'flash.display3D.textures::TextureBase', {
      meta: [native('TextureBase3DObject', 'TextureBase3DClass'), api('674')],
    });
  }

  /**
   * Null until `__wrap` has run; `dispose` and `__native` rely on it being set.
   */
  protected __wTextureBase: WTextureBase | null = null;

  constructor(context3D: Context3D) {
    super();
  }

  dispose(): void {
    this.__wTextureBase!.dispose();
  }

  /** @internal */
  __native(): WTextureBase {
    return this.__wTextureBase!;
  }

  /** Takes the texture that does the work; its events are this one's. */
  protected __wrap<T extends WTextureBase>(texture: T): T {
    this.__wTextureBase = texture;
    // `closure` ties `dispatchEvent` to this object, so listeners on the wrapper are reached. Just
    // this one type of event is forwarded.
    texture.addEventListener(Event.TEXTURE_READY, closure(this, 'dispatchEvent'));
    return texture;
  }
}
