import { openWindow } from '../core/addresses';
import { InternalEvent } from '../core/events';
import type { LeaderboardEntry } from '../core/LeaderboardService';
import type { Sdk } from '../Sdk';
import { QuillfenPanel } from '../ui/QuillfenPanel';
import { ServiceProviderAdapter, type LeaderboardReply } from './adapter';

/** Any page that isn't a portal's. Its leaderboard is off, unless somebody switches it on. */
export class OtherAdapter extends ServiceProviderAdapter {
  private isDisabled = true;
  private panel: QuillfenPanel | null = null;

  constructor(private readonly sdk: Sdk) {
    super('other');
    sdk.hub.on(InternalEvent.OPEN_URL, ([address]: string[]) => openWindow(address!));
  }

  override initializeAsync(): Promise<void> {
    this.sdk.storage.setSlotName('default');
    return Promise.resolve();
  }

  override startGameAsync(): Promise<void> {
    if (this.isLeaderboardEnabled()) {
      this.panel = new QuillfenPanel(this.sdk, 'leaderboard');
      this.panel.loadCrossPromoGames();
    }
    return Promise.resolve();
  }

  override endRoundAsync(): Promise<void> {
    return this.panel && this.isLeaderboardEnabled() ? this.panel.show('play') : Promise.resolve();
  }

  override showLeaderboard(): void {
    if (this.isLeaderboardEnabled()) void this.panel?.show('hide_leaderboards');
  }

  override setLeaderboardEntries(reply?: LeaderboardReply | null): void {
    const entries: LeaderboardEntry[] = [];
    for (const item of reply?.result ?? []) {
      const { user, score } = item ?? {};
      const { data, id, name, photo } = user ?? {};
      if (data && id && name && photo && score)
        entries.push({ rank: entries.length + 1, score, player: { id, name, photo } });
    }
    if (!entries.length) return;
    this.sdk.leaderboard.setEntries(entries);
    this.panel?.renderLeaderboard(this.sdk.storage.getScore());
  }

  override setLeaderboardDisabled(isDisabled: 0 | 1): boolean {
    this.isDisabled = isDisabled === 1;
    return true;
  }

  override isLeaderboardEnabled(): boolean {
    return !this.isDisabled;
  }
}
