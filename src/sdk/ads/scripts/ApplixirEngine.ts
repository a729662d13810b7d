import type { Attempt } from '../engine';
import { loadIma } from '../loadIma';
import { loadVendorObject } from '../loadVendorScript';
import { AdStatus } from '../provider';
import { VendorEngine } from '../VendorEngine';

type InvokeVideoUnit = (options: { zoneId: number; fallback: number; adStatusCb: (status: string) => void }) => void;

const NAME = 'invokeApplixirVideoUnit';
const over = ['ad-watched', 'ad-fallback'];
/** After these there will be no ads any more. */
const fatal = ['ad-blocker', 'network-error', 'cors-error', 'no-zoneId'];

/** Videos of a vendor whose script finds its elements by their ids. */
export class ApplixirEngine extends VendorEngine {
  protected override readonly closeReport = '';
  private invokeVideoUnit!: InvokeVideoUnit;

  protected async load(): Promise<void> {
    const { hosts, sdk, surface } = this.host;
    if (!(NAME in globalThis)) await loadIma(sdk);
    this.invokeVideoUnit = await loadVendorObject(`${hosts.server}/applixir.sdk3.0m.js`, NAME);
    if (document.getElementById('applixir_vanishing_div')) return;
    const div = document.createElement('div');
    div.id = 'applixir_vanishing_div';
    div.style.position = 'absolute';
    const frame = document.createElement('iframe');
    frame.id = 'applixir_parent';
    frame.style.border = '0';
    div.append(frame);
    surface.makeDiv().append(div);
  }

  override request(attempt: Attempt): void {
    attempt.tell(AdStatus.LOADED);
  }

  protected play(attempt: Attempt): void {
    const [zoneId, fallback] = [this.find('zoneId'), this.find('fallback') || '1'].map(text => parseInt(text, 10));
    const adStatusCb = (status: string): void => {
      if (status === 'ads-unavailable') this.end(attempt, AdStatus.NOT_AVAILABLE);
      else if (over.includes(status)) this.end(attempt, AdStatus.COMPLETED);
      else if (status === 'ad-interrupted') this.end(attempt, AdStatus.USER_CLOSED);
      else if (fatal.includes(status) && attempt === this.attempt) {
        this.leave(false);
        this.host.inited(false);
      } else if (attempt === this.attempt) this.host.surface.hide();
    };
    this.begin(attempt);
    this.invokeVideoUnit({ zoneId: zoneId!, fallback: fallback!, adStatusCb });
  }
}
