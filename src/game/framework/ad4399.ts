import { Event } from '../../events/Event';
import { gameClass } from '../../kernel/class';
import { MovieClip } from '../../swf/instance/MovieClip';
import { listen } from '../listen';
import { adNetworks } from './adNetworks';

/** An ad of a portal's own service. Nothing creates it. */
export class ad4399 extends MovieClip {
  static {
    gameClass(this, 'Game.Other::ad4399');
  }

  public static _4399_function_ad_id: string = adNetworks.ad4399Function;
  static serviceHold: object | null = null;

  setHold(service: any): void {
    ad4399.serviceHold = service;
  }

  startAds(now: any) {
    if (now) this.init();
    else listen(this, Event.ADDED_TO_STAGE, this, this.init);
  }

  private init(event: Event | null = null): void {}
}
