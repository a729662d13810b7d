export interface LeaderboardPlayer {
  id: string;
  name: string;
  photo: string;
}

export interface LeaderboardEntry {
  rank: number;
  score: number;
  player: LeaderboardPlayer;
}

/** The best players, as the portal told them last. */
export class LeaderboardService {
  private entries: readonly LeaderboardEntry[] = [];

  setEntries(entries: readonly LeaderboardEntry[]): void {
    this.entries = entries;
  }

  getLeaderboard(kind: 'top', count?: number): LeaderboardEntry[] {
    return [...this.entries].sort((a, b) => a.rank - b.rank).slice(0, count);
  }
}
