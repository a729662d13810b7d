import { expect, test } from 'vitest';
import { Movie } from '../author/Movie';
import { play } from '../testing/play';

test('x', () => {
  const movie = new Movie({ width: 100, height: 100, frameRate: 21 });
  const dot = movie.shape(pen => pen.fill(0xff).circle(0, 0, 5));
  const walker = movie.clip(clip => {
    const leg = clip.place(dot, { name: 'leg' });
    clip.label('stand').frame(2).label('walk');
    for (const x of [1, 2, 3]) { leg.change({ x }); clip.frame(); }
  });
  movie.stage.place(walker, { name: 'walker', x: 10 });
  const { root, pass } = play(movie);
  const w = (root as any).walker;
  expect(w.leg.x).toBe(0);
  pass(3);
  expect([w.currentFrame, w.currentLabel, w.leg.x]).toEqual([4, 'walk', 2]);
});
