import { page } from '../page';
import { phone } from '../phone';
import type { Quillfen } from '../face';
import type { Sdk } from '../Sdk';
import { bundleOf, readMarket } from './bundle';
import { domainOf } from './domain';
import { downloadFiles, runText } from './downloadFiles';
import { InternalEvent } from './events';
import { loadClone } from './loadClone';
import { LIMIT_MS, untilOver, withLimit } from './withLimit';

/** Brings up everything around the game. Nothing that a server has to answer is waited for longer than ten seconds. */
export class Starter {
  /** A start that a download has begun, before the game asked for one. */
  private early: Promise<void> | null = null;
  private isEarlyOver = false;
  private hasTriedClone = false;

  constructor(private readonly sdk: Sdk) {}

  initializeAsync(appId: string): Promise<void> {
    if (this.early) return this.isEarlyOver ? Promise.resolve() : this.early;
    return this.sdk.crashes.watch(this.start(appId));
  }

  downloadAsync(urls: unknown, sizes: unknown, appId?: string): Promise<void> {
    const begin = (): void => {
      if (appId && !this.early) this.startEarly(appId);
    };
    return this.sdk.crashes.watch(downloadFiles(this.sdk, urls, sizes, begin));
  }

  /** While an early start runs, the overlay stays where it is. */
  setRoot(element: HTMLElement): Quillfen | undefined {
    const { face, layers } = this.sdk;
    if (this.early && !this.isEarlyOver) {
      face.newRoot = element;
      return undefined;
    }
    layers.setRoot(element);
    return face;
  }

  startGameAsync(): Promise<void> {
    return this.sdk.crashes.watch(this.startGame());
  }

  private startEarly(appId: string): void {
    const { face } = this.sdk;
    face.isPrerollShowed = true;
    this.early = this.initializeAsync(appId).finally(() => {
      this.isEarlyOver = true;
      face.isPrerollShowed = false;
      // A newer copy may have taken over.
      if (face.newRoot) face.setRoot(face.newRoot);
    });
    this.early.catch(() => {});
  }

  private async start(appId: string): Promise<void> {
    const { sdk } = this;
    if (sdk.isLive && !sdk.log.force) {
      if (this.hasTriedClone) return Promise.reject();
      this.hasTriedClone = true;
      const clone = await loadClone(sdk);
      if (clone && this.handOver(clone)) return clone.initializeAsync(appId);
    }
    return this.startHere(appId);
  }

  private handOver(clone: Quillfen): boolean {
    const { animator, hub, layers, log } = this.sdk;
    try {
      clone.setDevelop(log.logEnabled, log.debugEnabled, true);
      clone.setRoot(layers.getRootElement()!);
      if (animator.isPending) clone.ui.animateTo(animator.originalRect()!, animator.pendingCallback);
      hub.reregister(clone);
    } catch {
      return false;
    }
    layers.detachOverlay();
    this.sdk.clone = clone;
    return true;
  }

  private async startHere(appId: string): Promise<void> {
    const { adapter, crashes, hub, log, stats, storage } = this.sdk;
    if (this.sdk.adManager) return Promise.reject();
    const ads = (this.sdk.adManager = this.sdk.makeAdManager(this.sdk));
    await storage.initializeAsync(appId);
    // Without its portal the game goes on with what is on the device.
    const asked = performance.now();
    const isReady = adapter.initializeAsync().then(
      () => hub.dispatch(InternalEvent.UPDATE_LOGIN),
      error => log.error(error),
    );
    await untilOver(isReady, () => adapter.isOnScreen());
    await storage.loadUserDataAsync(Math.max(LIMIT_MS - (performance.now() - asked), 0));
    const bundle = bundleOf(this.sdk, await readMarket(this.sdk));
    if (!adapter.portal.isStrict) stats.init(domainOf(this.sdk), bundle, storage.getLaunchCount());
    const live = page.Quillfen ?? this.sdk.face;
    try {
      await withLimit(crashes.watch(ads.initializeAsync()), LIMIT_MS, () => {});
      live.isPrerollShowed = true;
      if (!adapter.portal.playsBeforeAds) {
        const preroll = new Promise<void>(resolve => ads.showPreroll(resolve));
        await untilOver(crashes.watch(preroll), () => ads.isShowing);
      }
    } catch {
      // Broken ads are reported, and the game starts without them.
    }
    live.isPrerollShowed = false;
    live.evalArray.splice(0).forEach(runText);
    crashes.sendAppSession();
    hub.dispatch(InternalEvent.SDK_INITED);
  }

  private async startGame(): Promise<void> {
    const { adapter, animator, hub } = this.sdk;
    await withLimit(adapter.startGameAsync(), LIMIT_MS, () => {});
    if (animator.isPending) {
      const ended = new Promise<void>(resolve => hub.on(InternalEvent.ANIMATE_ENDED, () => resolve()));
      animator.start();
      await ended;
    }
    hub.dispatch(InternalEvent.GAME_STARTED);
    this.afterGameStarted();
  }

  private afterGameStarted(): void {
    const ads = this.sdk.adManager;
    if (!ads) return;
    ads.onGameStarted(() => {});
    if (this.sdk.isPhoneBuild && phone())
      ads.askConsent(
        answer => ads.setPersonalized(answer === 'PERSONALIZED'),
        () => {},
      );
  }
}
