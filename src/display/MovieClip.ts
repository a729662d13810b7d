import { as3 } from '../kernel/class';
import { ArgumentError } from '../kernel/errors';
import { int, is } from '../kernel/types';
import type { FrameLabel } from './FrameLabel';
import { Scene } from './Scene';
import { Sprite } from './Sprite';

/** A clip of one frame. Clips that come from a movie play their timelines. */
export class MovieClip extends Sprite {
  static {
    as3(this, 'flash.display::MovieClip', { dynamic: true, fields: { enabled: false, trackAsMenu: false } });
  }

  /** @internal */
  static readonly sDefaultScene = new Scene([], null, 1);

  declare enabled: boolean;
  declare trackAsMenu: boolean;

  /** Counted from 1. */
  get currentFrame(): int {
    return 1;
  }

  get framesLoaded(): int {
    return 1;
  }

  get totalFrames(): int {
    return 1;
  }

  get currentFrameLabel(): string | null {
    return null;
  }

  get currentLabel(): string | null {
    return null;
  }

  get currentLabels(): FrameLabel[] {
    return [];
  }

  get currentScene(): Scene {
    return MovieClip.sDefaultScene;
  }

  get scenes(): Scene[] {
    return [MovieClip.sDefaultScene];
  }

  get isPlaying(): boolean {
    return false;
  }

  addFrameScript(...framesAndScripts: unknown[]): void {}

  gotoAndPlay(frame: int | string, scene: string | null = null): void {
    refuseLabel(frame);
  }

  gotoAndStop(frame: int | string, scene: string | null = null): void {
    refuseLabel(frame);
  }

  nextFrame(): void {}

  prevFrame(): void {}

  nextScene(): void {}

  prevScene(): void {}

  play(): void {}

  stop(): void {}

  override toString(): string {
    return '[object MovieClip]';
  }
}

/** Without a timeline there is no label to go to. */
function refuseLabel(frame: unknown): void {
  if (frame === null || frame === undefined || !is(Number(frame), int))
    throw new ArgumentError(`Frame label ${String(frame)} not found.`, 2109);
}
