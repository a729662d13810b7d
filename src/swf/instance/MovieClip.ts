import type { FrameLabel } from '../../display/FrameLabel';
import { MovieClip as PublicMovieClip } from '../../display/MovieClip';
import { Scene } from '../../display/Scene';
import type { Event } from '../../events/Event';
import { MouseEvent } from '../../events/input/MouseEvent';
import { as3, type Class, type Fn } from '../../kernel/class';
import { displayClasses, instanceClass } from './kinds';
import { playsTimeline } from './playsTimeline';

/** A clip of a movie. Classes that are linked to symbols extend it. */
export class MovieClip extends playsTimeline(PublicMovieClip) {
  static {
    as3(this, 'flash.__native.format.swf.instance::MovieClip', {
      dynamic: true,
      lazy: {
        sInternalKeys: () => MovieClip.__internalKeys([]),
        sInternalDisplayClasses: () => displayClasses.map(instanceClass).filter(cls => cls !== null),
        sButtonModeMouseEventToLabel: () => ({
          [MouseEvent.MOUSE_DOWN]: '_down',
          [MouseEvent.MOUSE_OUT]: '_up',
          [MouseEvent.MOUSE_OVER]: '_over',
          [MouseEvent.MOUSE_UP]: '_over',
        }),
      },
    });
  }

  /** @internal The fields that are the runtime's. */
  declare static readonly sInternalKeys: readonly string[];
  /** @internal */
  declare static readonly sInternalDisplayClasses: readonly Class[];
  /** @internal What a clip in button mode shows, where it has these labels. */
  declare static readonly sButtonModeMouseEventToLabel: Readonly<Record<string, string>>;

  // --- The playhead --------------------------------------------------------------------------------------------------

  override get currentFrame(): int {
    this.__restoreTimeline();
    return this.__internal._currentFrame;
  }

  override get totalFrames(): int {
    return this.__internal._totalFrames;
  }

  override get framesLoaded(): int {
    return this.__internal._totalFrames;
  }

  override get isPlaying(): boolean {
    return this.__playing;
  }

  /** The label of the frame, or of the nearest one before it that has any. */
  override get currentLabel(): string | null {
    this.__restoreTimeline();
    return this._currentLabel;
  }

  override get currentFrameLabel(): string | null {
    this.__restoreTimeline();
    return this._currentFrameLabel;
  }

  override get currentLabels(): FrameLabel[] {
    return this.__data?.getCurrentLabels().slice() ?? [];
  }

  override get currentScene(): Scene {
    this.__restoreTimeline();
    const name = this.__data?._scenes[0]?.name;
    return ((this._currentScene as Scene | null) ??= new Scene(this.currentLabels, name, this.totalFrames || 1));
  }

  override get scenes(): Scene[] {
    return [this.currentScene];
  }

  /** Takes pairs of a frame, counted from 0, and a function. Null in place of one forgets those of the frame. */
  override addFrameScript(...framesAndScripts: unknown[]): void {
    const scripts = (this.__frameScripts ??= []);
    for (let i = 0; i + 1 < framesAndScripts.length; i += 2) {
      const frame = (framesAndScripts[i] as int) | 0;
      const script = framesAndScripts[i + 1] as Fn | null;
      if (script) (scripts[frame] ??= []).push(script);
      else scripts[frame] = [];
    }
  }

  override play(): void {
    this.__restoreTimeline();
    this.__playing = true;
    if (!this.__handling) this.__handle(true);
  }

  override stop(): void {
    this.__restoreTimeline();
    this.__playing = false;
  }

  /** The children of the frame are there when the call returns. Its scripts run at the end of the stage's frame. */
  override gotoAndPlay(frame: int | string, scene: string | null = null): void {
    this.__goto(frame, true);
  }

  override gotoAndStop(frame: int | string, scene: string | null = null): void {
    this.__goto(frame, false);
  }

  override nextFrame(): void {
    this.__goto(Math.min(this.currentFrame + 1, this.totalFrames), false);
  }

  override prevFrame(): void {
    this.__goto(this.currentFrame - 1, false);
  }

  private __goto(frame: int | string, plays: boolean): void {
    this.__restoreTimeline();
    const internal = this.__internal;
    const before = internal._currentFrame;
    this.__setFrame(frame);
    this.__playing = plays;
    // Also after a detour within one frame of the stage, the clip has arrived anew.
    if (before !== internal._currentFrame) this.__lastEvaluate = 0;
    if (this.__lastUpdate !== internal._currentFrame) this.__update();
    if (!this.__handling) this.__handle(true);
  }

  override __enterInternal(flag: int): void {
    const internal = this.__internal;
    if (!this.__playing || internal._totalFrames < 2) return;
    internal._currentFrame = internal._currentFrame < internal._totalFrames ? internal._currentFrame + 1 : 1;
    this.__notExecutable = 0;
    if (this.__lastUpdate !== internal._currentFrame) this.__update();
  }

  /** A clip in button mode shows what it has for the state of the mouse. */
  override __dispatchMouse(event: Event): boolean {
    const label = this._buttonMode ? MovieClip.sButtonModeMouseEventToLabel[event._type] : undefined;
    if (label !== undefined && this.__data?.frameIndexes[label] !== undefined) this.gotoAndStop(label);
    return super.__dispatchMouse(event);
  }

  override __stopAllMovieClips(forUnload: boolean, swfUID: int): void {
    if (forUnload) this.__playing = false;
    else this.stop();
    super.__stopAllMovieClips(forUnload, swfUID);
  }
}
