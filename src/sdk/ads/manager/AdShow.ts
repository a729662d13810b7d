import { InternalEvent } from '../../core/events';
import type { Sdk } from '../../Sdk';
import { AdResult, type AdConfig, type AdProvider } from '../provider';

/** A provider that can be asked, if there is one of the name in the configuration. */
interface Candidate {
  readonly provider?: AdProvider;
  readonly config: AdConfig;
}

interface Options {
  readonly candidates: readonly Candidate[];
  /** How long the player waits for an ad. */
  readonly limitMs: number;
  /** The ad is on the screen. */
  started(): void;
  done(result: AdResult): void;
}

/** These have no ad. The next one may have. */
const failures: readonly AdResult[] = [AdResult.NOT_AVAILABLE, AdResult.INIT_FAILED, AdResult.LOAD_FAILED];

/** For so long, others are asked. */
const SEARCH_MS = 8000;
const MAX_ROUNDS = 3;
const MAX_CALLS = 101;

/** One show: asks one provider after the other, up to three times each, until somebody has an ad or the player has waited enough. */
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
    this.limit = window.setTimeout(() => this.isOnScreen || this.provider!.abort(), this.options.limitMs);
    this.askNext(AdResult.NOT_AVAILABLE);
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
    this.finish(lastResult);
  }

  private ask(provider: AdProvider, config: AdConfig): void {
    this.provider = provider;
    this.providerStartedAt = Date.now();
    this.sdk.stats.setProviderCallNum(this.calls++);
    const started = (): void => {
      this.isOnScreen = true;
      this.options.started();
    };
    provider.show(config, result => this.onResult(result), started);
    this.sdk.hub.dispatch(InternalEvent.HIDE_PRELOADER);
  }

  private onResult(result: AdResult): void {
    this.isOnScreen = false;
    // This one often answers late, and then the others still get their turn.
    const { limitMs } = this.options;
    const searchMs = this.provider!.name === 'streamrail' ? limitMs : Math.min(SEARCH_MS, limitMs);
    const isInTime = Date.now() - this.startedAt < searchMs;
    if (failures.includes(result) && this.options.candidates.length > 1 && isInTime) this.askNext(result);
    else this.finish(result);
  }

  private finish(result: AdResult): void {
    clearTimeout(this.limit);
    this.options.done(result);
  }
}
