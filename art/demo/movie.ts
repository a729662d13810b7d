/** A watchman on his round at dusk: what the page shows until the game has its own movie. */
import { Movie } from '../../src/swf/author/Movie';
import { linear, radial } from '../../src/swf/author/styles';
import * as land from './land';
import { moon } from './moon';
import { watchman } from './watchman';

/** Sends the watchman on. */
function button(movie: Movie) {
  // The inner disc lies over the outer one and leaves a rim of 3.5 pixels. Its separate fill keeps
  // the overlap from being left out.
  const disc = (rim: number, from: number, to: number) =>
    movie.shape(pen =>
      pen
        .fill(rim)
        .circle(0, 0, 25)
        .fill(linear([from, to], [0, -21], [0, 21]))
        .circle(0, 0, 21.5),
    );
  const arrows = (color: number) =>
    movie.shape(pen => {
      for (const x of [-9, 2])
        pen.fill(color).polygon([x, -9], [x + 4, -9], [x + 11, 0], [x + 4, 9], [x, 9], [x + 7, 0]);
    });
  // Clear out to 0.6 * 36 = 21.6, brightest at 25.2, just at the rim of the disc, and gone at 36,
  // so it glows around the button.
  const ring = movie.shape(pen =>
    pen
      .fill(
        radial(
          [
            [0xffd98c, 0],
            [0xffd98c, 0.7],
            [0xffd98c, 0],
          ],
          [0, 0],
          36,
          { places: [0.6, 0.7, 1] },
        ),
      )
      .circle(0, 0, 36),
  );
  const [cream, gold] = [arrows(0xfff0d2), arrows(0x4b2c33)];
  const up = disc(0xd79a45, 0x5e3f69, 0x35284f);
  const over = disc(0xffd07a, 0x85547a, 0x503a68);
  const down = disc(0xffe3a8, 0xf3b25c, 0xd7813f);
  // The hit area has a radius of 34 against 25 for the disc, so that a near miss still counts. Its
  // colour is never shown.
  return movie.button({
    up: [up, cream],
    over: [ring, over, cream],
    down: [
      [down, { scale: 0.93 }],
      [gold, { scale: 0.93 }],
    ],
    hit: movie.shape(pen => pen.fill(0).circle(0, 0, 34)),
  });
}

export default function make(): Movie {
  // Loops are counted in frames, so this rate sets their speed: the 42 frames of standing last two
  // seconds. The background is the topmost colour of the sky.
  const movie = new Movie({ width: land.WIDTH, height: land.HEIGHT, frameRate: 21, background: 0x171c42 });
  const picture = movie.bitmap(moon());
  // Within a shape it is smooth at any size.
  const disc = movie.shape(pen => pen.picture(picture));
  // Names and drawing functions are paired by position, so both lists must keep the same order.
  const [sky, halo, cloud, mountains] = [land.sky, land.halo, land.cloud, land.mountains].map(draw => draw(movie));
  const { water, ripples, mask } = land.lake(movie);
  const [woods, path, briars, meadow] = [land.woods, land.path, land.briars, land.meadow].map(draw => draw(movie));
  const firefly = land.firefly(movie);
  const figure = movie.link('Demo::Watchman', watchman(movie));
  const glow = movie.shape(pen =>
    pen
      .fill(
        radial(
          [
            [0xffc46e, 0.55],
            [0xff9d5c, 0.18],
            [0xff9d5c, 0],
          ],
          [0, 0],
          100,
          { places: [0, 0.45, 1] },
        ),
      )
      .circle(0, 0, 100),
  );
  const clouds = movie.clip(clip => {
    const drifting = [
      [90, 92, 1, 70],
      [330, 138, 0.75, 46],
      [610, 190, 1.1, 90],
      [-130, 168, 0.9, 60],
      [840, 104, 0.85, 50],
    ].map(([x, y, scale, way]) => ({ x: x!, way: way!, placed: clip.place(cloud!, { x, y, scale }) }));
    // All clouds swing in step: each is furthest right by its `way` at frame 105, back at 210 and
    // furthest left at 315. The round closes after 420 frames, or 20 seconds.
    for (let i = 0; i < 420; i++) {
      for (const { x, way, placed } of drifting) placed.change({ x: x + way * Math.sin((2 * Math.PI * i) / 420) });
      clip.frame();
    }
  });

  // Things are placed from back to front, so the order of these calls decides what covers what.
  const scene = movie.clip(clip => {
    clip.place(sky!);
    clip.place(halo!, { x: 548, y: 92 });
    // Shrinks the picture from 104 to 80 pixels and moves it by half of that, which centres it on
    // the halo.
    clip.place(disc, { x: 548 - 40, y: 92 - 40, scale: 80 / 104 });
    clip.place(clouds);
    clip.place(mountains!);
    clip.place(water);
    clip.mask(mask, {}, () => clip.place(ripples));
    clip.place(woods!, { name: 'woods' });
    clip.place(path!, { name: 'path' });
    // The round glow is flattened to lie on the path. It comes before the watchman, so he stands
    // in the light and not behind it.
    clip.place(glow, { x: 300, y: 412, scaleX: 1.5, scaleY: 0.3 });
    clip.place(figure, { name: 'watchman', x: 262, y: 412, scale: 1.15 });
    for (const [x, y, scale] of [
      [96, 372, 1],
      [430, 350, 0.8],
      [560, 392, 1.1],
    ])
      clip.place(firefly, { x, y, scale });
    clip.place(briars!, { name: 'briars' });
    // Comes after the briars to cover the lower end of their strip, and before the fireflies that
    // hover over it below the stage.
    clip.place(meadow!, { name: 'meadow' });
    for (const [x, y, scale] of [
      [170, 560, 1.3],
      [520, 640, 1.6],
      [300, 760, 1.9],
    ])
      clip.place(firefly, { x, y, scale });
    // On a small upright phone it is still as large as a thumb.
    clip.place(button(movie), { name: 'next', x: 642, y: 410, scale: 1.4 });
  });
  movie.link('Demo::Dusk', scene);
  return movie;
}
