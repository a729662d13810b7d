import { openWindow } from '../core/addresses';
import { InternalEvent } from '../core/events';
import type { LeaderboardEntry } from '../core/LeaderboardService';
import type { Sdk } from '../Sdk';
import type { LeaderboardReply } from './adapter';
import { PanelAdapter } from './PanelAdapter';
import type { Portal } from './portals';

/** A page without a script of its portal. Its leaderboard is off, unless somebody switches it on. */
export class OtherAdapter extends PanelAdapter {
  constructor(sdk: Sdk, portal: Portal) {
    super(sdk, portal, true);
    sdk.hub.on(InternalEvent.OPEN_URL, ([address]: string[]) => openWindow(address!));
  }

  override getPlayer(): string {
    return '';
  }

  override startGameAsync(): Promise<void> {
    if (this.isLeaderboardEnabled()) this.makePanel('leaderboard');
    return Promise.resolve();
  }

  override endRoundAsync(): Promise<void> {
    return this.panel && this.isLeaderboardEnabled() ? this.panel.show('play') : Promise.resolve();
  }

  override setLeaderboardEntries(reply?: LeaderboardReply | null): void {
    const entries: LeaderboardEntry[] = [];
    for (const item of reply?.result ?? []) {
      const { user, score } = item ?? {};
      const { data, id, name, photo } = user ?? {};
      if (data && id && name && photo && score)
        entries.push({ rank: entries.length + 1, score, player: { id, name, photo } });
    }
    this.showEntries(entries, this.sdk.storage.getScore());
  }
}
