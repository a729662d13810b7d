import { Matrix } from '../../core/geom/Matrix';
import { Rectangle } from '../../core/geom/Rectangle';
import { as3 } from '../../kernel/class';
import { alignTogether } from '../../render2d/gl/alignment';
import type { WebGLContext2D } from '../../render2d/WebGLContext2D';
import type { DisplayObject } from '../DisplayObject';
import { CacheDisplayObjectPartFill } from './CacheDisplayObjectPartFill';
import { gridOwnerOf } from './gridOwner';

/** The three slices of one axis: where each begins in the bitmap, its length, and its scale and edges when drawn. */
const axis = () => ({ start: [0, 0, 0], length: [0, 0, 0], scale: [0, 0, 0], edges: [0, 0, 0, 0] });
const columns = axis();
const rows = axis();
/** Lengths in pixels that count as none, and of the piece that shows the colour of a single pixel. */
const SAME_SIZE = 0.01;
const ONE_COLOR = 0.001;
/** Up to here a panel counts as upright, or as lying on its side. */
const STRAIGHT = 1e-3;
const base = new Matrix();
const placed = new Matrix();
const world = new Matrix();
const slice = new Rectangle();

/**
 * Lays out an axis of `size` pixels whose middle part takes all of the owner's scaling. Answers by how much the borders must
 * shrink when the owner is smaller than both together.
 */
function layOut(out: ReturnType<typeof axis>, size: number, low: number, middle: number, ownerScale: number): number {
  const high = size - low - middle;
  const scaled = size * ownerScale;
  const target = Math.max(scaled, low + high);
  // The world matrix brings the owner's scale, which the borders are not to have.
  const own = 1 / ownerScale;
  out.length[0] = low;
  out.start[2] = low + middle;
  out.length[2] = high;
  out.scale[0] = out.scale[2] = own;
  const stretched = target - low - high;
  out.start[1] = low;
  out.length[1] = middle;
  if (Math.abs(stretched - middle) > SAME_SIZE) {
    // Smoothing mixes each pixel with the next. So the middle begins and ends at the centres of pixels that are wholly its own.
    const from = Math.ceil(low - SAME_SIZE) + 0.5;
    const to = Math.floor(low + middle + SAME_SIZE) - 0.5;
    out.start[1] = Math.min(from, (from + to) / 2);
    out.length[1] = Math.max(to - from, ONE_COLOR);
  }
  out.scale[1] = (stretched / out.length[1]) * own;
  out.edges[1] = low * own;
  out.edges[2] = (target - high) * own;
  out.edges[3] = target * own;
  return scaled / target;
}

/** A bitmap in nine slices: its corners keep their size, its edges stretch one way and its centre both. */
export class CacheDisplayObjectPartFill9Grid extends CacheDisplayObjectPartFill {
  static {
    as3(this, 'flash.__native.display::CacheDisplayObjectPartFill9Grid');
  }

  override readonly isSliced = true;

  override draw(object: DisplayObject, ctx: WebGLContext2D, worldTransform: Matrix, animated: boolean): void {
    const owner = gridOwnerOf(object.__internal)!;
    const grid = owner._scale9Grid!;
    const matrix = owner.transform._matrixOrig ?? owner.transform._matrix;
    const bitmap = this.cache!;
    const { qualityScale, cacheTransform, cacheMatrix } = this;
    const left = grid.x * qualityScale + cacheMatrix.tx;
    const top = grid.y * qualityScale + cacheMatrix.ty;
    const shrinkX = layOut(columns, bitmap._width, left, grid.width * qualityScale, Math.abs(matrix.a));
    const shrinkY = layOut(rows, bitmap._height, top, grid.height * qualityScale, Math.abs(matrix.d));
    base.__copyFrom(cacheTransform);
    const { a, b, c, d, tx, ty } = placed.__copyFrom(base).__scale(shrinkX, shrinkY).__concat(worldTransform);
    const isSmooth = animated || Math.abs(a * b) + Math.abs(c * d) > STRAIGHT;
    world.__copyFrom(worldTransform);
    // Each slice would else be aligned by itself, and what lies behind the panel would shine through between them.
    if (!isSmooth) {
      world.tx += alignTogether(columns.edges, rows.edges, a, c, tx);
      world.ty += alignTogether(columns.edges, rows.edges, b, d, ty);
    }
    this.region = slice;
    for (let row = 0; row < 3; row++)
      for (let column = 0; column < 3; column++) {
        const scaleX = columns.scale[column]!;
        const scaleY = rows.scale[row]!;
        slice.__setTo(columns.start[column]!, rows.start[row]!, columns.length[column]!, rows.length[row]!);
        if (slice.isEmpty() || !(scaleX > 0 && scaleY > 0)) continue;
        cacheTransform.__setTo(scaleX, 0, 0, scaleY, columns.edges[column]!, rows.edges[row]!);
        cacheTransform.__concat(base).__scale(shrinkX, shrinkY);
        super.draw(object, ctx, world, isSmooth, false);
      }
    this.region = null;
    cacheTransform.__copyFrom(base);
  }
}
