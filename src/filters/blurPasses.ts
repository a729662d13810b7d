/** Blurs pictures in at most two passes, one in each direction. The last one may make a shadow of what it has blurred. */
import { Rectangle } from '../core/geom/Rectangle';
import type { BitmapData } from '../render2d/bitmap/BitmapData';
import { SystemBitmapData } from '../render2d/bitmap/SystemBitmapData';
import type { WebGLContext2D } from '../render2d/WebGLContext2D';
import { BitmapFilterType } from './constants';
import { ENLARGE, kernelFor, MOST_RADIUS, type BlurKernel } from './blurKernels';
import { readWithin, sendEdges } from './edges';
import { drawInto, heightOf, popResult, popScratch, widthOf } from './filterBitmaps';
import { Programs } from './Programs';
import { send, sendColor } from './send';

/** Lengths are in pixels of the bitmap. */
export interface Blur {
  blurX: number;
  blurY: number;
  quality: int;
  /** How far the picture is moved. */
  offsetX: number;
  offsetY: number;
}

/** What is made of a blurred picture, and how the object that it belongs to is drawn with it. */
export interface Shadow {
  object: BitmapData;
  /** By how much the blurred picture is larger than the object, on each side. */
  marginX: int;
  marginY: int;
  /** Null leaves the picture its own colours. */
  color: uint | null;
  /** The colours for all alphas, in place of one colour: see `gradientRamp`. */
  ramp: BitmapData | null;
  alpha: number;
  strength: number;
  /** The shadow is cast by all that lies around the picture. */
  isInverted: boolean;
  /** The shadow shows inside the object, else around it. */
  isInside: boolean;
  knockout: boolean;
  hideObject: boolean;
}

/** In the colours of the picture, and around the object. */
export const plainShadow = (object: BitmapData): Shadow => ({
  object,
  marginX: 0,
  marginY: 0,
  color: null,
  ramp: null,
  alpha: 1,
  strength: 1,
  isInverted: false,
  isInside: false,
  knockout: false,
  hideObject: false,
});

const spread = ({ code }: BlurKernel): string => `${readWithin}
uniform vec4 fc64;
uniform vec4 fc65;
vec4 spread() {
  vec2 along = fc64.xy;
  vec2 at = vUV - fc64.zw;
  float reach = fc65.x;
  vec4 sum = texel(at);
  float all = 1.0;${code}
  return sum / all;
}`;

/** `s` becomes the shadow, which is then drawn with the object as `compositionOf` says. */
const castShadow = (kernel: BlurKernel, declarations: string, shade: string): string => `${spread(kernel)}
uniform sampler2D fs1;
uniform vec4 fc66;
uniform vec4 fc68;
uniform vec4 fc69;
${declarations}
void main() {
  vec4 s = spread();
  ${shade}
  vec4 object = read(fs1, vUV * fc69.xy - fc69.zw);
  result = object * (fc68.x - fc68.y * s.a) + s * (fc68.z + fc68.w * object.a);
}`;

const blurs = new Programs((kernel: BlurKernel) => `${spread(kernel)}\nvoid main() { result = spread(); }`);

const shadows = new Programs((kernel: BlurKernel) =>
  castShadow(
    kernel,
    'uniform vec4 fc67;',
    `float alpha = min(abs(fc67.y - s.a) * fc66.a, 1.0) * fc67.z;
  s = vec4(mix(s.rgb / max(s.a, 0.001), fc66.rgb, fc67.x) * alpha, alpha);`,
  ),
);

// The upper row of the ramp has the colours for the picture's alpha, the lower one those for its red.
const gradients = new Programs((kernel: BlurKernel) =>
  castShadow(
    kernel,
    'uniform sampler2D fs2;',
    `vec2 at = (min(s.ar * fc66.a, 1.0) * 255.0 + 0.5) / 256.0;
  vec4 upper = read(fs2, vec2(at.x, 0.25));
  vec4 lower = read(fs2, vec2(at.y, 0.75));
  s = upper * (1.0 - lower.a) + lower * (1.0 - upper.a);`,
  ),
);

type Composition = readonly [object: number, lessByShadow: number, shadow: number, moreByObject: number];
/** Of the object: how much shows, and less by how much of the shadow's alpha. Of the shadow: the same with the object's alpha. */
function compositionOf({ isInside, knockout, hideObject }: Shadow): Composition {
  const isObjectHidden = knockout || hideObject;
  if (isInside) return isObjectHidden ? [0, 0, 0, 1] : [1, 1, 0, 1];
  if (knockout) return [0, 0, 1, -1];
  return isObjectHidden ? [0, 0, 1, 0] : [1, 0, 1, -1];
}

const part = new Rectangle();

/** One direction: a radius is 0 in the other one. The target is so many times as large as the source. */
function pass(
  source: BitmapData,
  target: SystemBitmapData,
  kernel: BlurKernel,
  radiusX: number,
  radiusY: number,
  offsetX: number,
  offsetY: number,
  shadow: Shadow | null,
  scaleX: number = 1,
  scaleY: number = 1,
): void {
  const texture = source.__getTexture();
  if (!texture) return;
  const { __width: width, __height: height } = texture;
  if (kernel.isPaired) {
    offsetX = Math.round(offsetX);
    offsetY = Math.round(offsetY);
  }
  const programs = !shadow ? blurs : shadow.ramp ? gradients : shadows;
  drawInto(target, ctx => {
    ctx.setProgram(programs.get(ctx.context, kernel));
    send(ctx, 64, radiusX && 1 / width, radiusY && 1 / height, offsetX / width, offsetY / height);
    send(ctx, 65, Math.round(radiusX || radiusY) * kernel.border);
    sendEdges(ctx, source, texture);
    if (shadow) sendShadow(ctx, shadow, width * scaleX, height * scaleY);
    const { marginX, marginY } = shadow ?? { marginX: 0, marginY: 0 };
    part.__setTo(marginX / scaleX, marginY / scaleY, widthOf(target) / scaleX, heightOf(target) / scaleY);
    ctx.scale(scaleX, scaleY).drawImage(source, false, true, true, part);
  });
}

/** The size is that of the blurred picture's texture, in pixels of the object. */
function sendShadow(ctx: WebGLContext2D, shadow: Shadow, width: number, height: number): void {
  const { object, marginX, marginY, color, alpha, strength, isInverted, ramp } = shadow;
  sendColor(ctx, 66, color ?? 0, strength);
  if (!ramp) send(ctx, 67, +(color !== null), +isInverted, alpha);
  send(ctx, 68, ...compositionOf(shadow));
  const { __width, __height } = object.__getTexture()!;
  send(ctx, 69, width / __width, height / __height, marginX / __width, marginY / __height);
  ctx.setSampler1BitmapData(object).setSampler2BitmapData(ramp);
}

/** The picture blurred, as a new bitmap of its size or, with a shadow, of the object's. */
export function blurPicture(source: BitmapData, pooled: boolean, blur: Blur, shadow: Shadow | null): SystemBitmapData {
  const { blurX, blurY, quality, offsetX, offsetY } = blur;
  const result = popResult(shadow?.object ?? source, pooled);
  const kernelX = kernelFor(quality, Math.round(blurX));
  const kernelY = kernelFor(quality, Math.round(blurY));
  if (blurX > MOST_RADIUS || blurY > MOST_RADIUS) blurSmaller(source, result, blur, shadow);
  else if (blurX > 1 && blurY > 1) {
    const between = popScratch(source);
    pass(source, between, kernelX, blurX, 0, offsetX, 0, null);
    pass(between, result, kernelY, 0, blurY, 0, offsetY, shadow);
    between.dispose();
  } else if (blurX > 1) pass(source, result, kernelX, blurX, 0, offsetX, offsetY, shadow);
  else pass(source, result, kernelY, 0, blurY, offsetX, offsetY, shadow);
  return result;
}

/** Of what is blurred so much, half the pixels tell as much, and a GPU would need long for all of them. */
function blurSmaller(source: BitmapData, result: SystemBitmapData, blur: Blur, shadow: Shadow | null): void {
  const scaleX = blur.blurX > MOST_RADIUS ? 2 : 1;
  const scaleY = blur.blurY > MOST_RADIUS ? 2 : 1;
  const offsetX = Math.round(blur.offsetX / scaleX);
  const offsetY = Math.round(blur.offsetY / scaleY);
  const small = SystemBitmapData.__popBuffer(
    Math.ceil(widthOf(source) / scaleX),
    Math.ceil(heightOf(source) / scaleY),
    true,
  );
  drawInto(small, ctx => ctx.scale(1 / scaleX, 1 / scaleY).drawImage(source, false, true, false));
  const { quality } = blur;
  const halved = { blurX: blur.blurX / scaleX, blurY: blur.blurY / scaleY, quality, offsetX, offsetY };
  const blurred = blurPicture(small, true, halved, null);
  // What was lost when the offset was rounded.
  const [restX, restY] = [blur.offsetX / scaleX - offsetX, blur.offsetY / scaleY - offsetY];
  pass(blurred, result, ENLARGE, 0, 0, restX, restY, shadow, scaleX, scaleY);
  small.dispose();
  blurred.dispose();
}

/** The same for an object with a shadow inside, outside ("outer") or on both sides ("full") of its edge. */
export function blurByType(
  source: BitmapData,
  pooled: boolean,
  blur: Blur,
  shadow: Shadow,
  type: string | null,
): SystemBitmapData {
  const inner = { ...shadow, isInside: true };
  if (type === BitmapFilterType.INNER) return blurPicture(source, pooled, blur, inner);
  if (type !== BitmapFilterType.FULL && type !== BitmapFilterType.OUTER) return popResult(shadow.object, pooled);
  const result = blurPicture(source, pooled, blur, shadow);
  if (type === BitmapFilterType.OUTER) return result;
  const inside = blurPicture(source, true, blur, inner);
  result.__drawWithQuality(inside);
  inside.dispose();
  return result;
}
