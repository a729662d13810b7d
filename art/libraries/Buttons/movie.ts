/** Two badges for menus, each about its middle: the maker's logo, and the way to more games. */
import { Movie } from '../../../src/swf/author/Movie';
import type { Outline } from '../../../src/swf/author/Outline';
import { linear } from '../../../src/swf/author/styles';
import { box, disc, plate, type Coat } from '../forms';
import { caption, wordmark } from '../logo';

/**
 * The face colours run from top to bottom, as plate makes a linear gradient of them.
 */
const night: Coat = { face: [0x573c7d, 0x2a1745], rim: 0xd9a441, mark: 0xfff4dc, shadow: [0x0d0618, 0.35] };
const gold: Coat = { face: [0xffdc8a, 0xdf8f35], rim: 0xfff1cd, mark: 0x40234c, shadow: [0x0d0618, 0.35] };

/**
 * The box ends at 19 rather than 21 because plate lays the shadow 2 lower: face and shadow
 * together reach from -21 to 21, about the middle.
 */
function logo(pen: Outline): void {
  plate(pen, box(-91.5, -21, 183, 40, 19), night, -21, 19);
  wordmark(pen, 0, -1, night.mark);
}

/** A gamepad over two words. */
function moreGames(pen: Outline): void {
  // Centred in the same way: the face ends at 49 and its shadow at 51.
  plate(pen, box(-51, -51, 102, 100, 22), gold, -51, 49);
  const body = linear([0x6d4b94, 0x35204f], [0, -36], [0, 8]);
  pen
    .fill(body)
    .blob([-12, -34], [-34, -36], [-44, 2], [-32, 14], [-14, -6], [14, -6], [32, 14], [44, 2], [34, -36], [12, -34]);
  // Both bars have their middle at (-23, -17.5), which mirrors the middle of the four buttons at
  // (23, -17.5).
  pen.fill(0xfff4dc).rect(-25.5, -25, 5, 15).fill(0xfff4dc).rect(-30.5, -20, 15, 5);
  for (const [x, y, color] of [
    [23, -24.5, 0xffd57f],
    [30, -17.5, 0xff8f7a],
    [16, -17.5, 0x9fe08f],
    [23, -10.5, 0x8fd0ff],
  ] as const)
    disc(x, y, 3.4)(pen.fill(color), 0);
  pen.fill(gold.mark);
  caption(pen, 'MORE', 0, 23, 15);
  caption(pen, 'GAMES', 0, 39, 15);
}

export default function make(): Movie {
  const movie = new Movie({ width: 1024, height: 768, frameRate: 24, documentClass: 'Buttons_fla.MainTimeline' });
  // The keys become the ends of the linked names, so renaming one changes what the symbol is
  // called.
  for (const [name, draw] of Object.entries({ Logo: logo, MoreGames: moreGames })) {
    const picture = movie.shape(draw);
    movie.link(
      `com.quillfenlab.${name}`,
      movie.clip(clip => clip.place(picture)),
    );
  }
  return movie;
}
