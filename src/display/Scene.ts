import { as3 } from '../kernel/class';
import { tag } from '../kernel/metaTags';
import { int, is } from '../kernel/types';
import type { FrameLabel } from './FrameLabel';

/** A named stretch of a timeline. What is not of the right type is left out. */
export class Scene {
  static {
    const internal = [tag('internal', {})];
    as3(this, 'flash.display::Scene', { memberMeta: { _labels: internal, _name: internal, _numFrames: internal } });
  }

  private _labels: readonly FrameLabel[];
  private _name: string | null;
  private _numFrames: int | undefined;

  constructor(...[labels, name, numFrames]: unknown[]) {
    this._labels = Array.isArray(labels) ? (labels as FrameLabel[]) : [];
    this._name = typeof name === 'string' ? name : null;
    this._numFrames = is(numFrames, int) ? numFrames : undefined;
  }

  get labels(): FrameLabel[] {
    return [...this._labels];
  }

  get name(): string | null {
    return this._name;
  }

  get numFrames(): int | undefined {
    return this._numFrames;
  }

  toString(): string {
    return '[object Scene]';
  }
}
