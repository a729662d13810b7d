import { heroes, type HeroId } from '../../../src/game/tables/heroes';
import type { Character } from '../../../src/swf/author/Character';
import { Sheet } from '../../drawing/svg';
import type { GameMovie } from '../GameMovie';
import type { Look } from '../screens/arrange';
import { between, breathe, goRound, round, wave, type Round } from './motion';

const sheet = new Sheet('art/game/scenes/results.svg');

export const paperLantern = (movie: GameMovie): Character => sheet.draw(movie, 'paper-lantern');

const GROUND = 322;
const RISE = 260;

/** A paper lantern rises until the evening has it. `start` is the part of the way behind it at first. */
const rising = (x: number, [from, to]: readonly [number, number], scale: number, start: number): Round =>
  round(RISE, frame => {
    const way = (((frame - 1) / RISE + start) % 1) * RISE;
    return {
      x: x + 7 * scale * wave(frame, RISE / 4, start),
      y: from + ((to - from) * way) / RISE,
      scaleX: scale,
      scaleY: scale,
      alpha: Math.min(between(way, 0, 16), 1 - between(way, RISE - 40, RISE)),
    };
  });

/** One comes from behind the hero, the other one is on its way in the free sky above. */
const lanterns = (movie: GameMovie): Character =>
  movie.clip(clip => {
    for (const way of [rising(22, [GROUND, -94], 1.1, 0.4), rising(66, [16, -84], 0.75, 0.2)])
      clip.place(goRound(movie, movie.share(paperLantern), way));
  });

type Outcome = 'won' | 'lost';

const picture = (movie: GameMovie, hero: HeroId, outcome: Outcome): Character =>
  movie.clip(clip => {
    const isWon = outcome === 'won';
    if (isWon) clip.place(movie.share(lanterns));
    clip.place(sheet.draw(movie, `hero${hero}.${outcome}`));
    const people = sheet.draw(movie, `hero${hero}.${outcome}.people`);
    clip.place(
      goRound(movie, people, breathe(GROUND, isWon ? { period: 44, depth: 0.012 } : { period: 64, depth: 0.02 })),
    );
  });

/** Pictures of the end of a battle: first all heroes who won, then those who lost. */
export const resultPicture: Look = (movie): Character =>
  movie.clip(clip => {
    const pictures = (['won', 'lost'] as const).flatMap(outcome => heroes.map(({ id }) => picture(movie, id, outcome)));
    const shown = clip.place(pictures[0]!);
    for (const next of pictures.slice(1)) {
      clip.frame();
      shown.replace(next);
    }
  });
