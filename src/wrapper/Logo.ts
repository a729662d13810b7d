import { as3 } from '../kernel/class';
import { trace } from '../kernel/log';
import { Badge, sides, type BadgeSDK } from './Badge';

/** The maker's logo. It leads to his page where the host has one. */
export class Logo extends Badge {
  static {
    as3(this, 'com.quillfenlab::Logo', { constants: sides });
  }

  constructor(baseWidth: int = 1024, baseHeight: int = 768, sdk: BadgeSDK | null = null, isLandscape: boolean = true) {
    const margins = isLandscape ? { side: 40, top: 43, bottom: 41 } : { side: 23, top: 50, bottom: 45 };
    super('com.quillfenlab.Logo', margins, baseWidth | 0, baseHeight | 0, sdk, isLandscape);
    if (sdk) {
      const { ui, UIElements } = sdk;
      this.visible = ui.isElementAvailable(UIElements.LOGO);
      if (ui.isElementInteractive?.(UIElements.LOGO)) this.listenToClicks();
    }
    this.align();
  }

  override align(vertical: string = 'bottom', horizontal: string = 'right'): this {
    return super.align(vertical, horizontal);
  }

  /** @internal */
  override click(): void {
    trace('click on QuilLogo');
    this._sdk!.ui.openElement(this._sdk!.UIElements.LOGO);
  }
}
