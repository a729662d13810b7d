import type { BitmapData } from '../render2d/bitmap/BitmapData';
import type { SystemBitmapData } from '../render2d/bitmap/SystemBitmapData';
import { drawInto, heightOf, popScratch, widthOf } from './filterBitmaps';
import { readWithin, sendEdges } from './edges';
import { Programs } from './Programs';
import { send, sendColor } from './send';

/** What `ahead`, the object's alpha moved by the offset, and `behind`, moved the other way, leave of each other. */
const looks = {
  colors: `uniform vec4 fc66;
uniform vec4 fc67;
vec4 show(float ahead, float behind) {
  vec4 shade = vec4(fc66.rgb, 1.0) * (fc66.a * ahead);
  vec4 light = vec4(fc67.rgb, 1.0) * (fc67.a * behind);
  return (light + shade * (1.0 - light.a)) * (1.0 - min(2.0 * ahead * behind, 1.0));
}`,
  map: `vec4 show(float ahead, float behind) {
  return vec4(ahead * (1.0 - behind), 0.0, 0.0, behind * (1.0 - ahead));
}`,
};

const programs = new Programs(
  (look: keyof typeof looks) => `${readWithin}
uniform vec4 fc64;
uniform vec4 fc65;
${looks[look]}
void main() {
  vec2 at = vUV * fc64.xy - fc64.zw;
  result = show(texel(at - fc65.xy).a, texel(at + fc65.xy).a);
}`,
);

interface BevelColors {
  shadowColor: uint;
  shadowAlpha: number;
  highlightColor: uint;
  highlightAlpha: number;
}

/**
 * The two edges of an object that bevels light: the one in shadow, where the offset points to, and the one opposite. Without colours red is
 * the alpha of the first and alpha that of the second.
 */
export function drawCrescents(
  source: BitmapData,
  offsetX: number,
  offsetY: number,
  marginX: int,
  marginY: int,
  colors: BevelColors | null,
): SystemBitmapData {
  const result = popScratch(source, marginX, marginY);
  const texture = source.__getTexture();
  if (!texture) return result;
  const { __width: width, __height: height } = texture;
  const scaleX = widthOf(result) / widthOf(source);
  const scaleY = heightOf(result) / heightOf(source);
  drawInto(result, ctx => {
    ctx.setProgram(programs.get(ctx.context, colors ? 'colors' : 'map'));
    send(ctx, 64, scaleX, scaleY, marginX / width, marginY / height);
    send(ctx, 65, offsetX / width, offsetY / height);
    sendEdges(ctx, source, texture);
    if (colors) {
      sendColor(ctx, 66, colors.shadowColor, colors.shadowAlpha);
      sendColor(ctx, 67, colors.highlightColor, colors.highlightAlpha);
    }
    ctx.scale(scaleX, scaleY).drawImage(source, false, true, true);
  });
  return result;
}
