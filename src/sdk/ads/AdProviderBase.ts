import { whenSeen } from '../core/whenSeen';
import type { Sdk } from '../Sdk';
import type { AdOverlay } from './AdOverlay';
import type { Attempt, ShowRules } from './engine';
import {
  AdResult,
  AdStatus,
  failures,
  getConfigValue,
  PlacementType,
  type AdConfig,
  type AdProvider,
} from './provider';

type Callback = (result: AdResult) => void;

class RunningAttempt implements Attempt {
  step: 'waiting' | 'loading' | 'loaded' | 'showing' = 'waiting';
  /** Of the shows that end with it. One that fetches an ad ahead has none. */
  readonly callbacks: Callback[] = [];
  /** These hear when the ad is on the screen. */
  readonly watchers: (() => void)[] = [];
  isOnScreen = false;
  /** What was reported of it last. */
  news = '';
  readonly width: number;
  readonly height: number;

  constructor(
    sdk: Sdk,
    public channel: AdConfig,
    private readonly listen: (attempt: RunningAttempt, status: AdStatus) => void,
  ) {
    ({ width: this.width, height: this.height } = sdk.layers.getScreenSize());
  }

  get placement(): string {
    return getConfigValue(this.channel, 'gamePlacementName');
  }

  get isRewarded(): boolean {
    return this.channel.gamePlacementType === PlacementType.REWARDED;
  }

  tell(status: AdStatus): void {
    this.listen(this, status);
  }
}

const results = new Map<AdStatus, AdResult>([
  [AdStatus.NOT_AVAILABLE, AdResult.NOT_AVAILABLE],
  [AdStatus.LOAD_ERROR, AdResult.LOAD_FAILED],
  [AdStatus.USER_CLOSED, AdResult.CLOSED],
  [AdStatus.COMPLETED, AdResult.CLOSED],
]);

/** Lies over the game until it ends. Other placements may only open a link. */
const isAd = ({ gamePlacementType: type }: AdConfig): boolean =>
  type === PlacementType.INTERSTITIAL || type === PlacementType.REWARDED;

/** Errors know their text, though JSON doesn't; and some refer to themselves. */
function textOf(message: unknown): string {
  try {
    const text = String(message);
    return text === '[object Object]' ? JSON.stringify(message) : text;
  } catch {
    return 'Unknown error';
  }
}

/**
 * What all providers share: a show is one attempt, which ends once. It ends when the ad does, when it fails, when somebody closes it,
 * or when whoever has asked for it gives up.
 */
export abstract class AdProviderBase implements AdProvider {
  protected channels: readonly AdConfig[] = [];
  /** Unknown until the vendor has answered. Shows wait for that. */
  private isReady: boolean | null = null;
  /** A show has waited for the vendor in vain. The next ones don't, until it has answered. */
  private isOverdue = false;
  private attempt: RunningAttempt | null = null;

  constructor(
    protected readonly sdk: Sdk,
    protected readonly overlay: AdOverlay,
    readonly name: string,
    private readonly rules: ShowRules = {},
  ) {}

  /** Fetches an ad. */
  protected abstract load(attempt: Attempt): void;
  /** Shows what was fetched. */
  protected abstract start(attempt: Attempt): void;
  /** Ends what is shown or loading, and reports that the player has closed it if that's what has happened. */
  protected abstract close(isReported: boolean): void;

  protected canShow(channel: AdConfig): boolean {
    return isAd(channel);
  }

  /** Milliseconds until there is a close button, -1 for none. */
  protected closeDelayOf(step: 'loading' | 'showing'): number {
    return -1;
  }

  setChannels(channels: readonly AdConfig[]): void {
    this.channels = channels;
  }

  configure(config: AdConfig): void {
    if (this.isReady !== null) this.abort();
    this.isReady = null;
    this.isOverdue = false;
  }

  show(channel: AdConfig, done: Callback, started: () => void = () => {}): void {
    const refuse = (result: AdResult, reason: string): void => {
      this.tellFailure(channel, reason);
      done(result);
    };
    if (!this.canShow(channel))
      return refuse(
        AdResult.NOT_AVAILABLE,
        `it has none of the type "${getConfigValue(channel, 'gamePlacementType')}"`,
      );
    if (this.isReady === false) return refuse(AdResult.INIT_FAILED, "it can't be used");
    if (this.isReady === null && this.isOverdue) return refuse(AdResult.NOT_AVAILABLE, "it hasn't answered yet");
    if (this.attempt?.callbacks.length && this.rules.failsSecondShow)
      return refuse(AdResult.LOAD_FAILED, 'it shows one already');
    this.attempt ??= this.makeAttempt(channel);
    this.attempt.channel = channel;
    this.attempt.callbacks.push(done);
    this.attempt.watchers.push(started);
    this.proceed();
  }

  giveUp(waitedMs: number): void {
    if (!this.attempt?.callbacks.length) return;
    this.isOverdue = this.isReady === null;
    const [step, result] = this.attempt.isOnScreen ? ['showing', AdResult.CLOSED] : ['loading', AdResult.NOT_AVAILABLE];
    this.end(result, `timeout for ${step} ad(our) ${waitedMs}`);
  }

  abort(): void {
    this.end(this.rules.abortResult ?? AdResult.CLOSED);
  }

  /** The vendor can be used, or not; null while that is found out once more. */
  protected setReady(isReady: boolean | null): void {
    this.isReady = isReady;
    if (isReady !== null) this.isOverdue = false;
    if (isReady) this.proceed();
    else if (isReady === false) this.finish(AdResult.INIT_FAILED);
  }

  prepare(channel: AdConfig): void {
    if (this.attempt || !this.canShow(channel)) return;
    this.attempt = this.makeAttempt(channel);
    this.proceed();
  }

  protected report(type: 'request_ad' | 'complete_ad', message: unknown = ''): void {
    const text = textOf(message);
    if (this.attempt) this.attempt.news = text;
    this.sdk.stats.reportAdEvent(type, text, this.name);
  }

  /** Who sets up a network sees no ads, and learns here why. */
  protected tellLack(network: string, names: readonly string[]): void {
    const places = `ads.hosts.${network} and ads.accounts.${network} of the settings`;
    this.sdk.log.log(`${network} can't show ads without "${names.join('", "')}": see ${places}`);
  }

  private tellFailure(channel: AdConfig, reason: string): void {
    this.sdk.log.log(`${this.name} had no ad for "${getConfigValue(channel, 'gamePlacementName')}": ${reason}`);
  }

  private makeAttempt(channel: AdConfig): RunningAttempt {
    return new RunningAttempt(this.sdk, channel, (attempt, status) => {
      if (attempt === this.attempt) this.hear(attempt, status);
    });
  }

  /** Takes the attempt one step on, if it can go there yet. */
  private proceed(): void {
    const { attempt } = this;
    if (!attempt || !this.isReady) return;
    try {
      if (attempt.step === 'waiting') {
        attempt.step = 'loading';
        if (attempt.callbacks.length) this.showCloseButton('loading');
        this.load(attempt);
      } else if (attempt.step === 'loaded' && attempt.callbacks.length) {
        if (document.hidden) return whenSeen(() => this.proceed());
        attempt.step = 'showing';
        this.showCloseButton('showing');
        this.start(attempt);
      }
    } catch (error) {
      this.report('complete_ad', error);
      attempt.tell(AdStatus.LOAD_ERROR);
    }
  }

  private hear(attempt: RunningAttempt, status: AdStatus): void {
    const result = results.get(status);
    // Vendors also say "closed" or "over" of an ad that never came.
    const wasThere = attempt.isOnScreen || !isAd(attempt.channel);
    if (result === AdResult.CLOSED && !wasThere) this.finish(AdResult.NOT_AVAILABLE);
    else if (result !== undefined) this.finish(result, status === AdStatus.COMPLETED);
    else if (status === AdStatus.STARTED) {
      attempt.isOnScreen = true;
      for (const started of attempt.watchers.splice(0)) started();
    } else if (status === AdStatus.LOADED && attempt.step === 'loading') {
      attempt.step = 'loaded';
      this.proceed();
    }
  }

  /** Closes the ad: for the player, unless there is something else to report. What its vendor says to that comes too late. */
  private end(result: AdResult, report?: string): void {
    const { attempt } = this;
    this.attempt = null;
    try {
      this.close(!report);
    } catch (error) {
      this.report('complete_ad', error);
    }
    this.attempt = attempt;
    if (report) this.report('complete_ad', report);
    this.finish(result);
  }

  private finish(result: AdResult, isSeen = false): void {
    const { attempt } = this;
    this.attempt = null;
    if (!attempt?.callbacks.length) return;
    this.overlay.removeCloseButton();
    if (failures.includes(result)) this.tellFailure(attempt.channel, attempt.news || "it doesn't say why");
    const isUnearned = attempt.isRewarded && !isSeen && result === AdResult.CLOSED;
    for (const done of attempt.callbacks) done(isUnearned ? AdResult.ABORTED : result);
  }

  private showCloseButton(step: 'loading' | 'showing'): void {
    this.overlay.showCloseButton(this.closeDelayOf(step), step === 'showing', () => this.abort());
  }
}
