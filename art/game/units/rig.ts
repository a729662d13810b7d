/** Turns drawn parts and a rule for their places into the clip of a unit. */
import { Matrix } from '../../../src/core/geom/Matrix';
import { units } from '../../../src/game/symbols/contract';
import type { Character } from '../../../src/swf/author/Character';
import type { Look } from '../../../src/swf/author/placement';
import type { Placed, Timeline } from '../../../src/swf/author/Timeline';
import { radial } from '../../../src/swf/author/styles';
import { colors, placeBox } from '../boxes';
import type { GameMovie, Program } from '../GameMovie';
import { builds, hitFrameOf, type UnitName } from './build';

export type State = 'standby' | 'move' | 'attack' | 'hit' | 'fly' | 'freeze' | 'fall' | 'win' | 'dead';

/** Where a unit is in its life. Frames count from 0, the state's first one. */
export interface Moment {
  state: State;
  frame: int;
  /** Of the state, in frames. */
  length: int;
  /** The frame of an attack on which the blow lands, the shot leaves or the creature steps out. */
  hit: int;
}

/** Where a part is; with a look it can also shine through, or be a morph on its way. */
export type Place = Matrix | Look;

/** Of a part that isn't there. So small, it doesn't count for the unit's height, by which the game aims. */
export const gone: Look = { matrix: new Matrix(0, 0, 0, 0), visible: false };

export interface Figure<Part extends string = string> {
  /** From back to front. A part that is called like a child of the unit's symbol gets its name. */
  parts: Readonly<Record<Part, Character>>;
  /** How wide its shadow is, in the clip's units. */
  shadow: number;
  /** The places of all parts that can be seen, rounded to whole units. The shadow stays where it is unless it gets a place, too. */
  places(moment: Moment): Readonly<Partial<Record<Part | 'shadow', Place>>>;
}

/** The states of a unit, in order. */
function statesOf(name: UnitName): { state: State; first: int; length: int }[] {
  const { labels = {}, frames } = units[name];
  // Of the two names of the first frame, the second one counts.
  const starts = Object.entries(labels).filter(([label]) => label !== 'stand') as [State, int][];
  return starts.map(([state, first], i) => ({ state, first, length: (starts[i + 1]?.[1] ?? frames + 1) - first }));
}

/** Coarse numbers: they repeat, so the movie packs well. */
function rounded({ a, b, c, d, tx, ty }: Matrix): Matrix {
  const round = (n: number): number => Math.round(n * 128) / 128;
  return new Matrix(round(a), round(b), round(c), round(d), Math.round(tx), Math.round(ty));
}

export const toLook = (place: Place = {}): Look => {
  const look = place instanceof Matrix ? { matrix: place } : place;
  return look.matrix ? { ...look, matrix: rounded(look.matrix) } : look;
};

/** A part on its timeline, which is told only what changes. */
class PlacedPart {
  private readonly placed: Placed;
  private last: string;
  private isVisible: boolean;

  constructor(clip: Timeline, part: Character, name: string | undefined, place: Place | undefined) {
    const look = toLook(place);
    this.placed = clip.place(part, place ? { ...look, name } : { name, visible: false });
    this.last = JSON.stringify(look);
    this.isVisible = !!place;
  }

  move(place: Place | undefined): void {
    const look = toLook(place);
    const next = JSON.stringify(look);
    const isVisible = !!place;
    if (next !== this.last || isVisible !== this.isVisible)
      this.placed.change(isVisible === this.isVisible ? look : { ...look, visible: isVisible });
    this.last = next;
    this.isVisible = isVisible;
  }
}

/** A figure that stands about, again and again, with no ground and nothing to hit: for scenes. */
export const standing = (movie: GameMovie, figure: Figure, length: int): Character =>
  movie.clip(clip => {
    const placesAt = (frame: int): ReturnType<Figure['places']> =>
      figure.places({ state: 'standby', frame, length, hit: 0 });
    const start = placesAt(0);
    const placed = Object.entries(figure.parts).map(
      ([part, character]) => [part, new PlacedPart(clip, character, undefined, start[part])] as const,
    );
    for (let frame = 0; frame < length; frame++) {
      const now = placesAt(frame);
      for (const [part, its] of placed) its.move(now[part]);
      clip.frame();
    }
  });

/** A soft spot under the feet, 200 wide. */
const spot = (movie: GameMovie): Character =>
  movie.shape(pen => {
    const ink = [0.5, 0.35, 0].map(alpha => [colors.ink, alpha] as const);
    pen.fill(radial(ink, [0, 0], 100, { places: [0, 0.6, 1] })).circle(0, 0, 100);
  });

/** The clip of a unit, with its shadow, and above it all that is hit and looked for. */
export const unit =
  <Part extends string>(name: UnitName, draw: (movie: GameMovie) => Figure<Part>): Program =>
  movie =>
    movie.clipOf(name, clip => {
      const { scale, width, height, hit, range } = builds[name];
      const { children = {} } = units[name];
      const figure: Figure = draw(movie);
      const states = statesOf(name);
      const hitFrame = hitFrameOf(name);
      const placesAt = (frame: int): ReturnType<Figure['places']> => {
        const { state, first, length } = states.find(each => frame < each.first + each.length)!;
        return { shadow: {}, ...figure.places({ state, frame: frame - first, length, hit: hitFrame - first }) };
      };
      const start = placesAt(1);
      const shadow = movie.clip(ground =>
        ground.place(movie.share(spot), { y: 2, scaleX: figure.shadow / 200, scaleY: figure.shadow / 1300 }),
      );
      const parts = { shadow, ...figure.parts };
      const placed = Object.entries(parts).map(
        ([part, character]) =>
          [part, new PlacedPart(clip, character, part in children ? part : undefined, start[part])] as const,
      );
      // All as high as the body.
      for (const [box, [from, to]] of Object.entries({
        bodyBox: [-width / 2, width / 2],
        hitBox: hit,
        rangeBox: range,
      }))
        placeBox(movie, clip, box, [from! * scale, -height * scale, (to! - from!) * scale, height * scale]);
      return frame => {
        if (frame === 1) return;
        const places = placesAt(frame);
        for (const [part, its] of placed) its.move(places[part]);
      };
    });
