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

/** First those who won, then those who lost. */
const picture = (movie: GameMovie, nth: int): Character =>
  movie.clip(clip => {
    const isWon = nth <= 3;
    if (isWon) clip.place(movie.share(lanterns));
    clip.place(sheet.draw(movie, `result_pic.${nth}`));
    const people = sheet.draw(movie, `result_pic.${nth}.people`);
    clip.place(
      goRound(movie, people, breathe(GROUND, isWon ? { period: 44, depth: 0.012 } : { period: 64, depth: 0.02 })),
    );
  });

/** Six pictures of the end of a battle: three heroes who won, three who lost. */
export const resultPicture: Look = (movie): Character =>
  movie.clip(clip => {
    const shown = clip.place(picture(movie, 1));
    for (let nth = 2; nth <= 6; nth++) {
      clip.frame();
      shown.replace(picture(movie, nth));
    }
  });
