/** The land at dusk, from the sky to the briars in front. Layers that pass by are 700 pixels wide and stand twice in a row. */
import { Random } from '../../src/core/utils/Random';
import type { Character } from '../../src/swf/author/Character';
import type { Movie } from '../../src/swf/author/Movie';
import type { Outline } from '../../src/swf/author/Outline';
import { linear, radial, type Paint } from '../../src/swf/author/styles';

/**
 * Repeating layers are tiled at this step and the hills take it as the period of their waves, so
 * both rest on one number. Loops below that stop at 680 or 690 have the width written out and must
 * change with it.
 */
export const WIDTH = 700;
export const HEIGHT = 470;
/** Beyond the stage on each side there is this much of the sky and of the ground, for screens of any shape. */
const BEYOND = 1200;

/**
 * The strip under the briars and the meadow below it share this colour, so the two run into each
 * other without a line.
 */
const SOIL = 0x120f26;

const { PI, sin, cos } = Math;
/**
 * Each call takes a number from the one shared Random, so adding, dropping or reordering calls
 * changes whatever is drawn after them until the next seed.
 */
const between = (from: number, to: number): number => from + ((to - from) * Random.value(1000)) / 1000;

/** A line of hills of several waves that meet at the ends, filled down to `bottom`. */
function hills(
  pen: Outline,
  paint: Paint,
  top: number,
  bottom: number,
  waves: readonly (readonly [number, number, number])[],
  overlap = 1,
): Outline {
  // Each wave is a count, a size and a shift. Counts must be whole: with count 2 the angle at x =
  // 700 is 4 * PI further than at 0, which gives the same sine, so neighbouring tiles meet at one
  // height.
  const heightAt = (x: number): number =>
    waves.reduce((y, [count, size, shift]) => y - size * sin((2 * PI * count * x) / WIDTH + shift), top);
  // Tiles overlap, so that no gap shows between them. What lies above must reach further than what it covers.
  pen.fill(paint).moveTo(-overlap, bottom).lineTo(-overlap, heightAt(-overlap)).lineTo(0, heightAt(0));
  // Must divide WIDTH, or the last curve would end short of the right edge.
  const step = 10;
  for (let x = step; x <= WIDTH; x += step) {
    // The control point where the tangents of both ends meet keeps the line smooth.
    const [y0, y1] = [heightAt(x - step), heightAt(x)];
    // This control point also takes the curve through the true height halfway. With ends at 240
    // and 244 and 241 between them it is 2 * 241 - 242 = 240, and the middle of the curve is (240
    // + 2 * 240 + 244) / 4 = 241.
    pen.curveTo(x - step / 2, 2 * heightAt(x - step / 2) - (y0 + y1) / 2, x, y1);
  }
  // The waves repeat after WIDTH, so the height at `overlap` is also the height at WIDTH +
  // overlap.
  return pen
    .lineTo(WIDTH + overlap, heightAt(overlap))
    .lineTo(WIDTH + overlap, bottom)
    .fill(null);
}

/** A layer that is as wide as any screen, also when it has moved on by the width of the stage. */
const endless = (movie: Movie, draw: (pen: Outline) => unknown): Character => {
  // The four tiles span -700 to 2100. Moved left by 700 they span -1400 to 1400, which still
  // leaves a full tile on either side of the stage.
  const tile = movie.shape(draw);
  return movie.clip(clip => {
    for (const x of [-1, 0, 1, 2]) clip.place(tile, { x: x * WIDTH });
  });
};

/** Some of them are pale. Towards `bottom` they fade, if told so. */
const stars = (movie: Movie, bottom: number, count: number, seed: uint, fades: boolean): Character =>
  endless(movie, pen => {
    // Seeding within the layer gives the same stars on every build, whatever was drawn before.
    Random.seed(seed);
    for (let i = 0; i < count; i++) {
      // The height is drawn first because the fade depends on it. With `bottom` at 175, a star at
      // y 20 keeps 0.9 of its alpha and one at y 175 keeps 1 - 175 / 200 = 0.125.
      const y = between(2, bottom);
      pen
        .fill([0xfff4dc, between(0.25, 0.95) * (fades ? 1 - y / (bottom + 25) : 1)])
        .circle(between(2, WIDTH - 2), y, between(0.5, 1.4));
    }
  });

export function sky(movie: Movie): Character {
  const colors = [0x171c42, 0x34356e, 0x76528a, 0xc9707f, 0xf2a97c, 0xfbd79a];
  // It has the first colour of the gradient and ends at y = 1, one pixel into it, so no seam shows
  // at the top of the stage.
  const heights = movie.shape(pen => pen.fill(colors[0]!).rect(-BEYOND, -BEYOND, WIDTH + 2 * BEYOND, BEYOND + 1));
  const dusk = endless(movie, pen =>
    pen.fill(linear(colors, [0, 0], [0, 305], { places: [0, 0.25, 0.52, 0.74, 0.9, 1] })).rect(-1, 0, WIDTH + 2, 310),
  );
  const low = stars(movie, 175, 62, 5, true);
  // Fills a tile 300 high, the distance between the rows in which it is placed above the stage.
  // Each row is also moved 190 sideways, so that the same stars don't stand in columns.
  const high = stars(movie, 300, 100, 8, false);
  return movie.clip(clip => {
    clip.place(heights);
    clip.place(dusk);
    clip.place(low);
    // Only upright screens show them.
    for (let row = 1; row <= 4; row++) clip.place(high, { x: row * 190, y: -row * 300 });
  });
}

/** What upright screens show below the path: a dark meadow, whose tufts grow towards the front. */
export function meadow(movie: Movie): Character {
  const soil = movie.shape(pen => pen.fill(SOIL).rect(-BEYOND, HEIGHT, WIDTH + 2 * BEYOND, BEYOND));
  const tuft = movie.shape(pen => {
    // Root, height and bend of each blade: the first stands on y 1 from x -11 to -7 and has its
    // tip at (-20, -13). Each blade has a fill of its own, because two of them overlap at the
    // root.
    for (const [x, tall, bend] of [
      [-11, 13, -9],
      [-7, 22, -7],
      [-3, 29, -2],
      [1, 24, 5],
      [5, 17, 9],
      [8, 9, 8],
    ] as const)
      pen
        .fill(linear([0x37305f, SOIL], [0, -28], [0, 2]))
        .moveTo(x, 1)
        .curveTo(x + bend / 5, -tall / 2, x + bend, -tall)
        .curveTo(x + bend / 3 + 2, -tall / 2, x + 4, 1);
  });
  const tufts = movie.clip(clip => {
    Random.seed(71);
    // Rows grow towards the viewer. They start at y 510, 536 and about 566, since each gap is 26
    // times the scale of the row before it. Later rows are placed over earlier ones, and their
    // tufts are larger and further apart.
    for (let y = HEIGHT + 40, scale = 1; y < 1000; y += 26 * scale, scale *= 1.16)
      for (let x = between(0, 60); x < WIDTH; x += scale * between(50, 150))
        clip.place(tuft, { x, y: y + scale * between(-9, 9), scale });
  });
  return movie.clip(clip => {
    clip.place(soil);
    // Screens that show the meadow are no wider than the stage.
    for (const x of [0, WIDTH]) clip.place(tufts, { x });
  });
}

/**
 * The glow is at full strength out to 0.3 * 130 = 39 pixels, about the radius of the moon that is
 * placed over it, and reaches zero at 130, so the circle has no visible edge.
 */
export const halo = (movie: Movie): Character =>
  movie.shape(pen =>
    pen
      .fill(
        radial(
          [
            [0xffeccb, 0.5],
            [0xffd9b0, 0.16],
            [0xffd0a8, 0],
          ],
          [0, 0],
          130,
          { places: [0.3, 0.55, 1] },
        ),
      )
      .circle(0, 0, 130),
  );

/**
 * Drawn around its own origin, so that placing it sets its middle. It is half transparent at most,
 * and the sky tints it.
 */
export const cloud = (movie: Movie): Character =>
  movie.shape(pen =>
    pen
      .fill(
        linear(
          [
            [0xffd2b0, 0.5],
            [0xb8698c, 0.28],
          ],
          [0, -16],
          [0, 12],
        ),
      )
      .blob(
        [-84, 8],
        [-60, -6],
        [-38, -3],
        [-22, -20],
        [6, -17],
        [22, -8],
        [46, -13],
        [66, 0],
        [92, 6],
        [40, 12],
        [-30, 12],
      ),
  );

export const mountains = (movie: Movie): Character =>
  endless(movie, pen => {
    // The far ridge strays at most 17 + 9 + 4 + 1.6 = 31.6 from y 246, so the highest peak stays
    // below the start of the gradient at 205.
    hills(pen, linear([0x8d5f8e, 0xe39a86], [0, 205], [0, 300]), 246, 330, [
      [2, 17, 0.6],
      [5, 9, 2.2],
      [11, 4, 1],
      [23, 1.6, 0.4],
    ]);
    // Drawn second, so it lies in front. Its crest is never lower than 276 + 18 = 294, which hides
    // the bottom edge of the far range at 330.
    hills(
      pen,
      linear([0x5d4a80, 0xa86f8b], [0, 250], [0, 320]),
      276,
      400,
      [
        [3, 11, 4.4],
        [7, 5, 1],
        [17, 2, 3],
      ],
      3,
    );
  });

/** The water between two shores. */
const shore = (pen: Outline): Outline =>
  pen
    .moveTo(150, 318)
    .curveTo(300, 301, 470, 304)
    .curveTo(620, 305, 690, 316)
    .curveTo(640, 342, 470, 346)
    .curveTo(260, 350, 150, 318);

/**
 * The parts come back separately because the ripples drift across the shore: the caller has to lay
 * them over the water within the mask.
 */
export function lake(movie: Movie): { water: Character; ripples: Character; mask: Character } {
  const water = movie.shape(pen => shore(pen.fill(linear([0xf9c78f, 0xc77b88, 0x5d4a80], [0, 303], [0, 348]))));
  // Same outline as the water, so the ripples end exactly at the shore. Only its form counts, not
  // its colour.
  const mask = movie.shape(pen => shore(pen.fill(0)));
  const streaks = movie.shape(pen => {
    Random.seed(23);
    for (let i = 0; i < 46; i++) {
      const y = between(304, 346);
      // Streaks get longer towards the near shore: the factor is 0.48 at y 304 and 1.32 at y 346.
      const width = between(10, 34) * (0.4 + (y - 300) / 50);
      const x = between(0, 640);
      pen
        .fill([0xffe9c4, between(0.18, 0.6)])
        .blob([x, y], [x + width / 2, y - 0.9], [x + width, y], [x + width / 2, y + 0.9]);
    }
    // The moon in the water
    for (let i = 0; i < 9; i++) {
      const width = 34 - i * 2.4 + 8 * sin(i * 2.1);
      // 548 is also where the scene places the moon, so both must move together. The bars get
      // fainter and on the whole narrower towards the viewer.
      pen.fill([0xfff4dc, 0.75 - i * 0.05]).ellipse(548 - width / 2 + 4 * sin(i * 1.7), 305 + i * 4.4, width, 2.2);
    }
  });
  const ripples = movie.clip(clip => {
    const far = clip.place(streaks);
    const near = clip.place(streaks, { x: 30, y: 1, alpha: 0.6 });
    // Each sine runs through whole periods in 84 frames, so the last frame leads into the first
    // without a jump. The two copies sway against each other, which makes the streaks glitter.
    for (let i = 0; i < 84; i++) {
      const angle = (2 * PI * i) / 84;
      far.change({ x: 9 * sin(angle), y: 0.8 * cos(2 * angle) });
      near.change({ x: 6 - 13 * sin(angle + 0.8), y: 1 - 0.9 * sin(2 * angle), alpha: 0.45 + 0.25 * cos(angle) });
      clip.frame();
    }
  });
  return { water, ripples, mask };
}

/** Its parts overlap: each has a fill of its own, since what lies twice within one fill is left out. */
function fir(pen: Outline, paint: Paint, x: number, y: number, height: number): void {
  const width = height * 0.34;
  pen.fill(paint).rect(x - height / 40, y - height * 0.2, height / 20, height * 0.24);
  // Each tier starts lower, is wider and covers the one above. A fir 100 high has its top tier
  // from y - 100 to y - 71, reaching 7 to each side, and its lowest from y - 43 to y - 14,
  // reaching 17.
  for (let tier = 0; tier < 4; tier++) {
    const top = y - height + tier * height * 0.19;
    const half = (width / 2) * (0.42 + tier * 0.2);
    pen
      .fill(paint)
      .moveTo(x, top)
      .curveTo(x + half * 0.3, top + height * 0.2, x + half, top + height * 0.29)
      .curveTo(x, top + height * 0.24, x - half, top + height * 0.29)
      .curveTo(x - half * 0.3, top + height * 0.2, x, top);
  }
}

export const woods = (movie: Movie): Character =>
  endless(movie, pen => {
    Random.seed(31);
    // Hill and firs share one gradient over the same heights, so the trunks melt into the ground.
    const paint = linear([0x46406f, 0x2c2a52], [0, 250], [0, 375]);
    hills(pen, paint, 345, 400, [
      [2, 6, 1],
      [5, 3, 2],
    ]);
    // A fir reaches about 18 to each side at most, so between 24 and 680 none crosses the edge of
    // the tile.
    for (let x = 24; x < 680; x += between(17, 62)) fir(pen, paint, x, 350, between(46, 104));
  });

/** A bent shoot with thorns on both sides. */
function briar(pen: Outline, paint: Paint, x: number, y: number, reach: number, height: number, width: number): void {
  // A parabola that leaves y at t = 0, is `height` above it at t = 0.5 and is back at t = 1. A
  // negative reach bends it to the left.
  const at = (t: number): readonly [number, number] => [x + reach * t, y - height * 4 * t * (1 - t)];
  const points = 14;
  const side = (t: number, offset: number): readonly [number, number] => {
    const [px, py] = at(t);
    // The direction of the shoot at t is (reach, slope), and the offset goes at right angles to
    // it. `reach` must not be 0, since the length would then be 0 at the top of the arc.
    const slope = -height * 4 * (1 - 2 * t);
    const length = Math.sqrt(reach * reach + slope * slope);
    return [px - (slope / length) * offset, py + (reach / length) * offset];
  };
  // Half the thickness. It tapers: for a width of 6 from 3.45 at the root to 1.05 at the tip.
  const thick = (t: number): number => (width / 2) * (1.15 - t * 0.8);
  pen.fill(paint).moveTo(...side(0, thick(0)));
  // The outline runs out along one side and returns along the other.
  for (let i = 1; i <= points; i++) pen.lineTo(...side(i / points, thick(i / points)));
  for (let i = points; i >= 0; i--) pen.lineTo(...side(i / points, -thick(i / points)));
  // Thorns change sides from point to point and leave out both ends. Each starts inside the shoot,
  // at 0.6 of its half thickness, so no gap shows, and has its own fill because it overlaps the
  // shoot.
  for (let i = 1; i < points; i++) {
    const t = i / points;
    const sign = i % 2 ? 1 : -1;
    pen
      .fill(paint)
      .moveTo(...side(t - 0.022, sign * thick(t) * 0.6))
      .lineTo(...side(t - 0.012, sign * (thick(t) + width * 1.1)))
      .lineTo(...side(t + 0.022, sign * thick(t) * 0.6));
  }
}

export const path = (movie: Movie): Character =>
  endless(movie, pen => {
    Random.seed(47);
    hills(pen, linear([0x3a3160, 0x1d1936], [0, 368], [0, 470]), 378, 480, [
      [3, 2.5, 0],
      [8, 1.2, 1],
    ]);
    pen.fill(linear([0x6a4a66, 0x4a3558], [0, 398], [0, 428]));
    pen.rect(-3, 400, WIDTH + 6, 24);
    for (let i = 0; i < 60; i++) {
      const [x, y] = [between(8, 680), between(402, 421)];
      pen.fill([Random.value(2) ? 0x8c6274 : 0x3d2c4b, 0.8]).ellipse(x, y, between(3, 11), between(1.4, 3));
    }
    // Blades are rooted half a pixel below the top edge of the path. With bends from -6 to 7 they
    // stay within the tile.
    for (let x = 6; x < 690; x += between(5, 13)) {
      const tall = between(7, 20);
      const bend = between(-6, 7);
      pen
        .fill(Random.value(3) ? 0x2e2850 : 0x4c4273)
        .moveTo(x, 400.5)
        .curveTo(x + 1, 400.5 - tall / 2, x + bend, 400.5 - tall)
        .curveTo(x + 3, 400.5 - tall / 2, x + 4, 400.5);
    }
  });

export const briars = (movie: Movie): Character =>
  endless(movie, pen => {
    Random.seed(61);
    const paint = SOIL;
    // Reaches 5 pixels below the stage, where the meadow covers it. The shoots start and end at y
    // 462, inside this strip, which hides their cut ends.
    pen.fill(paint).rect(-1, 455, WIDTH + 2, 20);
    for (const [x, reach, height, width] of [
      [-6, 150, 52, 6],
      [70, 120, 30, 4],
      [180, -90, 36, 4.5],
      [300, 170, 44, 5.5],
      [390, -110, 24, 3.5],
      [470, 190, 58, 6.5],
      [690, -120, 34, 4.5],
    ] as const)
      briar(pen, paint, x, 462, reach, height, width);
    for (let x = 8; x < 690; x += between(9, 26)) {
      const tall = between(8, 26);
      pen
        .fill(paint)
        .moveTo(x, 458)
        .curveTo(x + 2, 458 - tall / 2, x + between(-9, 9), 458 - tall)
        .curveTo(x + 5, 458 - tall / 2, x + 6, 458);
    }
  });

/** A point of light that wanders and goes out, and comes again. */
export function firefly(movie: Movie): Character {
  const spark = movie.shape(pen =>
    pen.fill(radial([0xfff7c2, [0xf6e27a, 0.5], [0xf6e27a, 0]], [0, 0], 7, { places: [0, 0.25, 1] })).circle(0, 0, 7),
  );
  return movie.clip(clip => {
    const light = clip.place(spark);
    // Within the 126 frames the light comes on three times, for 21 frames each, and between them
    // it stays at an alpha of 0.08. Whole periods make the path close.
    for (let i = 0; i < 126; i++) {
      const angle = (2 * PI * i) / 126;
      light.change({
        x: 26 * sin(angle) + 7 * sin(3 * angle),
        y: 11 * sin(2 * angle),
        alpha: 0.08 + 0.92 * Math.max(0, sin(3 * angle)),
      });
      clip.frame();
    }
  });
}
