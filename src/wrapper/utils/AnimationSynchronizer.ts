import { Rectangle } from '../../core/geom/Rectangle';
import { as3 } from '../../kernel/class';
import { Capabilities } from '../../system/Capabilities';
import { findOnPage, type HostSDK, type OnProgress } from '../host/HostSDK';

/** Lets the border appear in step with the host's loading picture, which shrinks into the game's area. */
export class AnimationSynchronizer {
  static {
    as3(this, 'com.quillfenlab.utils::AnimationSynchronizer', { lazy: { lib: findOnPage } });
  }

  declare static readonly lib: HostSDK | null;

  static getStyle(): object | null {
    return this.lib?.ui.getStyle() ?? null;
  }

  static animateTo(target: Rectangle | null, callback: OnProgress): void {
    this.lib?.ui.animateTo(onScreen(target), callback);
  }

  static updateAnimationRect(target: Rectangle | null): void {
    this.lib?.ui.updateAnimationRect(onScreen(target));
  }
}

/** The host counts in pixels of the device. */
function onScreen(area: Rectangle | null): Rectangle | null {
  const scale = Capabilities.pixelAspectRatio;
  return area && new Rectangle(area.x * scale, area.y * scale, area.width * scale, area.height * scale);
}
