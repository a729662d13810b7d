import { Loader } from '../../display/loading/Loader';
import { Event } from '../../events/Event';
import { definitionOf, gameClass } from '../../kernel/class';
import { URLRequest } from '../../net/URLRequest';
import { Sprite } from '../../swf/instance/Sprite';
import { listen, unlisten } from '../listen';
import { adNetworks } from './adNetworks';

/** Loads the viewer of an ad network when it is shown. Nothing creates it. */
export class CPMStarAdLoader extends Sprite {
  static {
    gameClass(this, 'Game.Other::CPMStarAdLoader');
  }

  private cpmstarLoader: Loader | null = null;
  private contentspotid: string;

  constructor(contentspotid: string) {
    super();
    this.contentspotid = contentspotid;
    listen(this, Event.ADDED, this, this.addedHandler);
  }

  private addedHandler(event: Event): void {
    unlisten(this, Event.ADDED, this, this.addedHandler);
    const { cpmstar } = adNetworks;
    if (!cpmstar) return;
    definitionOf<{ allowDomain(domain: string): void }>('flash.system::Security')?.allowDomain(new URL(cpmstar).host);
    this.cpmstarLoader = new Loader();
    for (const type of [Event.INIT, Event.COMPLETE])
      listen(this.cpmstarLoader.contentLoaderInfo, type, this, this.dispatchHandler);
    this.cpmstarLoader.load(
      new URLRequest(`${cpmstar}/adviewas3.swf?contentspotid=${encodeURIComponent(this.contentspotid)}`),
    );
    this.addChild(this.cpmstarLoader);
  }

  private dispatchHandler(event: Event): void {
    this.dispatchEvent(event);
  }
}
