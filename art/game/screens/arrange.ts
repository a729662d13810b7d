/** Puts children where `layout.txt` has them. */
import type { Child, Children } from '../../../src/game/symbols/contract';
import type { Character } from '../../../src/swf/author/Character';
import type { FieldOptions } from '../../../src/swf/author/texts';
import type { Placed, Timeline } from '../../../src/swf/author/Timeline';
import { area } from '../boxes';
import type { GameMovie } from '../GameMovie';
import { button } from './buttons';
import { holderOf } from './holders';
import { placeOf, type Place } from './layout';

/** Draws a child in the size that it has; its own corner is at (0, 0). */
export type Look = (movie: GameMovie, place: Place, name: string) => Character;

/** What `layout.txt` says of a text. */
export function fieldOf(movie: GameMovie, { width, height, letters }: Place, name: string): FieldOptions {
  if (!letters) throw new Error(`layout.txt gives the text ${name} no letters.`);
  const { size, isWide, align, color } = letters;
  const isMultiline = height > size * 2.5;
  const font = isWide ? movie.wide : movie.sans;
  return { width, height, font, size, align, isMultiline, color, isHTML: true, wrapsWords: isMultiline };
}

/** A clip with its own picture, if it has one, and its children. Marks that are plain clips lie below the picture, as a glow. */
function clip(
  movie: GameMovie,
  children: Children,
  place: Place,
  name: string,
  looks: Readonly<Record<string, Look>>,
): Character {
  const { width, height, originX, originY } = place;
  if (name === 'areaclick') return area(movie, 0, 0, width, height);
  const isBelow = (child: string): boolean => child === 'select' && children[child] === 'clip';
  return movie.clip(timeline => {
    arrange(movie, timeline, children, place, { looks, only: isBelow });
    const picture = holderOf(name)?.(movie, place);
    if (picture) timeline.place(picture, { x: -originX, y: -originY });
    arrange(movie, timeline, children, place, { looks, only: child => !isBelow(child) });
  });
}

function draw(
  movie: GameMovie,
  child: Child,
  place: Place,
  name: string,
  looks: Readonly<Record<string, Look>>,
): Character {
  if (looks[name]) return looks[name](movie, place, name);
  if (child === 'button') return button(movie, place);
  if (child === 'text') return movie.textField(fieldOf(movie, place, name));
  return clip(movie, typeof child === 'string' ? {} : child, place, name, looks);
}

interface Options {
  /** Draw the children that look otherwise than their name tells. */
  looks?: Readonly<Record<string, Look>>;
  /** Places these alone: others may lie above a picture of the clip's own. */
  only?: (name: string) => boolean;
}

/** Places the children of a clip, the first in the layout at the back. */
export function arrange(
  movie: GameMovie,
  timeline: Timeline,
  children: Children,
  within: Place,
  { looks = {}, only = () => true }: Options = {},
): Record<string, Placed> {
  const missing = Object.keys(children).filter(name => !within.children.has(name));
  if (missing.length) throw new Error(`layout.txt has no place for ${missing.join(', ')}.`);
  const placed: Record<string, Placed> = {};
  for (const [name, place] of within.children) {
    const child = children[name];
    if (!child) throw new Error(`layout.txt has a place for ${name}, which the contract doesn't know.`);
    if (!only(name)) continue;
    const x = place.x - within.originX;
    const y = place.y - within.originY;
    if (typeof child === 'string' && child.startsWith('=')) {
      const symbol = child.slice(1) as Parameters<GameMovie['symbol']>[0];
      const own = placeOf(symbol);
      const scaleX = place.width / own.width;
      const scaleY = place.height / own.height;
      placed[name] = timeline.place(movie.symbol(symbol), {
        name,
        x: x + own.originX * scaleX,
        y: y + own.originY * scaleY,
        ...(scaleX === 1 && scaleY === 1 ? {} : { scaleX, scaleY }),
      });
    } else
      placed[name] = timeline.place(draw(movie, child, place, name, looks), {
        name,
        x: x + place.originX,
        y: y + place.originY,
      });
  }
  return placed;
}
