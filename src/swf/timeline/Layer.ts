/*
 * Keeps the strips of one depth in frame order, together with a lookup from each covered frame to
 * the index of its strip. Appending fills both, and a query for a region cuts its slice of the
 * list by that lookup. Strips must therefore be appended from the lowest frame up, without
 * overlap.
 */
import { as3 } from '../../kernel/class';
import { LayerStrip } from './LayerStrip';

/** What happens at one depth over all frames, as authoring tools show it. */
export class Layer {
  static {
    as3(this, 'flash.__native.format.swf.timeline::Layer');
  }

  /** Frame → its strip. */
  readonly frameStripMap: uint[] = [];
  readonly strips: LayerStrip[] = [];

  constructor(
    public depth: uint,
    public frameCount: uint,
  ) {}

  /** Frames that are left out before it become a strip without anything. */
  appendStrip(type: uint, startFrame: uint, endFrame: uint): void {
    // A type that was never set leaves no strip behind.
    if (type === LayerStrip.TYPE_EMPTY) return;
    const free = this.strips.length ? this.strips[this.strips.length - 1]!.endFrameIndex + 1 : 0;
    // With strips up to frame 4 and a start of 8, the spacer covers 5 to 7.
    if (free < startFrame) this.append(LayerStrip.TYPE_SPACER, free, startFrame - 1);
    this.append(type, startFrame, endFrame);
  }

  private append(type: uint, startFrame: uint, endFrame: uint): void {
    // Read before the push, the length is the index that the new strip gets.
    for (let frame = startFrame; frame <= endFrame; frame++) this.frameStripMap[frame] = this.strips.length;
    this.strips.push(new LayerStrip(type, startFrame, endFrame));
  }

  getStripsForFrameRegion(startFrame: uint, endFrame: uint): LayerStrip[] {
    const { frameStripMap, strips } = this;
    if (startFrame >= frameStripMap.length || endFrame < startFrame) return [];
    // A region that runs past the last mapped frame ends with the last strip.
    return strips.slice(frameStripMap[startFrame], (frameStripMap[endFrame] ?? strips.length - 1) + 1);
  }

  toString(indent: uint = 0): string {
    const { depth, frameCount, strips } = this;
    const list = strips.map((strip, i) => `\n${' '.repeat(indent + 4)}[${i}] ${strip}`).join('');
    return `Depth: ${depth}, Frames: ${frameCount}${list && `\n${' '.repeat(indent + 2)}Strips:${list}`}`;
  }
}
