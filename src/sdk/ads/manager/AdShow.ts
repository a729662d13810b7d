import { InternalEvent } from '../../core/events';
import type { Sdk } from '../../Sdk';
import { AdResult, failures, type AdConfig, type AdProvider } from '../provider';

/** A provider that can be asked, if there is one of the name in the configuration. */
interface Candidate {
  readonly provider?: AdProvider;
  readonly config: AdConfig;
}

interface Options {
  readonly candidates: readonly Candidate[];
  /** How long the player waits until an ad begins, whoever is asked. */
  readonly limitMs: number;
  /** The ad is on the screen. */
  started(): void;
  done(result: AdResult): void;
}

/** Nobody can do anything in less. */
const LEAST_MS = 2000;
const MAX_ROUNDS = 3;
const MAX_CALLS = 101;

/**
 * One show: asks one provider after the other, up to three times each, until somebody has an ad or the player has waited enough. Those who
 * say nothing share that time evenly. An ad that never ends is closed as well. Nobody else keeps time for ads.
 */
export class AdShow {
  readonly startedAt = Date.now();
  provider: AdProvider | null = null;
  providerStartedAt = 0;
  isOnScreen = false;
  private next = 0;
  private rounds = 0;
  private calls = 0;
  private limit = 0;

  constructor(
    private readonly sdk: Sdk,
    private readonly options: Options,
  ) {}

  start(): void {
    this.askNext(AdResult.NOT_AVAILABLE);
  }

  private get timeLeft(): number {
    return Math.max(this.startedAt + this.options.limitMs - Date.now(), 0);
  }

  private askNext(lastResult: AdResult): void {
    const { candidates } = this.options;
    while (this.rounds < MAX_ROUNDS && this.calls < MAX_CALLS) {
      const candidate = candidates[this.next++];
      if (candidate?.provider) return this.ask(candidate.provider, candidate.config);
      if (candidate) continue;
      this.next = 0;
      this.rounds++;
    }
    this.options.done(lastResult);
  }

  private ask(provider: AdProvider, config: AdConfig): void {
    const others = this.options.candidates.slice(this.next).filter(candidate => candidate.provider);
    const share = Math.max(this.timeLeft / (1 + others.length), LEAST_MS);
    this.provider = provider;
    this.providerStartedAt = Date.now();
    this.sdk.stats.setProviderCallNum(this.calls++);
    this.setLimit(Math.min(share, this.timeLeft));
    const started = (): void => {
      this.setLimit(this.sdk.settings.ads.showLimitMs);
      this.isOnScreen = true;
      this.options.started();
    };
    provider.show(config, result => this.onResult(result), started);
    this.sdk.hub.dispatch(InternalEvent.HIDE_PRELOADER);
  }

  private setLimit(ms: number): void {
    clearTimeout(this.limit);
    this.limit = window.setTimeout(() => this.provider!.giveUp(Math.round(ms / 100) * 100), ms);
  }

  private onResult(result: AdResult): void {
    clearTimeout(this.limit);
    this.isOnScreen = false;
    const hasOthers = this.options.candidates.length > 1 && this.timeLeft >= LEAST_MS;
    if (failures.includes(result) && hasOthers) this.askNext(result);
    else this.options.done(result);
  }
}
