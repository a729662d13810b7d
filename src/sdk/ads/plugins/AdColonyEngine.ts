import type { Attempt } from '../engine';
import { getConfigValue, type AdConfig } from '../provider';
import { PluginEngine, type Meaning } from './PluginEngine';

interface AdColony {
  configureWithAppID(appId: string, zones: string | string[], options: object[]): void;
  requestInterstitialInZone(zone: string): void;
  requestInterstitial(): void;
  showWithPresentingViewController(): void;
}

const events: Record<string, Meaning> = {
  AdColonyRequestFilled: ['LOADED'],
  AdColonyRequestNotFilled: ['NOT_AVAILABLE'],
  AdColonyRequestClosed: ['COMPLETED'],
};

export class AdColonyEngine extends PluginEngine<AdColony> {
  protected readonly object = 'AdColony';

  protected async open(): Promise<void> {
    const zones = [...new Set(this.host.getChannels().map(channel => this.zoneOf(channel)))];
    if (!zones.length || zones.includes(null)) throw new Error('A channel of adcolony has no "zoneId"');
    for (const [name, meaning] of Object.entries(events)) document.addEventListener(name, () => this.hear(meaning));
    const options = [{ confirmation_enabled: false, results_enabled: false }];
    await new Promise(resolve => {
      document.addEventListener('ConfigureSuccess', resolve, { once: true });
      const list = zones as string[];
      this.plugin.configureWithAppID(this.find('appId'), list.length === 1 ? list[0]! : list, options);
    });
  }

  protected fetch({ channel }: Attempt): void {
    const zone = this.zoneOf(channel);
    if (zone) this.plugin.requestInterstitialInZone(zone);
    else this.plugin.requestInterstitial();
  }

  protected show(): void {
    this.plugin.showWithPresentingViewController();
  }

  /** The channel's own, which may be empty, or the one of the settings. */
  private zoneOf(channel: AdConfig): string | null {
    return 'zoneId' in channel ? getConfigValue(channel, 'zoneId') : this.find('zoneId') || null;
  }
}
