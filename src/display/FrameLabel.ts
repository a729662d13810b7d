import { EventDispatcher } from '../events/EventDispatcher';
import { as3 } from '../kernel/class';
import { sends } from '../kernel/metaTags';

/** A name for a frame, which is counted from 1. */
export class FrameLabel extends EventDispatcher {
  static {
    as3(this, 'flash.display::FrameLabel', { final: true, meta: [sends('frameLabel', 'Event')] });
  }

  private readonly _name: string;
  private readonly _frame: int;

  constructor(name: string, frame: int) {
    super();
    this._name = name;
    this._frame = frame;
  }

  get name(): string {
    return this._name;
  }

  get frame(): int {
    return this._frame;
  }

  override toString(): string {
    return '[object FrameLabel]';
  }
}
