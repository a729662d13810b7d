import type { DisplayObject } from '../../display/DisplayObject';
import { definitionOf } from '../../kernel/class';
import type { SWFSoundInfo } from '../data/sounds';
import { TagDefineSound } from '../tags/soundTags';

interface SoundEngine {
  stopAll(): void;
  process(sound: TagDefineSound, info: SWFSoundInfo): void;
}

/** Starts or stops a sound for the object. Without a sound engine movies are silent. */
export function playSound(object: DisplayObject, sound: object | null, info: SWFSoundInfo): void {
  if (sound instanceof TagDefineSound && definitionOf('flash.__native.format.swf.media::SWFSoundEngine'))
    (object.__getSoundEngine() as SoundEngine).process(sound, info);
}
