import { Event } from '../../events/Event';
import { IOErrorEvent } from '../../events/loading/IOErrorEvent';
import { as3 } from '../../kernel/class';
import { Sound as PublicSound } from '../../media/Sound';
import { listenOnce } from '../listenOnce';
import type { SWF } from '../SWF';
import { TagDefineSound } from '../tags/soundTags';
import { becomeSymbol } from './birth';

/** A sound of a movie. It is decoded once, for all its objects. Classes that are linked to it extend this one. */
export class Sound extends PublicSound {
  static {
    as3(this, 'flash.__native.format.swf.instance::Sound', {
      fields: { __tag: null, __data: null, __constructed: 0 },
    });
  }

  declare __tag: TagDefineSound | null;
  /** The movie. */
  declare __data: SWF | null;
  declare __constructed: int;

  constructor(...values: unknown[]) {
    super();
    becomeSymbol(this, new.target, values);
  }

  /** @internal */
  presetTag(definition: unknown): void {
    if (definition instanceof TagDefineSound) this.__tag ??= definition;
  }

  /** @internal */
  constructFromTag(...values: unknown[]): void {
    if (this.__constructed) return;
    this.presetTag(values.find(value => value instanceof TagDefineSound));
    const shared = this.__tag?.getInstance() as PublicSound | null | undefined;
    if (!shared) return;
    this.__data = this.__tag!.root ?? null;
    this.__constructed = 1;
    if (shared._bufferReady) return this.__adopt(shared);
    this._invalid = 0;
    listenOnce(shared, [Event.COMPLETE, IOErrorEvent.IO_ERROR], () => this.__adopt(shared));
  }

  private __adopt({ _buffer }: PublicSound): void {
    this.__fromAudioBuffer(_buffer);
    // A damaged sound is silent, and the game that plays it goes on.
    this._invalid = 0;
  }
}
