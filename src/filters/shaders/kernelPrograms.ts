/** Programs made of the bodies of Pixel Bender kernels. */
import { GLSL100 } from '../../render2d/gl/glsl';
import { Programs } from '../Programs';

interface Definition {
  /** The name in the kernel, and what it stands for. */
  name: string;
  meaning: string;
}

/** Words of the kernels' language that GLSL lacks. A picture comes as its sampler and the place or size that goes with it. */
const vocabulary = `
#define float2 vec2
#define float3 vec3
#define float4 vec4
#define int2 ivec2
#define int3 ivec3
#define int4 ivec4
#define bool2 bvec2
#define bool3 bvec3
#define bool4 bvec4
#define float2x2 mat2
#define float3x3 mat3
#define float4x4 mat4
#define pixel1 float
#define pixel2 vec2
#define pixel3 vec3
#define pixel4 vec4
#define pixelSize() vec2(1.0)
#define pixelAspectRatio() 1.0`;

const define = (definitions: readonly Definition[]): string =>
  definitions.map(({ name, meaning }) => `#define ${name} ${meaning}\n`).join('');

/** All loops of a kernel together take this many steps for a pixel, and then end: a GPU that is busy for seconds is taken from the page. */
const MOST_STEPS = 4096;

/** Compilers write out each function where it is called, so a short text can keep them busy for hours. This many words take about a second. */
const MOST_WORDS = 20_000;
const definition = /(?=#\s*define\b|\b(?!if\b|for\b)\w+\s*\([^()]*\)\s*\{)/;

/** How many words the longest function or macro has once all others are written out in it. */
function countWords(text: string): number {
  const counts = new Map<string, number>();
  let most = 0;
  for (const part of text.split(definition)) {
    const words = part.match(/\w+/g) ?? [];
    const count = words.reduce((all, word) => all + (counts.get(word) ?? 1), 0);
    counts.set(words[words[0] === 'define' ? 1 : 0]!, count);
    most = Math.max(most, count);
  }
  return most;
}

/** Without what would keep a GPU busy for ever. Backslashes and `undef` could take back what `for` means. */
const tame = (body: string): string =>
  countWords(body) > MOST_WORDS
    ? '#error The functions of this kernel call each other too often'
    : body.replace(/\\|\bundef\b/g, '@');

/** The kernel's names come last, so that they mean nothing to the text before them. */
const close = (definitions: readonly Definition[], body: string): string => `
#undef read
#undef result
int loopSteps = 0;
bool isLoopingTooLong() {
  loopSteps++;
  return loopSteps > ${MOST_STEPS};
}
#define for(head) for (head) if (isLoopingTooLong()) break; else
${define(definitions)}${tame(body)}
`;

/** A filter's program, from its own uniforms on. `fc0` to `fc2` hold the sizes of the pictures' textures. */
export const writeFilter = (uniforms: string, definitions: readonly Definition[], body: string): string => `
uniform vec4 fc0;
uniform vec4 fc1;
uniform vec4 fc2;
${uniforms}${vocabulary}
vec2 outCoord() {
  return vUV * fc0.zw;
}
vec4 sampleNearest(sampler2D image, vec2 size, vec2 at) {
  return read(image, (floor(at) + 0.5) / size);
}
vec4 sampleLinear(sampler2D image, vec2 size, vec2 at) {
  vec2 corner = floor(at - 0.5);
  vec2 share = at - 0.5 - corner;
  vec4 above = mix(sampleNearest(image, size, corner), sampleNearest(image, size, corner + vec2(1.0, 0.0)), share.x);
  corner.y += 1.0;
  vec4 below = mix(sampleNearest(image, size, corner), sampleNearest(image, size, corner + vec2(1.0, 0.0)), share.x);
  return mix(above, below, share.y);
}
#define sample sampleNearest
void evaluatePixel();
void main() {
  evaluatePixel();
}
${close(definitions, body)}`;

/** A program that blends: `src` is the picture, `dst` what lies below it. Each is read where the pixel is. */
export const writeBlend = (definitions: readonly Definition[], body: string): string => `
uniform sampler2D fs1;
varying vec2 vBelow;${vocabulary}
#define outCoord() vec2(0.0)
vec4 sampleNearest(sampler2D image, vec2 place, vec2 at) {
  return read(image, place);
}
#define sampleLinear sampleNearest
#define sample sampleNearest
void evaluatePixel(vec2 fc1, vec2 fc0);
void main() {
  evaluatePixel(vBelow, vUV);
}
${close(definitions, body)}`;

// GLSL ES 1.00 in both WebGL versions: there browsers refuse loops that might not end.
export const kernelFilters = new Programs((text: string) => text, GLSL100);
export const kernelBlends = new Programs((text: string) => text, GLSL100, true);
