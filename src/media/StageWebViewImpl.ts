import type { DisplayObject } from '../display/DisplayObject';
import { FocusEvent } from '../events/input/FocusEvent';
import { as3, closure } from '../kernel/class';
import { TypeError } from '../kernel/errors';
import { api, native } from '../kernel/metaTags';
import { PlatformView } from '../text/PlatformView';

/** Stands for a web page in the display tree. The pages of `StageWebView` lie over the stage and need none. */
export class StageWebViewImpl extends PlatformView {
  static {
    as3(this, 'flash.media::StageWebViewImpl', {
      meta: [api('669'), native('StageWebViewImplObject', 'StageWebViewImplClass', { construct: 'native' })],
    });
  }

  constructor() {
    super();
    this.addEventListener(FocusEvent.FOCUS_OUT, closure(this, 'onFocusOut'));
  }

  /** @internal */
  onFocusOut(event: FocusEvent): void {
    if (!event.relatedObject || !this.contains(event.relatedObject as DisplayObject)) this.onNativeFocusOut();
    else if (this.stage) this.stage.focus = this;
  }

  private onNativeFocusOut(): never {
    throw new TypeError('There is no view of the platform that could lose the focus.');
  }
}
