/*
 * Answers a movie's questions about its surroundings through static getters. Some answers are
 * fixed, the others come from `client`, `device`, the browser's navigator or the current stage,
 * and they are worked out again at each reading. The audio questions lead back to `hasAudio`, and
 * the screen questions combine the kind of client with `pixelRatio()`. `CONSTS` is different: it
 * is a frozen copy of `client`, taken once when the class is defined.
 */
import { as3, definitionOf } from '../kernel/class';
import { client, touchPoints } from '../kernel/client';
import { current } from '../kernel/current';
import { device, type Device } from '../kernel/device';
import { build } from '../kernel/log';
import { pixelRatio } from '../kernel/pixelRatio';
import type { Sound } from '../media/Sound';
import { TouchscreenType } from './constants';
import { screenSide } from './screenSize';

/** The device, the browser and the player that a movie runs on. */
export class Capabilities {
  static {
    as3(this, 'flash.system::Capabilities', { final: true });
  }

  /** @internal */
  static readonly CONSTS = Object.freeze({ ...client });
  /** @internal */
  static DPI_DESKTOP: number = 96;
  /** @internal */
  static DPI_DESKTOP_MACOS: number = 113.5;
  /** @internal */
  static DPI_MOBILE: number = 134.5;

  /**
   * The type makes no difference. Since this reads `hasAudio`, asking it can also open the page's
   * audio.
   */
  static hasMultiChannelAudio(type: string): boolean {
    return Capabilities.hasAudio;
  }

  static get isEmbeddedInAcrobat(): boolean {
    return false;
  }

  static get hasEmbeddedVideo(): boolean {
    return false;
  }

  /** The first reading opens the page's audio. */
  static get hasAudio(): boolean {
    // The class is looked up by its name at the time of the call, because the import above brings
    // in only its type. Where no definition is found, `sound?.` makes the answer false.
    const sound = definitionOf<typeof Sound>('flash.media::Sound');
    return !!sound?.__getCtx();
  }

  static get avHardwareDisable(): boolean {
    return false;
  }

  static get hasAccessibility(): boolean {
    return false;
  }

  static get hasAudioEncoder(): boolean {
    return Capabilities.hasMP3;
  }

  static get hasMP3(): boolean {
    return Capabilities.hasAudio;
  }

  static get hasPrinting(): boolean {
    return typeof globalThis.print === 'function';
  }

  static get hasScreenBroadcast(): boolean {
    return false;
  }

  static get hasScreenPlayback(): boolean {
    return false;
  }

  static get hasStreamingAudio(): boolean {
    return false;
  }

  static get hasStreamingVideo(): boolean {
    return false;
  }

  static get hasVideoEncoder(): boolean {
    return false;
  }

  static get isDebugger(): boolean {
    return build.debug;
  }

  static get localFileReadDisable(): boolean {
    return false;
  }

  /** As the browser writes it: "en-US". */
  static get language(): string {
    // The choices are joined with `||`, not `??`, so an empty text is passed over like a missing
    // one. With an empty list and no other entry the answer is "en".
    const page = globalThis.navigator as (Navigator & { userLanguage?: string }) | undefined;
    return page?.languages?.[0] || page?.language || page?.userLanguage || 'en';
  }

  /** The best one first. */
  static get languages(): string[] {
    // `?? {}` keeps the destructuring from throwing where there is no navigator. The list is
    // copied so that a movie can change its array without touching the browser's, and the fallback
    // to `language` means it has at least one entry.
    const { languages } = globalThis.navigator ?? {};
    return languages?.length ? [...languages] : [Capabilities.language];
  }

  static get manufacturer(): string {
    return `Vantry ${Capabilities.os}`;
  }

  /**
   * A version of "-" is left out together with the space before it. `manufacturer` builds on this
   * text.
   */
  static get os(): string {
    return device.osVersion === '-' ? device.os : `${device.os} ${device.osVersion}`;
  }

  static get browser(): string {
    return client.browser;
  }

  static get cpuArchitecture(): string {
    return client.mobile ? 'ARM' : 'x86';
  }

  static get playerType(): string {
    return 'PlugIn';
  }

  static get serverString(): string {
    return '';
  }

  static get version(): string {
    return client.version;
  }

  static get isMobile(): boolean {
    return client.mobile;
  }

  static get systemFontFamily(): string {
    return 'Segoe UI';
  }

  static get isCookieEnabled(): boolean {
    return device.cookies;
  }

  static get screenColor(): string {
    return 'color';
  }

  /** How large the stage is shown. */
  static get pixelAspectRatio(): number {
    // This is the scale of the stage, unlike `__getPixelAspectRatio`, which gives the ratio of the
    // screen. Without a stage it is 1.
    return current.stage?.__getTransformScale() ?? 1;
  }

  static get screenDPI(): number {
    // With the preset values and a pixel ratio of 2, macOS gives 113.5 * 2 = 227 and a mobile
    // device 134.5 * 2 = 269, while any other desktop stays at 96.
    const { mobile, macOS } = client;
    return Capabilities.__getDPIConst() * (mobile || macOS ? pixelRatio() : 1);
  }

  /** In device pixels where the browser lets us know them. The sides are swapped while the stage shows its content turned. */
  static get screenResolutionX(): number {
    return isStageTurned() ? Capabilities.__getScreenResolutionY() : Capabilities.__getScreenResolutionX();
  }

  static get screenResolutionY(): number {
    return isStageTurned() ? Capabilities.__getScreenResolutionX() : Capabilities.__getScreenResolutionY();
  }

  /**
   * STYLUS is never answered: one touch point or more counts as FINGER.
   */
  static get touchscreenType(): string {
    return touchPoints() > 0 ? TouchscreenType.FINGER : TouchscreenType.NONE;
  }

  static get hasIME(): boolean {
    return false;
  }

  static get hasTLS(): boolean {
    return false;
  }

  static get maxLevelIDC(): string | null {
    return null;
  }

  static get supports32BitProcesses(): boolean {
    return true;
  }

  static get supports64BitProcesses(): boolean {
    return true;
  }

  /** @internal Device pixels for each pixel of the page. */
  static __getPixelAspectRatio(): number {
    return pixelRatio();
  }

  /** @internal */
  static __getScreenResolutionX(): number {
    return resolution('width');
  }

  /** @internal */
  static __getScreenResolutionY(): number {
    return resolution('height');
  }

  /** @internal The pixels per inch of a usual screen of this kind, before its pixel ratio. */
  static __getDPIConst(): number {
    // Mobile is tested first, so it wins if both flags are set. The three numbers are writable
    // statics and are read at each call, so a changed value counts from then on.
    const { mobile, macOS } = client;
    if (mobile) return Capabilities.DPI_MOBILE;
    return macOS ? Capabilities.DPI_DESKTOP_MACOS : Capabilities.DPI_DESKTOP;
  }

  /** @internal */
  static __getJS(): Device {
    return device;
  }
}

/**
 * Without a stage nothing counts as turned, and the screen's sides keep their places.
 */
const isStageTurned = (): boolean => current.stage?.__isNeedFixedOrientationCalc() ?? false;

function resolution(side: 'width' | 'height'): number {
  const { mobile, macOS, browser, chakra } = client;
  // On these clients the side is multiplied by the pixel ratio: 1440 at a ratio of 2 becomes 2880.
  // On the others the same side is given as 1440.
  const isInDevicePixels = mobile || macOS || browser === 'Firefox' || chakra;
  return screenSide(side, mobile) * (isInDevicePixels ? pixelRatio() : 1);
}
