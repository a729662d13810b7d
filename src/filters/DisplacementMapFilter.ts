/*
 * Moves the pixels of a picture by what the channels of a second bitmap, the map, say at the same
 * place. `__setup` turns points and scales from pixels into texture coordinates, and the shader
 * reads the map, computes the moved point `at` and reads the picture there. The mode supplies the
 * shader's last expression, so each mode has a program of its own. Both bitmaps need a texture, or
 * `__setup` answers false and sets nothing.
 */
import type { Matrix } from '../core/geom/Matrix';
import { Point } from '../core/geom/Point';
import type { Rectangle } from '../core/geom/Rectangle';
import { as3 } from '../kernel/class';
import { object } from '../kernel/propertyTypes';
import { strict } from '../kernel/types';
import type { BitmapData } from '../render2d/bitmap/BitmapData';
import { BitmapDataChannel } from '../render2d/bitmap/BitmapDataChannel';
import type { WebGLContext2D } from '../render2d/WebGLContext2D';
import { BitmapFilter } from './BitmapFilter';
import { DisplacementMapFilterMode } from './constants';
import { defineFilter, type FieldsOf } from './defineFilter';
import { heightOf, widthOf } from './filterBitmaps';
import { Programs } from './Programs';
import { send, sendColor } from './send';
import { WBitmapFilter } from './WBitmapFilter';

/**
 * Where `strict` answers null there is a new point, so `__setup` can read the coordinates without
 * a test.
 */
const pointOrOrigin = {
  name: 'flash.geom::Point',
  convert: (value: unknown): Point => strict(value, Point) ?? new Point(),
};

const parameters = [
  ['mapBitmap', object<BitmapData>('flash.display::BitmapData'), null],
  ['mapPoint', pointOrOrigin, null],
  ['componentX', 'uint', 0],
  ['componentY', 'uint', 0],
  ['scaleX', 'Number', 0],
  ['scaleY', 'Number', 0],
  ['mode', 'String', DisplacementMapFilterMode.WRAP],
  ['color', 'uint', 0],
  ['alpha', 'Number', 0],
] as const;

/** What shows where the moved point `at` lies beyond the picture, whose size is `size`. */
const modes = new Map<string | null, string>([
  [DisplacementMapFilterMode.CLAMP, 'read(fs0, clamp(at, vec2(0.0), size))'],
  [DisplacementMapFilterMode.COLOR, 'isOutside ? fc5 : read(fs0, at)'],
  [DisplacementMapFilterMode.IGNORE, 'read(fs0, isOutside ? vUV : at)'],
  // Only once: what has been moved further shows the edge.
  [
    DisplacementMapFilterMode.WRAP,
    'read(fs0, at + size * (vec2(lessThanEqual(at, vec2(0.0))) - vec2(greaterThanEqual(at, size))))',
  ],
]);

/**
 * fc0 leads from the picture's coordinates to the map's, fc1 is the part of the map's texture in
 * use, fc2 and fc3 weigh the channels for x and y, fc4 is the picture's size and fc5 the colour
 * for outside. A colour channel of 0.5 moves nothing, and pixels beside the map stay in place.
 * When wrapping with a size of 0.8, a point at -0.1 is read at 0.7.
 */
const programs = new Programs(
  (shown: string) => `uniform sampler2D fs1;
uniform vec4 fc0;
uniform vec4 fc1;
uniform vec4 fc2;
uniform vec4 fc3;
uniform vec4 fc4;
uniform vec4 fc5;
void main() {
  vec2 size = fc4.xy;
  vec2 place = (vUV - fc0.xy) * fc0.zw;
  vec4 shift = read(fs1, place) - vec4(0.5, 0.5, 0.5, 0.0);
  bool isOnMap = all(greaterThanEqual(place, vec2(0.0))) && all(lessThanEqual(place, fc1.xy));
  vec2 at = vUV + (isOnMap ? vec2(dot(shift, fc2), dot(shift, fc3)) : vec2(0.0));
  bool isOutside = any(lessThan(at, vec2(0.0))) || any(greaterThan(at, size));
  result = ${shown};
}`,
);

const { RED, GREEN, BLUE } = BitmapDataChannel;

/** How much each channel of the map moves a pixel. */
function sendWeights(ctx: WebGLContext2D, register: int, component: uint, scale: number): void {
  // Any value but 0 that is not exactly one colour counts as alpha, even a combination such as RED
  // | GREEN. With 0 all four weights are 0 and nothing moves along this axis.
  const isAlpha = component !== 0 && component !== RED && component !== GREEN && component !== BLUE;
  const weightOf = (isChosen: boolean): number => (isChosen ? scale : 0);
  send(
    ctx,
    register,
    weightOf(component === RED),
    weightOf(component === GREEN),
    weightOf(component === BLUE),
    weightOf(isAlpha),
  );
}

export class WDisplacementMapFilter extends WBitmapFilter<FieldsOf<typeof parameters>> {
  static {
    as3(this, 'flash.__native.filters::WDisplacementMapFilter');
  }

  /**
   * A moved point can lie between pixels.
   */
  override __smoothing = true;

  override __setup(
    ctx: WebGLContext2D,
    source: BitmapData,
    pass: int,
    matrix: Matrix | null,
    rect: Rectangle | null,
  ): boolean {
    const { mapBitmap, mapPoint, componentX, componentY, scaleX, scaleY, mode, color, alpha } = this.settings;
    const texture = source.__getTexture();
    const map = mapBitmap?.__getTexture();
    if (!mapBitmap || !map || !texture) return false;
    const { __width: width, __height: height } = texture;
    // How much the matrix stretches each axis. At double size this is 2, so a map point of 10 lies
    // 20 pixels in, and shifts double too.
    const stageX = matrix ? matrix.a + matrix.c : 1;
    const stageY = matrix ? matrix.b + matrix.d : 1;
    // A mode that isn't in the table wraps.
    ctx.setProgram(programs.get(ctx.context, modes.get(mode) ?? modes.get(DisplacementMapFilterMode.WRAP)!));
    const { __width: mapWidth, __height: mapHeight } = map;
    const [left, top] = [(mapPoint.x * stageX) / width, (mapPoint.y * stageY) / height];
    // With a picture texture 256 wide, a map texture 128 wide and no stretching the factor is 2:
    // vUV 0.25 is pixel 64, which is 0.5 on the map.
    send(ctx, 0, left, top, width / (mapWidth * stageX), height / (mapHeight * stageY));
    send(ctx, 1, widthOf(mapBitmap) / mapWidth, heightOf(mapBitmap) / mapHeight);
    // For a scale of 20 on a texture 200 wide the weight is 0.1. A full channel is 0.5 above the
    // middle and so moves the point by 0.05, or 10 pixels.
    sendWeights(ctx, 2, componentX, (scaleX * stageX) / width);
    sendWeights(ctx, 3, componentY, (scaleY * stageY) / height);
    send(ctx, 4, widthOf(source) / width, heightOf(source) / height);
    sendColor(ctx, 5, color, alpha);
    ctx.setSampler1BitmapData(mapBitmap);
    return true;
  }
}

export const DisplacementMapFilter = defineFilter('flash.filters::DisplacementMapFilter', BitmapFilter, parameters, {
  implementation: WDisplacementMapFilter,
  // The map's version is included because its pixels can change while the bitmap stays the same
  // object. Without a map both numbers are 0.
  hash: ({ alpha, color, componentX, componentY, mapBitmap, mapPoint, mode, scaleX, scaleY }) => {
    const map = [mapBitmap?._uid ?? 0, mapBitmap?._version ?? 0, mapPoint, mode];
    return [alpha, color, componentX, componentY, ...map, scaleX, scaleY];
  },
});
export type DisplacementMapFilter = InstanceType<typeof DisplacementMapFilter>;
