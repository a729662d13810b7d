import { as3 } from '../../kernel/class';

/** What a stream is doing. */
export class AVPlayState {
  static {
    as3(this, 'flash.media::AVPlayState');
  }

  static readonly UNINITIALIZED: int = 0;
  static readonly READY: int = 1;
  static readonly BUFFERING: int = 2;
  static readonly PLAYING: int = 3;
  static readonly PAUSED: int = 4;
  static readonly EOF: int = 5;
  static readonly SUSPENDED: int = 6;
  static readonly TRICK_PLAY: int = 7;
  static readonly UNRECOVERABLE_ERROR: int = 8;

  private readonly _state: int;

  constructor(state: uint) {
    this._state = state | 0;
  }

  get state(): int {
    return this._state;
  }
}
