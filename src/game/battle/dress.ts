import { ColorTransform } from '../../core/geom/ColorTransform';
import type { MovieClip } from '../../display/MovieClip';
import type { Affected } from './effects';

/** How much of the colour that an effect pours over a whole unit its clothes and weapons take back: one still sees who it is. */
const KEPT = 0.7;

/** Both sides wear the same clothes. The foes' are in the dark. */
const night = new ColorTransform(0.7, 0.62, 0.92, 1, 14, 6, 34);

/** The colours of what a soldier wears and holds, while an effect has `poured` its own over him. */
export function dress({ skin, weapon, weapon2, type }: Affected, poured: ColorTransform): void {
  const kept = without(poured, KEPT);
  paint(weapon, kept);
  paint(weapon2, kept);
  if (type === 'enemy') kept.concat(night);
  paint(skin, kept);
}

/** What a part has to be coloured with to lose a share of what is poured over it with its parent. */
export function without(poured: ColorTransform, share: number = 1): ColorTransform {
  const factor = (multiplier: number): number => 1 + share * (1 / multiplier - 1);
  const { redMultiplier: red, greenMultiplier: green, blueMultiplier: blue } = poured;
  return new ColorTransform(
    factor(red),
    factor(green),
    factor(blue),
    1,
    (-share * poured.redOffset) / red,
    (-share * poured.greenOffset) / green,
    (-share * poured.blueOffset) / blue,
  );
}

/** The drawing within the part: the part itself would no longer follow the body's movements once code has coloured it. */
function paint(part: MovieClip | null, colors: ColorTransform): void {
  const drawing = part?.getChildAt(0);
  if (drawing) drawing.transform.colorTransform = colors;
}
