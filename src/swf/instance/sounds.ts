import type { DisplayObject } from '../../display/DisplayObject';
import { definitionOf } from '../../kernel/class';
import type { SWFSoundInfo } from '../data/sounds';
import type { ITag } from '../tags/ITag';

interface SoundEngine {
  stopAll(): void;
  process(sound: ITag, info: SWFSoundInfo): void;
}

const SOUND = 14;

/** Starts or stops a sound for the object. Without a sound engine movies are silent. */
export function playSound(object: DisplayObject, sound: object | null, info: SWFSoundInfo): void {
  if ((sound as ITag | null)?.type !== SOUND || !definitionOf('flash.__native.format.swf.media::SWFSoundEngine'))
    return;
  (object.__getSoundEngine() as SoundEngine).process(sound as ITag, info);
}
