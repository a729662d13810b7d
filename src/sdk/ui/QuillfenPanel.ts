import { getPlatform } from '../core/BrowserInfo';
import { html, svg } from '../core/EmbeddedFiles';
import { InternalEvent } from '../core/events';
import type { LeaderboardEntry, LeaderboardPlayer } from '../core/LeaderboardService';
import type { Sdk } from '../Sdk';

/** Why the panel is open, as its button says when it closes. */
type Purpose = 'play' | 'hide_leaderboards';

interface CrossPromoGame {
  link: string;
  image: string;
}

const REFRESH_MS = 60_000;
const STRIP_SIZE = 4;

const make = (className: string, ...children: (Node | string)[]): HTMLElement => {
  const element = document.createElement('div');
  element.className = className;
  element.append(...children);
  return element;
};

function makePhoto(address: string): HTMLImageElement {
  const image = new Image();
  image.className = 'qf-photo';
  // What isn't a picture's address stays out of the page.
  if (/^(https?:|data:image\/)/i.test(address)) image.src = address;
  return image;
}

const makeRow = ({ name, photo }: LeaderboardPlayer, below: string, end: Node | string): HTMLElement =>
  make('qf-row', makePhoto(photo), make('qf-who', make('qf-name', name), make('qf-note', below)), make('qf-end', end));

/** The best players, friends to invite, and other games, over the game. Whoever owns it hears by events what the player wants. */
export class QuillfenPanel {
  private readonly layer: HTMLElement;
  private games: CrossPromoGame[] = [];
  private refreshed = -Infinity;
  private close: (() => void) | null = null;

  constructor(
    private readonly sdk: Sdk,
    tabs: 'both' | 'leaderboard',
  ) {
    this.layer = html('leaderboard/qfFBInstantPanel.html') ?? document.createElement('div');
    this.layer.id = 'qfFBIGLeaderbordParentNode';
    this.layer.style.cssText = 'width:100%;height:100%;top:0;left:0;visibility:hidden;pointer-events:auto';
    this.layer.addEventListener('selectstart', event => event.preventDefault());
    // The game below keeps the page from scrolling, and would keep the lists from it too.
    for (const type of ['wheel', 'touchmove']) this.layer.addEventListener(type, event => event.stopPropagation());
    this.find('qfFBIGPlay')!.prepend(svg('ExitWnd/btn_yes.svg')!);
    sdk.layers.addLayer(this.layer);
    this.layer.classList.toggle('qf-single', tabs === 'leaderboard');
    this.onClick('qfFBIGLeaderboardTab', () => this.choose('qfFBIGLeaderboard'));
    this.onClick('qfFBIGInviteFriendsTab', () => this.choose('qfFBIGInviteFriends'));
    this.onClick('qfFBIGInviteMoreFriends', () => sdk.hub.dispatch(InternalEvent.PANEL_INVITE_FRIENDS));
    this.onClick('qfFBIGPlay', () => this.close?.());
    this.choose('qfFBIGLeaderboard');
  }

  /** Fulfilled when the player closes it. */
  show(purpose: Purpose): Promise<void> {
    this.hide();
    this.update();
    this.fillStrip();
    this.find('qfFBIGLeaderboardButtonText')!.textContent = purpose === 'play' ? 'Play now' : 'Close';
    this.layer.style.visibility = 'visible';
    this.sdk.muting.set('panel', true);
    return new Promise(resolve => {
      this.close = () => {
        this.close = null;
        resolve();
        this.layer.style.visibility = 'hidden';
        this.sdk.muting.set('panel', false);
        this.sdk.hub.dispatch(InternalEvent.PANEL_CLOSE, purpose);
      };
    });
  }

  hide(): void {
    this.close?.();
  }

  /** With the player's last score, which the portal may not know yet. */
  renderLeaderboard(score: number | null): void {
    const { leaderboard, storage } = this.sdk;
    const usable = ({ player, rank }: LeaderboardEntry): boolean => !!(player.photo && player.name && rank);
    const entries = leaderboard.getLeaderboard('top').filter(usable);
    const mine = entries.find(({ player }) => player.id === storage.getSlotName());
    const scoreOf = (entry: LeaderboardEntry): number =>
      entry === mine && score !== null ? Math.max(entry.score, score) : entry.score;
    const rows = entries
      .sort((a, b) => scoreOf(b) - scoreOf(a))
      .map((entry, i) => makeRow(entry.player, `${scoreOf(entry)} Points`, String(i + 1)));
    this.fill('qfFBIGLeaderboard', rows);
  }

  renderFriends(friends: readonly LeaderboardPlayer[]): void {
    const rows = friends.map(friend => {
      const button = make('qf-invite', 'Invite');
      button.onclick = () => this.sdk.hub.dispatch(InternalEvent.PANEL_INVITE_FRIEND, friend.id);
      return makeRow(friend, '', button);
    });
    this.fill('qfFBIGInviteFriends', rows);
  }

  /** Other games, as the ad configuration lists them. Apple's phones don't let games lead to others. */
  loadCrossPromoGames(): void {
    if (getPlatform() === 'ios') return;
    try {
      const { placements } = JSON.parse(this.sdk.storage.getAdConfigText() ?? '{}') as {
        placements?: { name?: string; type?: string; games?: CrossPromoGame[] }[];
      };
      for (const { name, type, games } of placements ?? [])
        if (name && type === 'cross_promo') this.games = games ?? [];
    } catch {
      // Without a list there are no other games.
    }
  }

  private update(): void {
    const now = Date.now();
    if (now - this.refreshed < REFRESH_MS) return;
    this.refreshed = now;
    this.sdk.hub.dispatch(InternalEvent.PANEL_UPDATE_LEADERBOARD);
    this.sdk.hub.dispatch(InternalEvent.PANEL_UPDATE_FRIENDS);
  }

  private fillStrip(): void {
    const left = [...this.games];
    const icons: HTMLImageElement[] = [];
    while (left.length && this.games.length >= STRIP_SIZE && icons.length < STRIP_SIZE) {
      const [{ link, image }] = left.splice(Math.floor(Math.random() * left.length), 1) as [CrossPromoGame];
      const icon = makePhoto(image);
      icon.onclick = () => this.sdk.hub.dispatch(InternalEvent.OPEN_URL, link);
      icon.onerror = () => {
        icon.remove();
        this.sdk.crashes.report('There was a network error.', image);
      };
      icons.push(icon);
    }
    this.fill('cross-promo', icons);
  }

  private choose(list: string): void {
    for (const name of ['qfFBIGLeaderboard', 'qfFBIGInviteFriends']) {
      this.find(name)!.hidden = name !== list;
      this.find(`${name}Tab`)!.classList.toggle('qf-active', name === list);
    }
  }

  private fill(id: string, children: readonly Node[]): void {
    const parent = this.find(id)!;
    parent.textContent = '';
    parent.append(...children);
  }

  private onClick(id: string, listener: () => void): void {
    this.find(id)!.addEventListener('click', listener);
  }

  private find(id: string): HTMLElement | null {
    return this.layer.querySelector(`#${id}`);
  }
}
