/** How a blur weighs the pixels on a line around the one that it draws. */
export interface BlurKernel {
  /** The largest radius, in whole pixels, that it serves. */
  readonly to: int;
  /** How far it reaches, in radii. */
  readonly border: number;
  /** Most samples lie between two pixels, which must not be moved by parts of a pixel then. */
  readonly isPaired: boolean;
  /** GLSL that adds the weighted samples around `at` to `sum`, and their weights to `all`. */
  readonly code: string;
}

/** Up to this radius each sample is a pixel. Beyond, one reads two: it lies between them. */
const FINEST = 12;
/** Pictures are made smaller before they are blurred more than this. */
export const MOST_RADIUS = 64;
const RADII = [2, 4, 6, 8, FINEST, 16, 24, 32, 48, MOST_RADIUS];

/** `weight` tells in GLSL how much a sample counts: `t` is 0 in the middle and 1 where the kernel ends. */
function makeKernels(border: number, weight: string): readonly BlurKernel[] {
  const kernels = RADII.map(to => {
    const pixels = to > FINEST ? 2 : 1;
    const code = `
  sum *= ${(1 / pixels).toFixed(1)};
  all *= ${(1 / pixels).toFixed(1)};
  for (int i = 1; i <= ${Math.ceil((to * border) / pixels)}; i++) {
    float d = ${pixels === 1 ? 'float(i)' : '2.0 * float(i) - 0.5'};
    float t = min(d / reach, 1.0);
    float weight = ${weight};
    sum += (texel(at + d * along) + texel(at - d * along)) * weight;
    all += 2.0 * weight;
  }`;
    return { to, border, isPaired: pixels > 1, code };
  });
  // A radius up to 1 leaves everything as it is.
  return [{ to: 1, border: 1, isPaired: false, code: '' }, ...kernels];
}

/** Leaves the picture as it is, in any size. */
export const ENLARGE: BlurKernel = { to: 1, border: 1, isPaired: false, code: '\n  sum = nearest(at);' };

/**
 * For low quality. A tent spreads as far as the average over `radius` pixels that designers know as this quality, but without
 * its hard corners.
 */
const BLUR_SHADERS_LOW = makeKernels(0.75, '1.0 - t');

/** For the others: a bell, like that of two or three such averages. */
const BLUR_SHADERS_MEDIUM_HIGH = makeKernels(1.2, '(1.0 - t * t) * (1.0 - t * t)');

/** Beyond the last one its reach still grows with the radius. */
export function kernelFor(quality: int, radius: number): BlurKernel {
  const kernels = quality < 2 ? BLUR_SHADERS_LOW : BLUR_SHADERS_MEDIUM_HIGH;
  let i = 0;
  while (i < kernels.length - 1 && kernels[i]!.to < radius) i++;
  return kernels[i]!;
}
