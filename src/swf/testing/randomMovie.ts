/*
 * Builds a movie from random draws: first a few characters, then frame after frame of placing,
 * changing, masking, replacing and removing them on the main timeline. A map of the occupied
 * depths decides whether a draw may place something new or must act on what stands there. All
 * draws come from one shared generator, so their order is part of the result, and one more or less
 * alters whatever follows.
 */
import { ColorTransform } from '../../core/geom/ColorTransform';
import { Random } from '../../core/utils/Random';
import type { Character } from '../author/Character';
import { Movie } from '../author/Movie';
import type { Look } from '../author/placement';
import type { Placed } from '../author/Timeline';
import { HAS_CLIP_DEPTH, HAS_MATRIX, HAS_RATIO, type TagPlaceObject2 } from '../tags/TagPlaceObject';

const pick = <T>(items: readonly T[]): T => items[Random.value(items.length)]!;
/**
 * From 0 to 1 in hundredths, both ends included.
 */
const percent = (): number => Random.value(101) / 100;

/** A movie that does whatever timelines can do, in any order. The same seed gives the same one. */
export function randomMovie(seed: uint, frames: uint): Movie {
  // Must come before the first draw, or the movie would depend on what drew numbers earlier.
  Random.seed(seed);
  const movie = new Movie({ width: 96, height: 64, frameRate: 21 });
  const shapes = [0xcc3300, 0x3366cc, 0x339933].map((color, i) =>
    movie.shape(pen => (i === 1 ? pen.fill(color).circle(10, 10, 10) : pen.fill(color).rect(0, 0, 12 + 8 * i, 16))),
  );
  const morph = movie.morph(
    pen => pen.fill(0xffcc00).polygon([0, 0], [20, 0], [20, 20], [0, 20]),
    pen => pen.fill(0x9900cc).polygon([10, -5], [25, 10], [10, 25], [-5, 10]),
  );
  const clip = movie.clip(inner => {
    inner.place(shapes[0]!, { name: 'a' });
    inner.place(shapes[1]!, { x: 8, y: 5, alpha: 0.7 });
  });
  const characters: Character[] = [...shapes, morph, clip];

  const look = (character: Character): Look => ({
    ...(Random.value(3) ? { x: Random.value(80), y: Random.value(50) } : {}),
    ...(Random.value(4) ? {} : { rotation: Random.value(360), scale: 0.5 + percent() }),
    ...(Random.value(4) ? {} : { alpha: percent() }),
    ...(Random.value(6) ? {} : { color: new ColorTransform(percent(), percent(), 1, 1, Random.value(90)) }),
    ...(Random.value(6) ? {} : { visible: Random.value(3) > 0 }),
    ...(Random.value(6) ? {} : { blendMode: pick(['normal', 'add', 'screen', 'multiply']) }),
    ...(character === morph ? { ratio: pick([0, 0.25, 0.5, 1]) } : {}),
  });
  /** Depth → what stands there. */
  const placed = new Map<uint, { object: Placed; character: Character }>();
  const { stage } = movie;
  const place = (depth: uint, character = pick(characters)): void => {
    // The last two names are also found on plain objects by inheritance, so a lookup by name that
    // forgets this goes astray.
    const name = Random.value(2) ? undefined : pick(['hero', 'door', 'x', 'constructor', '__proto__']);
    placed.set(depth, { object: stage.place(character, { name, depth, ...look(character) }), character });
    // Relies on `place` having just appended its tag as the last one.
    const tag = stage.tags[stage.tags.length - 1] as TagPlaceObject2;
    // Other tools leave out what is as usual.
    if (Random.value(4) === 0) tag.flags1 &= ~(HAS_MATRIX | HAS_RATIO);
    if (Random.value(6)) return;
    tag.flags1 |= HAS_CLIP_DEPTH;
    // Masks one to three depths above its own: at depth 4 up to 5, 6 or 7.
    tag.clipDepth = depth + 1 + Random.value(3);
  };
  // A plain change stands here twice, so it comes up in two of five draws. The steps need an
  // occupied depth.
  const steps: ((depth: uint) => void)[] = [
    depth => placed.get(depth)!.object.change(look(placed.get(depth)!.character)),
    depth => placed.get(depth)!.object.change(look(placed.get(depth)!.character)),
    depth => {
      placed.get(depth)!.object.remove();
      placed.delete(depth);
    },
    // Gone and back within a frame, as the same character or as another one.
    depth => {
      // Read before `place` overwrites the entry. Passing undefined there makes the default draw
      // another character.
      const { object, character } = placed.get(depth)!;
      object.remove();
      place(depth, Random.value(2) ? character : undefined);
    },
    depth => {
      const character = pick(characters);
      placed.get(depth)!.object.replace(character);
      // Later looks depend on it: only the morph gets a ratio.
      placed.get(depth)!.character = character;
    },
  ];
  for (let frame = 0; frame < frames; frame++) {
    for (let changes = Random.value(5); changes > 0; changes--) {
      const depth = 1 + Random.value(8);
      if (placed.has(depth)) pick(steps)(depth);
      else place(depth);
    }
    if (Random.value(4) === 0) stage.label(`frame ${frame}`);
    stage.frame();
  }
  return movie;
}
