import { addAccessors } from '../kernel/accessors';
import { as3, type Accessor } from '../kernel/class';

/** Volume and pan. The other four are only kept: no sound goes from one side to the other. */
export class SoundTransform {
  static {
    as3(this, 'flash.media::SoundTransform', { final: true });
    addAccessors(this);
  }

  /** @internal */
  _volume: number;
  /** @internal */
  _pan: number;
  protected _leftToLeft: number = 1;
  protected _leftToRight: number = 0;
  protected _rightToRight: number = 1;
  protected _rightToLeft: number = 0;

  constructor(vol: number = 1, panning: number = 0) {
    this._volume = Number(vol);
    this._pan = Number(panning);
  }

  declare volume: Accessor<number>;
  declare pan: Accessor<number>;
  declare leftToLeft: Accessor<number>;
  declare leftToRight: Accessor<number>;
  declare rightToRight: Accessor<number>;
  declare rightToLeft: Accessor<number>;

  toString(): string {
    return '[object SoundTransform]';
  }

  /** @internal */
  __identity(): this {
    return this.__setTo(1, 0);
  }

  /** @internal */
  __setTo(volume: number, pan: number): this {
    this._volume = volume;
    this._pan = pan;
    return this;
  }

  /** @internal Volume and pan only. */
  __copyFrom({ _volume, _pan }: SoundTransform): this {
    return this.__setTo(_volume, _pan);
  }

  /** @internal */
  __clone(): SoundTransform {
    return new SoundTransform(this._volume, this._pan);
  }
}
