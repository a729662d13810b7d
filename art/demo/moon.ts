/** The moon as a picture: a lit sphere with seas and craters, point by point. */
import { Random } from '../../src/core/utils/Random';
import { encodeImage } from '../../src/kernel/codec/image';

/**
 * The scene scales the picture by 80 / 104 with the number written out, so a change here needs one
 * there.
 */
const SIZE = 104;

interface Spot {
  x: number;
  y: number;
  radius: number;
  depth: number;
}

export function moon(): Uint8Array<ArrayBuffer> {
  Random.seed(11);
  // The first seven spots are large seas, the others small craters.
  const spots: Spot[] = Array.from({ length: 34 }, (_, i) => ({
    x: Random.value(200) / 100 - 1,
    y: Random.value(200) / 100 - 1,
    radius: i < 7 ? 0.2 + Random.value(18) / 100 : 0.04 + Random.value(9) / 100,
    depth: i < 7 ? 0.17 : 0.1,
  }));
  const pixels = new Uint8Array(SIZE * SIZE * 4);
  for (let row = 0; row < SIZE; row++)
    for (let column = 0; column < SIZE; column++) {
      // Measured from the middle of the pixel. The divisor is 51, not 52, which leaves a margin of
      // one pixel for the soft edge.
      const x = (column + 0.5 - SIZE / 2) / (SIZE / 2 - 1);
      const y = (row + 0.5 - SIZE / 2) / (SIZE / 2 - 1);
      const distance = Math.sqrt(x * x + y * y);
      // The share of the pixel that the disc covers, about one half right on the rim.
      const alpha = Math.min(1, Math.max(0, ((1 - distance) * SIZE) / 2 + 0.5));
      const height = Math.sqrt(Math.max(0, 1 - distance * distance));
      let light = 0.8 + 0.24 * (0.35 * x - 0.45 * y + 0.8 * height);
      for (const spot of spots) {
        // Distance in radii of the spot. The full depth is reached within two thirds of the
        // radius, and only craters, known by their depth of 0.1, get a bright rim out to 1.25.
        const from = Math.sqrt((x - spot.x) ** 2 + (y - spot.y) ** 2) / spot.radius;
        if (from < 1) light -= spot.depth * Math.min(1, (1 - from) * 3);
        else if (from < 1.25 && spot.depth === 0.1) light += 0.05;
      }
      const at = (row * SIZE + column) * 4;
      [255, 240, 214].forEach((channel, i) => {
        pixels[at + i] = Math.round(Math.min(1, Math.max(0, light)) * channel * alpha);
      });
      pixels[at + 3] = Math.round(alpha * 255);
    }
  return encodeImage('PNG', pixels, SIZE, SIZE)!;
}
