import { openWindow } from '../core/addresses';
import { InternalEvent } from '../core/events';
import type { Sdk } from '../Sdk';
import type { ProgressCallback, Rect } from './LoaderAnimator';

export const UIElements = { MORE_GAMES: 'moregames', LOGO: 'logo', LEADERBOARDS: 'leaderboards' } as const;
export const Theme = { DARK: 'dark', LIGHT: 'light' } as const;

export interface ThemeStyle {
  theme: string;
  /** How much the SDK's windows dim the game. */
  alpha: number;
  color: string;
}

const accents = new Map<string, string>([
  [Theme.DARK, '#ffffff'],
  [Theme.LIGHT, '#000000'],
]);

/** The colour that goes with a theme, where none is chosen. */
const resolveColor = (theme: string, color: string | null): string =>
  color && color !== 'default' ? color : (accents.get(theme) ?? (color as string));

/** What the SDK can show to the player, and in which colours. */
export interface UiApi {
  openElement(element?: string): void;
  isElementAvailable(element?: string): boolean;
  isElementInteractive(element?: string): boolean;
  setTheme(theme?: string, alpha?: number, color?: string | null): void;
  getStyle(): ThemeStyle;
  animateTo(rect: Rect, callback: ProgressCallback | null): void;
  updateAnimationRect(rect: Rect): void;
}

export function makeUiApi(sdk: Sdk): UiApi {
  const { adapter, animator, hub, settings } = sdk;
  const style: ThemeStyle = { theme: Theme.DARK, alpha: 0.5, color: '#ffffff' };
  const { isStrict, moreGamesSetting } = adapter.portal;
  /** What opens for "more games" where no ad provider shows any. */
  const gamesPage = moreGamesSetting ? settings[moreGamesSetting] : !isStrict && settings.ads.moreGames;

  const isOffered = (element: string): boolean => {
    const ads = sdk.adManager;
    if (!ads) return false;
    if (element === UIElements.MORE_GAMES) return !!gamesPage || ads.isPlacementAvailable('more_apps');
    return element === UIElements.LOGO && ads.isPlacementAvailable('logo_url');
  };

  return {
    openElement(element = UIElements.MORE_GAMES) {
      if (element === UIElements.LEADERBOARDS) adapter.showLeaderboard();
      if (element === UIElements.LOGO) sdk.adManager?.openLogoLink();
      if (element !== UIElements.MORE_GAMES || !sdk.adManager) return;
      if (moreGamesSetting) openWindow(settings[moreGamesSetting]);
      else sdk.adManager.showMoreGames();
    },
    isElementAvailable(element = UIElements.MORE_GAMES) {
      if (element === UIElements.LEADERBOARDS) return adapter.isLeaderboardEnabled();
      return element === UIElements.LOGO || isOffered(element);
    },
    isElementInteractive: (element = UIElements.MORE_GAMES) => isOffered(element),
    setTheme(theme = Theme.DARK, alpha = 0.5, color = 'default') {
      Object.assign(style, { theme, alpha, color: resolveColor(theme, color) });
      hub.dispatch(InternalEvent.UPDATE_THEME, theme, alpha, color);
    },
    getStyle: () => style,
    animateTo: (rect, callback) => animator.animateTo(rect, callback),
    updateAnimationRect: rect => animator.updateAnimationRect(rect),
  };
}
