import { leaveFullscreen } from '../core/leaveFullscreen';
import { whenSeen } from '../core/whenSeen';
import type { AdProviderBase } from './AdProviderBase';
import type { Attempt } from './engine';
import {
  AdResult,
  AdStatus,
  failures,
  getConfigValue,
  isAd,
  PlacementType,
  type AdConfig,
  type Waiter,
} from './provider';

/**
 * How far an ad has come. One that the player has closed is "leaving" while its vendor ends it. One that was given up while its vendor was
 * to open it is "late" where nothing keeps that from doing so, and "intruding" once it's on the screen all the same.
 */
export type Step = 'wanted' | 'fetching' | 'fetched' | 'opening' | 'shown' | 'leaving' | 'late' | 'intruding' | 'over';

/** What the vendor says of an ad, and what else can happen to it. */
export type Happening =
  | keyof typeof AdStatus
  /** The vendor can be used, or can't. */
  | 'READY'
  | 'UNUSABLE'
  /** Somebody waits for what was fetched, and can see the page. */
  | 'AWAITED'
  | 'TIME_UP'
  /** It has begun before anybody has asked to see it, or while the player was in another tab, where it would be heard. */
  | 'UNSEEN'
  /** The player has closed it, or its provider is set up anew. */
  | 'DISMISSED'
  /** The vendor's next one is on the screen, so the late one isn't any more. */
  | 'REPLACED';

type Ways = Partial<Record<Happening, readonly [next: Step, result?: AdResult]>>;

const { ABORTED, CLOSED, INIT_FAILED, LOAD_FAILED, NOT_AVAILABLE } = AdResult;

/** Can happen to any ad that somebody still wants. */
const always: Ways = {
  UNUSABLE: ['over', INIT_FAILED],
  TIME_UP: ['over', NOT_AVAILABLE],
  DISMISSED: ['over', ABORTED],
};

const unseen: Ways = {
  ...always,
  STARTED: ['shown'],
  UNSEEN: ['over', NOT_AVAILABLE],
  // Vendors also say this of an ad that never came.
  COMPLETED: ['over', NOT_AVAILABLE],
  USER_CLOSED: ['over', NOT_AVAILABLE],
  NOT_AVAILABLE: ['over', NOT_AVAILABLE],
  LOAD_ERROR: ['over', LOAD_FAILED],
};

const unwanted: Ways = {
  STARTED: ['intruding'],
  COMPLETED: ['over'],
  USER_CLOSED: ['over'],
  NOT_AVAILABLE: ['over'],
  LOAD_ERROR: ['over'],
};

/**
 * What follows when something happens to an ad in a step, and how the show ends by it. Whatever isn't here changes nothing: a vendor may
 * say anything at any time.
 */
const ways: Readonly<Record<Step, Ways>> = {
  wanted: { ...always, READY: ['fetching'] },
  fetching: { ...unseen, LOADED: ['fetched'] },
  fetched: { ...unseen, AWAITED: ['opening'] },
  opening: { ...unseen, TIME_UP: ['late', NOT_AVAILABLE], DISMISSED: ['late', ABORTED] },
  shown: {
    ...always,
    TIME_UP: ['over', ABORTED],
    COMPLETED: ['over', CLOSED],
    USER_CLOSED: ['over', ABORTED],
    NOT_AVAILABLE: ['over', NOT_AVAILABLE],
    LOAD_ERROR: ['over', LOAD_FAILED],
  },
  // However its vendor calls that.
  leaving: {
    COMPLETED: ['over', ABORTED],
    USER_CLOSED: ['over', ABORTED],
    NOT_AVAILABLE: ['over', ABORTED],
    LOAD_ERROR: ['over', ABORTED],
    DISMISSED: ['over', ABORTED],
  },
  late: unwanted,
  intruding: { ...unwanted, TIME_UP: ['over'], REPLACED: ['over'] },
  over: {},
};

/** Reported where a vendor says something else, or nothing. */
const NONE = "ad isn't available";

const lateness = (what: 'loading' | 'showing', ms: number): string =>
  `timeout for ${what} ad(our) ${Math.round(ms / 100) * 100}`;

/**
 * One ad, from the wish for it to its end, and all that is known of it. It alone keeps time for ads, and knows whether the player can see
 * them: what would begin while he is in another tab waits for him, stands still or ends.
 */
export class Ad implements Attempt {
  step: Step = 'wanted';
  /** Nobody, while it's fetched ahead. */
  private waiter: Waiter | null = null;
  private limit = 0;
  private closing = 0;

  constructor(
    private readonly provider: AdProviderBase,
    public channel: AdConfig,
  ) {}

  get placement(): string {
    return getConfigValue(this.channel, 'gamePlacementName');
  }

  get isRewarded(): boolean {
    return this.channel.gamePlacementType === PlacementType.REWARDED;
  }

  get isWanted(): boolean {
    return !['late', 'intruding', 'over'].includes(this.step);
  }

  get isAwaited(): boolean {
    return !!this.waiter;
  }

  /** Somebody wants to see it, maybe after it was fetched ahead. */
  showTo(waiter: Waiter, channel: AdConfig): void {
    this.channel = channel;
    this.waiter = waiter;
    this.setLimit(waiter.limitMs, 'TIME_UP', lateness('loading', waiter.limitMs));
    this.open();
  }

  present(show: () => void): void {
    whenSeen(() => {
      if (this.isWanted) this.ask(show);
    });
  }

  dismiss(): void {
    const { engine } = this.provider;
    if (this.step === 'wanted') return this.tell('DISMISSED');
    if (engine.dismiss) {
      this.step = 'leaving';
      this.letGo(() => engine.dismiss!());
    }
    this.tell('DISMISSED', engine.closeReport || undefined);
  }

  tell(happening: Happening, report?: unknown): void {
    const { engine } = this.provider;
    // What is no ad, like a link, needs nothing on the screen to be done.
    const isDone = happening === 'COMPLETED' && this.isWanted && !isAd(this.channel);
    const [next, result] = ways[isDone ? 'shown' : this.step][happening] ?? [];
    if (!next) return;
    const isHidden = document.hidden && !engine.isUnstoppable && !engine.pause;
    if (next === 'shown' && (!this.waiter || isHidden)) return this.tell('UNSEEN', NONE);
    if (result === undefined) this.enter(next);
    else this.end(next === 'late' && !engine.isUnstoppable ? 'over' : next, result, happening, report);
  }

  private enter(step: Step): void {
    const { provider } = this;
    const { engine } = provider;
    this.step = step;
    switch (step) {
      case 'fetching':
        if (this.waiter) this.allowClosing('loading');
        return this.ask(() => engine.request(this));
      case 'fetched':
        return this.open();
      case 'opening':
        this.allowClosing('showing');
        return this.ask(() => engine.start(this));
      case 'shown':
        return this.show();
      case 'intruding':
        return this.intrude();
      default:
        return this.withdraw();
    }
  }

  /** A vendor may fail at whatever it's asked. */
  private ask(act: () => void): void {
    try {
      act();
    } catch (error) {
      this.tell('LOAD_ERROR', error);
    }
  }

  /** An ad that fails on its way out is gone all the same. */
  private letGo(act: () => void): void {
    try {
      act();
    } catch (error) {
      this.provider.sdk.log.debug(error);
    }
  }

  private open(): void {
    if (this.step === 'fetched' && this.waiter) whenSeen(() => this.tell('AWAITED'));
  }

  private show(): void {
    const { engine, intruder, isUnsure, overlay, surface } = this.provider;
    this.limitShowing();
    surface.show(engine);
    this.waiter?.onScreen(true);
    overlay.showSpinner(isUnsure);
    intruder?.tell('REPLACED');
    // Now the game has been told to stand still. It goes back to full screen with the player's next press.
    if (engine.isOutside) leaveFullscreen();
    if (!document.hidden || !engine.pause) return;
    engine.pause(true);
    whenSeen(() => engine.pause!(false));
  }

  /** The game stands still under an ad that nobody waits for, but no longer than under others. */
  private intrude(): void {
    const { engine, name, sdk } = this.provider;
    this.provider.intruder = this;
    this.limitShowing();
    sdk.muting.set(`late ad of ${name}`, true);
    if (engine.isOutside) leaveFullscreen();
  }

  private withdraw(): void {
    const { provider } = this;
    clearTimeout(this.limit);
    if (provider.intruder !== this) return;
    provider.intruder = null;
    provider.sdk.muting.set(`late ad of ${provider.name}`, false);
  }

  private end(next: Step, result: AdResult, happening: Happening, report: unknown): void {
    const { channel, provider, step, waiter } = this;
    const { engine, overlay, surface } = provider;
    this.step = next;
    this.waiter = null;
    clearTimeout(this.limit);
    clearTimeout(this.closing);
    provider.forget(this);
    if (step !== 'wanted') this.letGo(() => engine.stop(!(happening in AdStatus)));
    const isUntrue = result === NOT_AVAILABLE && (happening === 'COMPLETED' || happening === 'USER_CLOSED');
    const reason = isUntrue ? NONE : report;
    if (report !== undefined) provider.report('complete_ad', reason);
    if (!waiter) return;
    surface.hide();
    overlay.removeCloseButton();
    const hasFailed = failures.includes(result);
    if (hasFailed) provider.tellFailure(channel, reason);
    if (hasFailed && step === 'shown') {
      overlay.showSpinner(true);
      waiter.onScreen(false);
    }
    // Only who leaves a reward behind is told that he has left.
    waiter.done(result === ABORTED && !this.isRewarded ? CLOSED : result);
  }

  private limitShowing(): void {
    const { showLimitMs } = this.provider.sdk.settings.ads;
    this.setLimit(showLimitMs, 'TIME_UP', lateness('showing', showLimitMs));
  }

  private setLimit(ms: number, happening: Happening, report?: string): void {
    clearTimeout(this.limit);
    this.limit = window.setTimeout(() => this.tell(happening, report), ms);
  }

  private allowClosing(step: 'loading' | 'showing'): void {
    const { overlay } = this.provider;
    overlay.removeCloseButton();
    clearTimeout(this.closing);
    const delayMs = this.provider.closeDelayOf(step);
    if (delayMs < 0) return;
    this.closing = window.setTimeout(() => overlay.showCloseButton(step === 'showing', () => this.dismiss()), delayMs);
  }
}
