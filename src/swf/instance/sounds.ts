import type { DisplayObject } from '../../display/DisplayObject';
import type { SWFSoundInfo } from '../data/sounds';
import { TagDefineSound } from '../tags/soundTags';

/** Starts or stops a sound for the object. */
export function playSound(object: DisplayObject, sound: object | null, info: SWFSoundInfo): void {
  if (sound instanceof TagDefineSound) object.__getSoundEngine().process(sound, info);
}
