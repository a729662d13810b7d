import type { Size } from '../../core/LayerManager';
import { whenSeen } from '../../core/whenSeen';
import type { AdEngine, Attempt, EngineHost } from '../engine';
import { loadIma } from '../loadIma';
import { AdStatus, getConfigValue, type AdConfig } from '../provider';
import { ima, type AdDisplayContainer, type AdErrorEvent, type AdEvent, type AdsLoader, type AdsManager, type AdsManagerLoadedEvent } from './ima'; // prettier-ignore
import { drawNumber, makeTag, type TagRow, type TagUse } from './tags';

const LOAD_MS = 10_000;
/** With these errors an ad server has answered that it has no ad, or has led to another one that has none. */
const noAd = [1009, 303];
const slots = {
  linearAdSlotWidth: '640',
  linearAdSlotHeight: '400',
  nonLinearAdSlotWidth: '640',
  nonLinearAdSlotHeight: '150',
  vastLoadTimeout: '5000',
};

export interface ImaRow extends TagRow {
  /** Fetches the ad when it is to be shown, and plays it as soon as it is there. Others fetch it first. */
  readonly playsOnStart?: boolean;
  /** The ad is over when the vendor gives the page back, which is reported in these words. */
  readonly resumeReport?: string;
  /** Hides the game behind the ad. */
  readonly isBlack?: boolean;
  /** Also shows ads that lie beside or over a video. */
  readonly takesAll?: boolean;
  /** Milliseconds after a click, which pauses the ad, until it goes on. */
  readonly resumesAfterMs?: number;
}

/** Plays the video ads of an ad server, which is named by a tag. */
export class ImaEngine implements AdEngine {
  protected config: AdConfig = {};
  private isInited = false;
  private attempt: Attempt | null = null;
  private display: AdDisplayContainer | null = null;
  private loader: AdsLoader | null = null;
  private manager: AdsManager | null = null;
  private isLoaded = false;
  private loadTimer = 0;
  private randoms: TagUse['randoms'] = [0, 0];
  /** What the tag says of the screen. Known only if the window has changed before the first ad. */
  private size: Size | null = null;
  private hadManager = false;

  constructor(
    protected readonly host: EngineHost,
    private readonly row: ImaRow,
  ) {}

  initialize(config: AdConfig): void {
    this.config = config;
    this.randoms = [drawNumber(), drawNumber()];
    const finish = (isReady: boolean): void => {
      this.isInited ||= isReady;
      this.host.inited(isReady);
    };
    try {
      this.makeTag('');
    } catch (error) {
      this.host.sdk.log.error(error);
      return finish(false);
    }
    loadIma(this.host.sdk).then(
      () => finish(true),
      error => {
        this.host.sdk.log.debug(error);
        this.host.unreachable();
      },
    );
  }

  request(attempt: Attempt): void {
    this.attempt = attempt;
    this.host.report('request_ad');
    if (this.row.playsOnStart || this.isLoaded) attempt.tell(AdStatus.LOADED);
    else this.fetch(attempt);
  }

  start(attempt: Attempt): void {
    this.attempt = attempt;
    if (this.row.playsOnStart) this.fetch(attempt);
    else this.play();
  }

  close(isReported: boolean): void {
    this.stop();
    this.host.surface.hide();
    if (isReported && this.isInited) this.host.report('complete_ad', 'User closed ad');
  }

  resize(width: number, height: number): void {
    if (this.manager) this.manager.resize(...this.sizeOf(width, height));
    else if (!this.hadManager) this.size = { width, height };
  }

  /** The ad has begun. */
  protected onStarted(): void {
    this.host.surface.show(this.row);
    this.attempt?.tell(AdStatus.STARTED);
    if (!document.hidden) return;
    // It would be heard in another tab.
    this.manager?.pause();
    whenSeen(() => this.manager?.resume());
  }

  private makeTag(placement: string): string {
    const size = this.size ?? { width: 800, height: 600 };
    return makeTag(this.host, this.row, { config: this.config, placement, randoms: this.randoms, size });
  }

  private fetch(attempt: Attempt): void {
    const { AdErrorEvent, AdsLoader, AdsManagerLoadedEvent, AdsRequest } = ima();
    const display = this.makeDisplay();
    if (!display) return this.end(AdStatus.NOT_AVAILABLE, 'ad is not available');
    this.stop();
    const request: Record<string, string> = { adTagUrl: this.makeTag(attempt.placement) };
    for (const [key, value] of Object.entries(slots)) request[key] = getConfigValue(this.config, key, value);
    this.size = null;
    const loader = (this.loader = new AdsLoader(display));
    loader.addEventListener(AdsManagerLoadedEvent.Type.ADS_MANAGER_LOADED, (event: AdsManagerLoadedEvent) => {
      if (loader === this.loader) this.take(event, attempt);
    });
    loader.addEventListener(AdErrorEvent.Type.AD_ERROR, (event: AdErrorEvent) => {
      if (loader === this.loader) this.fail(event);
    });
    this.host.surface.video.onended = () => loader.contentComplete();
    loader.requestAds(Object.assign(new AdsRequest(), request));
  }

  /** One for all ads. Without it there are none. */
  private makeDisplay(): AdDisplayContainer | null {
    const { container, video } = this.host.surface;
    const { AdDisplayContainer, ImaSdkSettings, settings } = ima();
    const programs = getConfigValue(this.config, 'vpaidMode');
    try {
      if (!this.display) settings.setDisableCustomPlaybackForIOS10Plus?.(true);
      if (!this.display && programs) settings.setVpaidMode(ImaSdkSettings.VpaidMode[programs]);
      this.display ??= new AdDisplayContainer(container, video);
    } catch {
      return null;
    }
    this.host.surface.claimDiv();
    return this.display;
  }

  private take(event: AdsManagerLoadedEvent, attempt: Attempt): void {
    const { video } = this.host.surface;
    const { playsOnStart } = this.row;
    const manager = event.getAdsManager(video, new (ima().AdsRenderingSettings)());
    if (!manager) return this.end(AdStatus.LOAD_ERROR, 'AdError = NO ADS MANAGER');
    this.manager = manager;
    this.hadManager = true;
    this.listen(manager);
    const failure = playsOnStart ? AdStatus.LOAD_ERROR : AdStatus.NOT_AVAILABLE;
    this.loadTimer = window.setTimeout(() => {
      // One that comes later is there for the next show.
      this.end(failure, `timeout for loading ad(our) ${LOAD_MS}`, !playsOnStart);
    }, LOAD_MS);
    try {
      video.load();
      this.display!.initialize();
      manager.init(...this.sizeOf(attempt.width, attempt.height));
      if (playsOnStart) whenSeen(() => manager === this.manager && this.play());
    } catch (error) {
      this.end(failure, error);
    }
  }

  private listen(manager: AdsManager): void {
    const { AdErrorEvent, AdEvent } = ima();
    const { Type } = AdEvent;
    const { resumeReport, playsOnStart, takesAll, resumesAfterMs } = this.row;
    const on = <E>(type: string, listener: (event: E) => void): void =>
      manager.addEventListener(type, (event: E) => {
        if (manager !== this.manager) return;
        clearTimeout(this.loadTimer);
        listener(event);
      });
    on(AdErrorEvent.Type.AD_ERROR, (event: AdErrorEvent) => this.fail(event));
    on(Type.LOADED, (event: AdEvent) => {
      if (!takesAll && !event.getAd().isLinear())
        this.end(AdStatus.NOT_AVAILABLE, 'ad loaded but the loaded ad type is not linear');
      else if (!playsOnStart) {
        this.isLoaded = true;
        this.attempt?.tell(AdStatus.LOADED);
      }
    });
    on(Type.STARTED, () => this.onStarted());
    on(Type.CLICK, () => {
      if (resumesAfterMs !== undefined) setTimeout(() => this.manager?.resume(), resumesAfterMs);
      this.attempt?.tell(AdStatus.CLICKED);
    });
    on(Type.COMPLETE, () => this.end(AdStatus.COMPLETED, 'ad shown succesfully'));
    for (const type of [Type.SKIPPED, Type.USER_CLOSE])
      on(type, () => this.end(AdStatus.USER_CLOSED, 'User closed ad'));
    // A player who leaves early is told before.
    if (resumeReport) on(Type.CONTENT_RESUME_REQUESTED, () => this.end(AdStatus.COMPLETED, resumeReport));
  }

  private play(): void {
    this.isLoaded = false;
    this.manager!.setVolume(this.host.surface.getVolume({ isSilentOnPhones: this.row.playsOnStart }));
    this.manager!.start();
  }

  private fail(event: AdErrorEvent): void {
    const error = event.getError();
    this.end(noAd.includes(error?.getErrorCode?.() ?? 0) ? AdStatus.NOT_AVAILABLE : AdStatus.LOAD_ERROR, error);
  }

  private end(status: AdStatus, report: unknown, isKept = false): void {
    if (!isKept) this.stop();
    this.host.surface.hide();
    this.host.report('complete_ad', report);
    this.attempt?.tell(status);
  }

  private stop(): void {
    const { manager } = this;
    clearTimeout(this.loadTimer);
    this.loader = this.manager = null;
    this.isLoaded = false;
    this.host.surface.video.pause();
    try {
      manager?.pause();
      manager?.destroy();
    } catch {
      // An ad that fails on its way out is gone all the same.
    }
  }

  private sizeOf(width: number, height: number): [number, number, string] {
    return [width >= 100 ? width : 640, height >= 100 ? height : 360, ima().ViewMode.NORMAL];
  }
}
