/*
 * Checks that movies survive being read and written again byte for byte, and that input which
 * cannot be written throws instead of leaving a hole. The round trips compare whole files from the
 * sample movie; the failure table builds a small movie for each row and compares messages.
 */
import { beforeAll, describe, expect, test } from 'vitest';
import { codecReady } from '../../kernel/codec/start';
import { load, publish, sampleMovie } from '../testing/fixtures';
import { Movie } from './Movie';
import { linear } from './styles';

// Compression needs the codec module, and `Movie.publish` compresses unless told otherwise.
beforeAll(codecReady);

describe('a movie with one of everything', () => {
  test('is written again as it was read, also after all its outlines were read', () => {
    const bytes = sampleMovie();
    const movie = load(bytes);
    expect(publish(movie)).toEqual(bytes);
    movie.toString();
    expect(publish(movie)).toEqual(bytes);
  });

  test('has the same bytes whenever it is made, and compressed the same content', () => {
    expect(sampleMovie()).toEqual(sampleMovie());
    const compressed = load(sampleMovie(true));
    // With the flag cleared, the comparison is of content, not of packed bytes.
    compressed.compressed = false;
    expect(publish(compressed)).toEqual(sampleMovie());
  });
});

/**
 * A fresh movie for each row starts numbering at 1, hence "DefineShape4 1"; its edge is 4000 × 20
 * = 80000 twips.
 */
const make = (): Movie => new Movie({ width: 10, height: 10, frameRate: 21 });
test.each<[string, (movie: Movie) => unknown, string]>([
  [
    'too long an edge',
    movie => movie.clip(clip => clip.place(movie.shape(pen => pen.line(1).lineTo(4000, 0)))),
    'DefineShape4 1: An edge of 80000 twips is too long',
  ],
  [
    'an unset number',
    movie =>
      movie.stage.place(
        movie.clip(() => {}),
        { x: NaN },
      ),
    'PlaceObject2: NaN does not fit',
  ],
  [
    'one colour',
    movie => movie.shape(pen => pen.fill(linear([0], [0, 0], [1, 1]))),
    'A gradient has 2 to 15 colours, not 1',
  ],
  [
    'unlike morph sides',
    movie =>
      movie.morph(
        p => p.rect(0, 0, 1, 1),
        p => p.lineTo(1, 1),
      ),
    'has 4 edges, its end 1',
  ],
  ['an empty mask', movie => movie.stage.mask({ id: 1 }, {}, () => {}), 'nothing to mask'],
])('%s fails loudly', (_, build, message) => {
  // Some rows throw while building, others only when tags are written, so both steps belong
  // inside; `toThrow` accepts part of a message.
  expect(() => {
    const movie = make();
    build(movie);
    movie.publish();
  }).toThrow(message);
});
