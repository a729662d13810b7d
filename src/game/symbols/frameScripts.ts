/** What the clips of the contract do at their frames. */
import { Capabilities } from '../../system/Capabilities';
import type { MovieClip } from '../../swf/instance/MovieClip';

type FrameScript = (this: any) => void;

function stop(this: MovieClip): void {
  this.stop();
}

const playFrom = (target: string): FrameScript => {
  const frame = /^\d+$/.test(target) ? Number(target) : target;
  return function (this: MovieClip): void {
    this.gotoAndPlay(frame);
  };
};

/** Scripts that the contract calls by name. */
const named: Record<string, FrameScript> = {
  /** On phones a finger scrolls the field, not the pointer's place. */
  showScrollHint(this: MovieClip & { tutorial_text_: { text: string } }): void {
    this.stop();
    if (Capabilities.isMobile)
      this.tutorial_text_.text = 'Click the left or right of the battlefield to move the camera.';
  },

  /** The mark of a chosen soldier is one half, and its back is that half upside down. */
  flipBack(this: MovieClip): void {
    this.getChildAt(0)!.scaleY = -1;
  },
};

/** Reads the scripts of a row, "60>standby 1-6. 10:showScrollHint": frame → what happens there. */
export function readScripts(scripts = ''): Map<int, FrameScript> {
  const found = new Map<int, FrameScript>();
  for (const [, first, last = first, way, target] of scripts.matchAll(/(\d+)(?:-(\d+))?([.>:])(\w*)/g)) {
    const script = way === '.' ? stop : way === '>' ? playFrom(target!) : named[target!]!;
    for (let frame = Number(first); frame <= Number(last); frame++) found.set(frame, script);
  }
  return found;
}
