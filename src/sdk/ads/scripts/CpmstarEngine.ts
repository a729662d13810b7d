import { LIMIT_MS } from '../../core/withLimit';
import type { Attempt } from '../engine';
import { runVendorScript } from '../loadVendorScript';
import { AdStatus } from '../provider';
import { VendorEngine } from '../VendorEngine';

interface VendorAd {
  showAd(): void;
}

interface Vendor {
  initAd(): void;
  addEventListener(type: string, listener: (ad?: VendorAd) => void): void;
}

const page = globalThis as { cpmstarinstream?: { instreamAds: object[] }; cpmstar_instreamAd?: Vendor | null };

/** Looks every tenth of a second. */
async function until(isTrue: () => unknown): Promise<void> {
  while (!isTrue()) await new Promise(resolve => setTimeout(resolve, 100));
}

/** Videos of a vendor whose script finds in a queue on the page what it's for. */
export class CpmstarEngine extends VendorEngine {
  private isListening = false;
  /** Asked for last: the vendor's events name none. */
  private attempt!: Attempt;
  private ad: VendorAd | null = null;

  protected async load(): Promise<void> {
    if (page.cpmstar_instreamAd) return;
    const { hosts, surface } = this.host;
    const poolid = this.find('poolid');
    const isFirst = !page.cpmstarinstream;
    const scripts = document.getElementsByTagName('script');
    page.cpmstar_instreamAd = null;
    page.cpmstarinstream ??= { instreamAds: [] };
    page.cpmstarinstream.instreamAds.push({
      params: { poolid },
      config: { type: 'game' },
      events: {},
      overlay: { select: `#${surface.makeDiv().id}` },
      placeholder: scripts[scripts.length - 1],
      scriptid: `cpmstarfr${Math.floor(Math.random() * 1e6)}`,
    });
    if (isFirst) {
      const address = `${hosts.server}/cached/js/global_v100.pack.js?poolid=${encodeURIComponent(poolid)}`;
      await runVendorScript(address).catch(error => {
        delete page.cpmstarinstream;
        throw error;
      });
    }
    const end = performance.now() + LIMIT_MS;
    await until(() => page.cpmstar_instreamAd || performance.now() >= end);
    if (!page.cpmstar_instreamAd) throw new Error(`The script of ${this.host.name} didn't bring what it should`);
  }

  start(attempt: Attempt): void {
    const vendor = page.cpmstar_instreamAd!;
    this.attempt = attempt;
    this.ad = null;
    this.host.surface.show();
    vendor.initAd();
    if (!this.isListening) this.listen(vendor);
    this.isListening = true;
  }

  dismiss(): void {
    document.getElementById('cpmstart_closeLink_')?.onclick?.(new MouseEvent('click') as PointerEvent);
  }

  override stop(isClosed: boolean): void {
    if (isClosed) this.dismiss();
    this.host.surface.video.pause();
  }

  private listen(vendor: Vendor): void {
    vendor.addEventListener('ready', ad => {
      const { attempt } = this;
      if (!ad) return attempt.tell(AdStatus.NOT_AVAILABLE, 'Unknown');
      this.ad = ad;
      attempt.present(() => {
        ad.showAd();
        attempt.tell(AdStatus.STARTED);
      });
      void until(() => !attempt.isWanted || document.getElementById('__cpmstar_ad_0_html5_api')).then(() => {
        if (attempt.isWanted) this.host.surface.removeCloseButton();
      });
    });
    vendor.addEventListener('closed', () => {
      if (this.ad) this.attempt.tell(AdStatus.COMPLETED, 'ad shown succesfully');
      else this.attempt.tell(AdStatus.LOAD_ERROR, 'Unknown');
    });
    vendor.addEventListener('error', () => this.attempt.tell(AdStatus.LOAD_ERROR, 'Unknown error'));
  }
}
