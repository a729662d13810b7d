import type { LeaderboardEntry } from '../core/LeaderboardService';
import type { Sdk } from '../Sdk';
import { QuillfenPanel } from '../ui/QuillfenPanel';
import { ServiceProviderAdapter } from './adapter';
import type { Portal } from './portals';

/** A page whose leaderboard is the SDK's own panel. */
export abstract class PanelAdapter extends ServiceProviderAdapter {
  protected panel: QuillfenPanel | null = null;

  constructor(
    protected readonly sdk: Sdk,
    portal: Portal,
    private isDisabled: boolean,
  ) {
    super(portal);
  }

  protected makePanel(content: ConstructorParameters<typeof QuillfenPanel>[1]): void {
    this.panel = new QuillfenPanel(this.sdk, content);
    this.panel.loadCrossPromoGames();
  }

  protected showEntries(entries: LeaderboardEntry[], ownScore: number | null): void {
    if (!entries.length) return;
    this.sdk.leaderboard.setEntries(entries);
    this.panel?.renderLeaderboard(ownScore);
  }

  override showLeaderboard(): void {
    if (this.isLeaderboardEnabled()) void this.panel?.show('hide_leaderboards');
  }

  override setLeaderboardDisabled(isDisabled: 0 | 1): boolean {
    this.isDisabled = isDisabled === 1;
    return true;
  }

  override isLeaderboardEnabled(): boolean {
    return !this.isDisabled;
  }
}
