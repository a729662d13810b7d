import { as3 } from '../kernel/class';

/** Volume and pan. The other four are only kept: no sound goes from one side to the other. */
export class SoundTransform {
  static {
    as3(this, 'flash.media::SoundTransform', { final: true });
  }

  /** @internal */
  _volume: number;
  /** @internal */
  _pan: number;
  private _leftToLeft: number = 1;
  private _leftToRight: number = 0;
  private _rightToRight: number = 1;
  private _rightToLeft: number = 0;

  constructor(vol: number = 1, panning: number = 0) {
    this._volume = Number(vol);
    this._pan = Number(panning);
  }

  get volume(): number {
    return this._volume;
  }
  set volume(value: number) {
    this._volume = Number(value);
  }

  get pan(): number {
    return this._pan;
  }
  set pan(value: number) {
    this._pan = Number(value);
  }

  get leftToLeft(): number {
    return this._leftToLeft;
  }
  set leftToLeft(value: number) {
    this._leftToLeft = Number(value);
  }

  get leftToRight(): number {
    return this._leftToRight;
  }
  set leftToRight(value: number) {
    this._leftToRight = Number(value);
  }

  get rightToRight(): number {
    return this._rightToRight;
  }
  set rightToRight(value: number) {
    this._rightToRight = Number(value);
  }

  get rightToLeft(): number {
    return this._rightToLeft;
  }
  set rightToLeft(value: number) {
    this._rightToLeft = Number(value);
  }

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
