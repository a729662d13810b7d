import { InternalEvent } from '../core/events';
import type { Sdk } from '../Sdk';
import { below } from '../settings';
import { AdProviderBase } from './AdProviderBase';
import type { AdOverlay } from './AdOverlay';
import { AdSurface } from './AdSurface';
import type { AdEngine, AdProviderRow, Attempt } from './engine';
import { getConfigValue, type AdConfig, type AdResult } from './provider';

/** After so long the player can close an ad that may be stuck, whatever is configured; sooner where nobody knows whether there is one. */
const WAY_OUT_MS = 60_000;
const SILENT_WAY_OUT_MS = 15_000;
/** The game's element, in which ads lie, turns with the phone a frame after the window, and some phones tell of their new size too early. */
const TURN_MS = 100;

/** A provider whose ads come from a vendor: a row of the table says what is special about it, its engine speaks with the vendor. */
export class EngineProvider extends AdProviderBase {
  private readonly engine: AdEngine;
  private readonly hosts: Readonly<Record<string, string>>;
  private closeDelay = NaN;
  private readonly counts = { loading: 0, showing: 0 };
  private intrusion = 0;
  /** For the engine: the configuration with the owner's account values. */
  private setup: AdConfig = {};
  private isUnreachable = false;

  constructor(
    sdk: Sdk,
    overlay: AdOverlay,
    private readonly row: AdProviderRow,
  ) {
    super(sdk, overlay, row.reportsAs ?? row.name, row);
    const hosts = Object.entries(sdk.settings.ads.hosts[row.name] ?? {});
    this.hosts = Object.fromEntries(hosts.map(([key, address]) => [key, below(address, '')]));
    this.engine = row.makeEngine({
      sdk,
      name: this.name,
      surface: new AdSurface(overlay, this.name),
      hosts: this.hosts,
      getChannels: () => this.channels,
      inited: isReady => this.setReady(isReady),
      unreachable: () => {
        this.isUnreachable = true;
        this.setReady(false);
      },
      report: (type, message) => this.report(type, message),
      lacks: key => this.tellLack(row.name, [key]),
      intrudes: isThere => this.stopGame(isThere),
    });
    let turning = 0;
    sdk.hub.on(InternalEvent.WINDOW_RESIZE, () => {
      clearTimeout(turning);
      turning = window.setTimeout(() => {
        const { width, height } = row.resizesTo?.(sdk) ?? sdk.layers.getWindowSize();
        this.engine.resize?.(width, height);
      }, TURN_MS);
    });
  }

  override configure(config: AdConfig): void {
    super.configure(config);
    const accounts: AdConfig = this.sdk.settings.ads.accounts[this.row.name] ?? {};
    const values = { ...config };
    for (const key of Object.keys(accounts)) values[key] = getConfigValue(config, key, getConfigValue(accounts, key));
    this.closeDelay = parseInt(getConfigValue(config, 'closeBtnTimeout'), 10);
    const missing = this.row.needs.filter(key => !getConfigValue(this.hosts, key) && !getConfigValue(values, key));
    this.isUnreachable = false;
    this.setup = values;
    if (!missing.length) return this.engine.initialize(values);
    this.tellLack(this.row.name, missing);
    this.setReady(false);
  }

  override show(channel: AdConfig, done: (result: AdResult) => void, started?: () => void): void {
    if (this.isUnreachable) {
      this.isUnreachable = false;
      this.setReady(null);
      this.engine.initialize(this.setup);
    }
    super.show(channel, done, () => {
      started?.();
      // Nobody knows whether the ad is there yet. It will lie over the spinner.
      if (this.row.isSilent) this.overlay.showSpinner(true);
    });
  }

  protected override setReady(isReady: boolean | null): void {
    super.setReady(isReady);
    const first = this.channels.find(channel => channel.gamePlacementName === 'preroll');
    if (isReady && this.row.preparesFirst && first) this.prepare(first);
  }

  protected override closeDelayOf(step: 'loading' | 'showing'): number {
    const { leastMs = 0, [step]: from } = this.row.closeButton ?? {};
    const isWanted = this.closeDelay >= 0 && (from === 'first' || (from === 'second' && this.counts[step] > 0));
    const latest = this.row.isSilent ? SILENT_WAY_OUT_MS : WAY_OUT_MS;
    if (isWanted) return Math.min(Math.max(this.closeDelay, leastMs), latest);
    return step === 'showing' ? latest : -1;
  }

  protected load(attempt: Attempt): void {
    this.counts.loading++;
    this.engine.request(attempt);
  }

  protected start(attempt: Attempt): void {
    this.counts.showing++;
    this.engine.start(attempt);
  }

  protected close(isReported: boolean): void {
    this.engine.close(isReported);
  }

  /** No longer than an ad that was waited for. */
  private stopGame(isNeeded: boolean): void {
    const { muting, settings } = this.sdk;
    clearTimeout(this.intrusion);
    muting.set('late ad', isNeeded);
    if (isNeeded) this.intrusion = window.setTimeout(() => this.stopGame(false), settings.ads.showLimitMs);
  }
}
