import { Loader } from '../../display/loading/Loader';
import { MouseEvent } from '../../events/input/MouseEvent';
import { gameClass } from '../../kernel/class';
import { navigateToURL } from '../../net/navigateToURL';
import { URLRequest } from '../../net/URLRequest';
import { Sprite } from '../../swf/instance/Sprite';
import { listen } from '../listen';
import { adNetworks } from './adNetworks';

/** A banner that leads to a portal's advertiser. Nothing creates it. */
export class KongAd extends Sprite {
  static {
    gameClass(this, 'Game.Other::KongAd');
  }

  constructor() {
    super();
    const { kong, kongLink } = adNetworks;
    if (!kong) return;
    const banner = new Loader();
    banner.load(new URLRequest(`${kong}/www/delivery/avw.php?zoneid=&n=${kongLink}`));
    this.addChild(banner);
    listen(banner, MouseEvent.CLICK, this, this.onClick);
  }

  onClick(event: MouseEvent): void {
    const { kong, kongLink } = adNetworks;
    navigateToURL(new URLRequest(`${kong}/www/delivery/ck.php?n=${kongLink}`), '_blank');
  }
}
