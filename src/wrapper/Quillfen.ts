import { as3, type Fn } from '../kernel/class';
import { current } from '../kernel/current';
import { stackTraceOf } from '../kernel/errors';
import { logError } from '../kernel/log';
import { as } from '../kernel/types';
import { SoundMixer } from '../media/SoundMixer';
import { SoundTransform } from '../media/SoundTransform';
import { navigateToURL } from '../net/navigateToURL';
import { URLRequest } from '../net/URLRequest';
import { Capabilities } from '../system/Capabilities';
import { DevicePlatforms, Events, Providers, States, Themes, UIElementsEnum } from './host/constants';
import { Game } from './host/Game';
import { textOf } from './host/HostSDK';
import { LibInit } from './host/LibInit';
import { Promise } from './host/Promise';
import { UI } from './host/UI';
import { User } from './host/User';

/** The callback of whoever waits runs also when the host has failed: the game can be played without it. */
const survive = (step: PromiseLike<unknown>): Promise =>
  step.then(undefined, (error: unknown) => logError(stackTraceOf(error)));

/** By which events the host begins and ends them. */
const interruptions = [
  ['pause', 'resume'],
  ['mute', 'unmute'],
] as const;

/**
 * All that the game asks of its host. On a page without the host's SDK every question has an answer of our own. While the host has
 * something in front of the game, like an ad or a question, the game stands still. The host may also silence it, as when somebody calls or
 * presses the portal's own mute button, unless the game listens to that itself.
 */
export class Quillfen {
  static {
    as3(this, 'com.quillfenlab::Quillfen', {
      lazy: {
        Event: () => new Events(),
        GameState: () => new States(),
        ServiceProvider: () => new Providers(),
        DevicePlatform: () => new DevicePlatforms(),
        UIElements: () => new UIElementsEnum(),
        Theme: () => new Themes(),
        user: () => new User(),
        game: () => new Game(),
        ui: () => new UI(),
      },
    });
  }

  declare static readonly Event: Events;
  declare static readonly GameState: States;
  declare static readonly ServiceProvider: Providers;
  declare static readonly DevicePlatform: DevicePlatforms;
  declare static readonly UIElements: UIElementsEnum;
  declare static readonly Theme: Themes;
  declare static readonly user: User;
  declare static readonly game: Game;
  declare static readonly ui: UI;

  /** What `moreGames` opens on a page without an SDK; empty for nothing. */
  static homePage: string = '';

  /** The game listens to the host's silence itself. */
  private static isMuteOn = false;
  /** How the game sounded before the host silenced it. */
  private static lastSoundTransform: SoundTransform | null = null;

  static downloadAsync(urls: unknown): Promise {
    return LibInit.lib?.downloadAsync(urls) ?? new Promise();
  }

  static initializeAsync(applicationID: string): Promise {
    const sdk = LibInit.lib;
    if (!sdk) return new Promise();
    for (const [reason, end] of interruptions) {
      sdk.on(reason, ([goesOn]: unknown[] = []) => this.interrupt(reason, true, goesOn === true));
      sdk.on(end, () => this.interrupt(reason, false));
    }
    if (current.stage)
      current.stage.__standstill.onForgotten = () => {
        for (const [reason] of interruptions) this.interrupt(reason, false);
        sdk.game.resume();
      };
    return survive(sdk.initializeAsync(textOf(applicationID)));
  }

  static setLoadingProgress(percent: int): void {
    LibInit.lib?.setLoadingProgress(percent | 0);
  }

  static startGameAsync(): Promise {
    return LibInit.lib ? survive(LibInit.lib.startGameAsync()) : new Promise();
  }

  static getLocale(): string | null {
    return LibInit.lib ? textOf(LibInit.lib.getLocale()) : Capabilities.language;
  }

  /** The portal that shows the game. */
  static getServiceProvider(): string | null {
    return LibInit.lib ? textOf(LibInit.lib.getServiceProvider()) : 'other';
  }

  static getDevicePlatform(): string | null {
    return LibInit.lib ? textOf(LibInit.lib.getDevicePlatform()) : 'unknown';
  }

  static getSDKVersion(): string | null {
    return LibInit.lib ? textOf(LibInit.lib.getSDKVersion()) : '1.2';
  }

  static on(event: string, listener: Fn): void {
    if (!LibInit.lib) return;
    if (event === 'mute' || event === 'unmute') this.isMuteOn = true;
    LibInit.lib.on(textOf(event), listener);
  }

  static getLeaderboard(count: int): unknown[] | null {
    return LibInit.lib ? as(LibInit.lib.getLeaderboard(count | 0), Array) : [];
  }

  static disableLeaderboard(): boolean {
    return LibInit.lib ? !!LibInit.lib.disableLeaderboard() : true;
  }

  static moreGames(): void {
    if (LibInit.lib) LibInit.lib.moreGames();
    else if (this.homePage) navigateToURL(new URLRequest(this.homePage));
  }

  /** All that begins and ends with a reason of the host's, so that picture and sound always agree. */
  private static interrupt(reason: (typeof interruptions)[number][0], isThere: boolean, goesOn = false): void {
    if (reason === 'mute' && isThere) this.muteGame();
    if (reason === 'mute' && !isThere) this.unmuteGame();
    current.stage?.__standstill.set(reason, isThere && !goesOn);
  }

  private static muteGame(): void {
    if (this.isMuteOn) return;
    // The mixer hands out its own one, which changes with the next line.
    this.lastSoundTransform ??= SoundMixer.soundTransform.__clone();
    SoundMixer.soundTransform = new SoundTransform(0);
  }

  /** Also for a game that has begun to listen while it was silent. */
  private static unmuteGame(): void {
    if (!this.lastSoundTransform) return;
    SoundMixer.soundTransform = this.lastSoundTransform;
    this.lastSoundTransform = null;
  }
}
