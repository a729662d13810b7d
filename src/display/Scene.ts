import { as3 } from '../kernel/class';
import { int, is } from '../kernel/types';
import type { FrameLabel } from './FrameLabel';

/** A named stretch of a timeline. What is not of the right type is left out. */
export class Scene {
  static {
    as3(this, 'flash.display::Scene');
  }

  private readonly _labels: readonly FrameLabel[];
  private readonly _name: string | null;
  private readonly _numFrames: int | undefined;

  constructor(labels?: unknown, name?: unknown, numFrames?: unknown) {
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
