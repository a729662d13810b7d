import { ColorTransform } from '../../core/geom/ColorTransform';
import type { Character } from './Character';

const plain = new ColorTransform();
const night = new ColorTransform(0.7, 0.62, 0.92, 1, 14, 6, 34);
/** Takes back some of the colour that poison pours over the whole unit, so that faces can still be seen. */
const ill = new ColorTransform(0.6, 1, 0.6, 1, -50, 0, -70);

/** Both sides wear the same clothes. The foes' are in the dark. */
export function dress({ skin, type, _timer_poison }: Character): void {
  if (skin) skin.transform.colorTransform = _timer_poison ? ill : type === 'enemy' ? night : plain;
}
