import type { Matrix } from '../core/geom/Matrix';
import type { Rectangle } from '../core/geom/Rectangle';
import { as3 } from '../kernel/class';
import { native } from '../kernel/metaTags';
import type { BitmapData } from '../render2d/bitmap/BitmapData';
import type { SystemBitmapData } from '../render2d/bitmap/SystemBitmapData';
import type { WebGLContext2D } from '../render2d/WebGLContext2D';
import type { WBitmapFilter } from './WBitmapFilter';

/**
 * What the game's code sets of a filter. What draws for it is made by the first `__init`, and mostly keeps the values of that moment.
 * `defineFilter` makes the classes.
 */
export class BitmapFilter {
  static {
    as3(this, 'flash.filters::BitmapFilter', {
      meta: [native('BitmapFilterObject', 'BitmapFilterClass', { construct: 'abstract' })],
    });
  }

  /** @internal */
  __wfilter: WBitmapFilter | null = null;
  /** @internal */
  __fixedHash: string | null = null;

  /** The parameter means nothing here. Each kind of filter has its own, which all arrive here. */
  constructor(ignored?: boolean) {
    this.__fill(arguments);
  }

  /** @internal Sets the fields from the constructor's arguments. */
  __fill(values: ArrayLike<unknown>): void {}

  clone(): BitmapFilter {
    return null!;
  }

  /** @internal */
  get __notImplemented(): boolean {
    return false;
  }

  /** @internal */
  get __replaceContent(): boolean {
    return this.__wfilter!.__replaceContent;
  }

  /** @internal */
  __init(ctx: WebGLContext2D): void {}

  /** @internal */
  __bounds(rect: Rectangle, matrix: Matrix | null = null): Rectangle {
    return this.__wfilter!.__bounds(rect, matrix);
  }

  /** @internal */
  __boundsDraw(rect: Rectangle): Rectangle {
    return this.__wfilter!.__boundsDraw(rect);
  }

  /** @internal Equal for equal settings. */
  __getHash(): string | null {
    return this.__fixedHash;
  }

  /** @internal From now on the hash is not worked out anew. */
  __setFixedHash(): this {
    this.__fixedHash = this.__getHash();
    return this;
  }

  /** @internal */
  __isIdentical(): boolean {
    return this.__wfilter!.__isIdentical();
  }

  /** @internal */
  __apply(
    ctx: WebGLContext2D,
    source: BitmapData,
    pooled: boolean,
    matrix: Matrix | null,
    rect: Rectangle | null,
  ): SystemBitmapData {
    return this.__wfilter!.__apply(ctx, source, pooled, matrix, rect);
  }
}
