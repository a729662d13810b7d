import type { Rectangle } from '../../core/geom/Rectangle';
import { as3 } from '../../kernel/class';
import { findOnPage, type HostSDK, type Progress } from '../host/HostSDK';

/** Lets the border appear in step with the host's loading picture, which shrinks into the game's area. */
export class AnimationSynchronizer {
  static {
    as3(this, 'com.quillfenlab.utils::AnimationSynchronizer', { lazy: { lib: findOnPage } });
  }

  declare static readonly lib: HostSDK | null;

  static getStyle(): object | null {
    return this.lib?.ui.getStyle() ?? null;
  }

  /** In pixels of the device. */
  static animateTo(target: Rectangle | null, callback: Progress): void {
    this.lib?.ui.animateTo(target, callback);
  }

  static updateAnimationRect(target: Rectangle | null): void {
    this.lib?.ui.updateAnimationRect(target);
  }
}
