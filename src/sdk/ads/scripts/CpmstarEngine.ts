import { LIMIT_MS } from '../../core/withLimit';
import type { Attempt } from '../engine';
import { runVendorScript } from '../loadVendorScript';
import { AdStatus } from '../provider';
import { VendorEngine } from '../VendorEngine';

interface Vendor {
  initAd(): void;
  addEventListener(type: string, listener: (ad?: { showAd(): void }) => void): void;
}

const page = globalThis as { cpmstarinstream?: { instreamAds: object[] }; cpmstar_instreamAd?: Vendor | null };

/** Looks every tenth of a second. */
async function until(isTrue: () => unknown): Promise<void> {
  while (!isTrue()) await new Promise(resolve => setTimeout(resolve, 100));
}

/** Videos of a vendor whose script finds in a queue on the page what it's for. */
export class CpmstarEngine extends VendorEngine {
  private isListening = false;
  private hasAd = false;
  private loadTimer = 0;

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
    const end = Date.now() + LIMIT_MS;
    await until(() => page.cpmstar_instreamAd || Date.now() >= end);
    if (!page.cpmstar_instreamAd) throw new Error(`The script of ${this.host.name} didn't bring what it should`);
  }

  protected play(attempt: Attempt): void {
    const vendor = page.cpmstar_instreamAd!;
    this.hasAd = false;
    this.host.surface.show();
    this.loadTimer = window.setTimeout(
      () => this.end(attempt, AdStatus.LOAD_ERROR, `timeout for loading ad(our) ${LIMIT_MS}`),
      LIMIT_MS,
    );
    vendor.initAd();
    if (!this.isListening) this.listen(vendor);
    this.isListening = true;
  }

  override close(isReported: boolean): void {
    const link = document.getElementById('cpmstart_closeLink_');
    if (typeof link?.onclick !== 'function') return super.close(isReported);
    // The vendor ends its ad itself, and says how it went.
    (link.onclick as () => void)();
    this.leave(true);
  }

  protected override stop(): void {
    clearTimeout(this.loadTimer);
    this.host.surface.video.pause();
  }

  private listen(vendor: Vendor): void {
    vendor.addEventListener('ready', ad => {
      const { attempt } = this;
      clearTimeout(this.loadTimer);
      if (!attempt) return;
      if (!ad) return this.end(attempt, AdStatus.NOT_AVAILABLE, 'Unknown');
      this.hasAd = true;
      this.present(attempt, () => {
        ad.showAd();
        this.begin(attempt);
      });
      void until(() => attempt !== this.attempt || document.getElementById('__cpmstar_ad_0_html5_api')).then(() => {
        if (attempt === this.attempt) this.host.surface.removeCloseButton();
      });
    });
    vendor.addEventListener('closed', () => {
      if (this.hasAd) this.end(this.attempt, AdStatus.COMPLETED, 'ad shown succesfully');
      else this.end(this.attempt, AdStatus.LOAD_ERROR, 'Unknown');
    });
    vendor.addEventListener('error', () => this.end(this.attempt, AdStatus.LOAD_ERROR, 'Unknown error'));
  }
}
