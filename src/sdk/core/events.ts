/** What the game may listen to. */
export const Event = {
  PAUSE: 'pause',
  RESUME: 'resume',
  /** With `true` where the game is to go on without a sound. */
  MUTE: 'mute',
  UNMUTE: 'unmute',
  QUIT: 'quit',
  SIGNED_IN: 'signed.in',
  SIGNED_OUT: 'signed.out',
  STORE_READY: 'store.ready',
} as const;

/** What the SDK's own parts tell each other. */
export const InternalEvent = {
  PROGRESS: 'progress',
  LOADING_STARTED: 'loading.started',
  COMPLETE: 'complete',
  ERROR: 'error',
  ERROR_404: 'error.404',
  ERROR_SECURITY: 'error.security',
  SDK_INITED: 'sdk.inited',
  GAME_STARTED: 'sdk.game.started',
  GAME_STATE_CHANGED: 'game.state.changed',
  PANEL_UPDATE_LEADERBOARD: 'panel.update.leaderboard',
  PANEL_UPDATE_FRIENDS: 'panel.update.friends',
  PANEL_CLOSE: 'panel.close',
  PANEL_INVITE_FRIENDS: 'panel.invite.friends',
  PANEL_INVITE_FRIEND: 'panel.invite.friend',
  WINDOW_RESIZE: 'window.resize',
  UPDATE_LOGIN: 'update.login',
  OPEN_URL: 'open.url',
  HIDE_PRELOADER: 'hide.preloader',
  SHOW_PRELOADER: 'show.preloader',
  UPDATE_THEME: 'ui.update.theme',
  UPDATE_LOADER: 'ui.update.loader',
  ANIMATE_ENDED: 'ui.animate.ended',
} as const;
