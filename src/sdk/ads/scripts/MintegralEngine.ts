import type { Attempt } from '../engine';
import { loadVendorObject } from '../loadVendorScript';
import { AdStatus } from '../provider';
import { VendorEngine } from '../VendorEngine';

interface Vijs {
  init(script: HTMLScriptElement): void;
  setAD(options: Record<string, unknown>): { show(): void };
}

/** Videos of a vendor who finds the game's account on the element of its script. */
export class MintegralEngine extends VendorEngine {
  override readonly isOutside = true;
  private vendor!: Vijs;
  private keys: string[] = [];

  protected async load(): Promise<void> {
    this.keys = this.find('setADKeys').split(/\s*,\s*/);
    if (this.keys.length !== 6)
      throw new Error(`"setADKeys" of ${this.host.name} has ${this.keys.length} names, not 6`);
    const attributes = { sign: this.find('sign'), appid: this.find('appid') };
    const whenRun = (script: HTMLScriptElement): void => (globalThis as unknown as { Vijs: Vijs }).Vijs.init(script);
    this.vendor = await loadVendorObject(this.host.hosts.script!, 'Vijs', { attributes, whenRun });
  }

  start(attempt: Attempt): void {
    let ad: { show(): void } | undefined;
    const ignore = (): void => {};
    const values = [
      this.find('unitid', attempt),
      () => {
        if (!ad) return attempt.tell(AdStatus.NOT_AVAILABLE, "ad isn't available");
        attempt.present(() => {
          attempt.tell(AdStatus.STARTED);
          ad!.show();
        });
      },
      ignore,
      ignore,
      ({ msg }: { msg: string }) => attempt.tell(AdStatus.NOT_AVAILABLE, msg),
      () => attempt.tell(AdStatus.COMPLETED, 'ad shown succesfully'),
    ];
    ad = this.vendor.setAD(Object.fromEntries(values.map((value, index) => [this.keys[index], value])));
  }
}
