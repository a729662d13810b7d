import { as3 } from '../kernel/class';
import { trace } from '../kernel/log';
import { Badge, sides, type BadgeSDK } from './Badge';

/** The way to more games of the host. */
export class MoreGames extends Badge {
  static {
    as3(this, 'com.quillfenlab::MoreGames', { constants: sides });
  }

  constructor(baseWidth: int = 1024, baseHeight: int = 768, sdk: BadgeSDK | null = null, isLandscape: boolean = true) {
    const margins = isLandscape ? { side: 40, top: 31, bottom: 31 } : { side: 23, top: 26, bottom: 26 };
    super('com.quillfenlab.MoreGames', margins, baseWidth | 0, baseHeight | 0, sdk, isLandscape);
    if (sdk) {
      this.visible = sdk.ui.isElementAvailable();
      this.listenToClicks();
    }
    this.align();
  }

  override align(vertical: string = 'bottom', horizontal: string = 'left'): this {
    return super.align(vertical, horizontal);
  }

  /** @internal */
  override click(): void {
    trace('click on QuilMG');
    this._sdk!.ui.openElement();
  }
}
