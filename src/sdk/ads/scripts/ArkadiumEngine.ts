import type { Attempt } from '../engine';
import { loadVendorObject } from '../loadVendorScript';
import { AdStatus } from '../provider';
import { VendorEngine } from '../VendorEngine';

interface Vendor {
  AdVideo: new () => { render(options: object): void };
}

const ID = 'ark_pre-roll';
const CENTRE_MS = 100;
const CENTRE_FOR_MS = 3000;

/** Videos that the portal's script plays in an element of ours. It gives that the video's size, so it has to be put back in the middle. */
export class ArkadiumEngine extends VendorEngine {
  private vendor!: Vendor;
  private timer = 0;

  protected async load(): Promise<void> {
    this.vendor = await loadVendorObject(this.host.hosts.script!, '__ark_ads__');
  }

  start(attempt: Attempt): void {
    const { surface } = this.host;
    const div = surface.makeDiv();
    const target = document.getElementById(ID) ?? document.createElement('div');
    target.id = ID;
    target.style.cssText = 'position:absolute;width:100%;height:100%';
    if (!target.parentNode) div.append(target);
    surface.whenDrawn(target, () => {
      target.style.backgroundColor = 'grey';
      attempt.tell(AdStatus.STARTED);
    });
    this.timer = window.setInterval(() => this.resize(), CENTRE_MS);
    setTimeout(clearInterval, CENTRE_FOR_MS, this.timer);
    new this.vendor.AdVideo().render({
      element: ID,
      type: attempt.placement === 'midroll' ? 'mid-roll' : 'pre-roll',
      product: 'arena',
      finalCallback: () => attempt.tell(AdStatus.COMPLETED, "Unknown(arkadium doesn't return error or success)"),
    });
  }

  /** Without its element the video falls silent. */
  override stop(isClosed: boolean): void {
    clearInterval(this.timer);
    if (isClosed) document.getElementById(ID)?.remove();
  }

  resize(): void {
    const target = document.getElementById(ID);
    if (!target) return;
    const { clientWidth, clientHeight } = this.host.surface.container;
    if (target.clientHeight) target.style.top = `${Math.trunc((clientHeight - target.clientHeight) / 2)}px`;
    target.style.left = `${Math.trunc((clientWidth - target.clientWidth) / 2)}px`;
  }
}
