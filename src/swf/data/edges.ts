/*
 * Holds the straight and curved edges of shapes and recycles them through a pool for each class.
 * Reversing or cloning takes an edge from the pool and fills it with `__setTo`, leaving the source
 * edge as it was. `__release` gives an edge back, after which its holder must not use it any more.
 * The curve adds a control point and overrides each method that names the pool or lists the
 * coordinates.
 */
import { ObjectPool } from '../../core/utils/pools/ObjectPool';
import { as3, as3interface } from '../../kernel/class';

export interface IEdge {
  reverseWithNewFillStyle(fillStyleIdx: int): IEdge;
}
/**
 * The interface above exists for the type checker alone; this constant of the same name is the
 * runtime value that the classes list under `implements`.
 */
export const IEdge = as3interface<IEdge>('flash.__native.format.swf.data.etc::IEdge');

/** An edge at its place in the shape, in twips. Styles are numbered from 1; 0 is none. */
export class StraightEdge implements IEdge {
  static {
    as3(this, 'flash.__native.format.swf.data.etc::StraightEdge', { implements: [IEdge] });
  }

  /**
   * The zeros are placeholders. An edge from the pool may carry old values, so each `get()` here
   * is followed by a `__setTo` that sets all the fields.
   */
  static readonly __pool = new ObjectPool<StraightEdge>(() => new StraightEdge(0, 0, 0, 0));

  fromX: int;
  fromY: int;
  toX: int;
  toY: int;
  lineStyleIdx: int;
  fillStyleIdx: int;

  constructor(fromX: int, fromY: int, toX: int, toY: int, lineStyleIdx: int = 0, fillStyleIdx: int = 0) {
    // `| 0` makes each value a 32-bit integer: 3.7 becomes 3, and NaN becomes 0.
    this.fromX = fromX | 0;
    this.fromY = fromY | 0;
    this.toX = toX | 0;
    this.toY = toY | 0;
    this.lineStyleIdx = lineStyleIdx | 0;
    this.fillStyleIdx = fillStyleIdx | 0;
  }

  /**
   * Swaps the ends and keeps the line style. An edge from 0 0 to 100 0 with fill 2, reversed with
   * fill 1, runs from 100 0 to 0 0 with fill 1.
   */
  reverseWithNewFillStyle(fillStyleIdx: int): StraightEdge {
    const { fromX, fromY, toX, toY, lineStyleIdx } = this;
    return StraightEdge.__pool.get().__setTo(toX, toY, fromX, fromY, lineStyleIdx, fillStyleIdx);
  }

  /** @internal */
  __setTo(fromX: int, fromY: int, toX: int, toY: int, lineStyleIdx: int = 0, fillStyleIdx: int = 0): this {
    this.fromX = fromX | 0;
    this.fromY = fromY | 0;
    this.toX = toX | 0;
    this.toY = toY | 0;
    this.lineStyleIdx = lineStyleIdx | 0;
    this.fillStyleIdx = fillStyleIdx | 0;
    return this;
  }

  /** @internal */
  __clone(): StraightEdge {
    const { fromX, fromY, toX, toY, lineStyleIdx, fillStyleIdx } = this;
    return StraightEdge.__pool.get().__setTo(fromX, fromY, toX, toY, lineStyleIdx, fillStyleIdx);
  }

  /** @internal Gives the edge back to the pool of its class. */
  __release(): void {
    // The pool is named outright and not looked up through the instance, which is why `CurvedEdge`
    // needs its own version of this method.
    StraightEdge.__pool.release(this);
  }

  toString(): string {
    const { fromX, fromY, toX, toY } = this;
    return `stroke:${this.lineStyleIdx}, fill:${this.fillStyleIdx}, start:${fromX} ${fromY}, end:${toX} ${toY}`;
  }
}

/** A quadratic curve. */
export class CurvedEdge extends StraightEdge {
  static {
    as3(this, 'flash.__native.format.swf.data.etc::CurvedEdge', { implements: [IEdge] });
  }

  /**
   * Curves have a pool of their own, so that `get()` yields objects with a control point and the
   * seven- and eight-value `__setTo`.
   */
  static override readonly __pool: ObjectPool = new ObjectPool(() => new CurvedEdge(0, 0, 0, 0, 0, 0));

  controlX: int;
  controlY: int;

  constructor(
    fromX: int,
    fromY: int,
    controlX: int,
    controlY: int,
    toX: int,
    toY: int,
    lineStyleIdx: int = 0,
    fillStyleIdx: int = 0,
  ) {
    super(fromX, fromY, toX, toY, lineStyleIdx, fillStyleIdx);
    this.controlX = controlX | 0;
    this.controlY = controlY | 0;
  }

  /**
   * The control point stays where it is: a quadratic curve run backwards has the same one, and
   * only the ends change places.
   */
  reverseWithNewFillStyle(fillStyleIdx: int): CurvedEdge {
    const { fromX, fromY, controlX, controlY, toX, toY, lineStyleIdx } = this;
    return CurvedEdge.__pool.get().__setTo(toX, toY, controlX, controlY, fromX, fromY, lineStyleIdx, fillStyleIdx);
  }

  /** @internal */
  __setTo(
    fromX: int,
    fromY: int,
    controlX: int,
    controlY: int,
    toX: int = 0,
    toY: int = 0,
    lineStyleIdx: int = 0,
    fillStyleIdx: int = 0,
  ): this {
    // The third and fourth values are the control point here, not the end as in `StraightEdge`. A
    // call with the straight order, such as `__setTo(0, 0, 100, 0, 1, 2)`, would put the control
    // at 100 0 and the end at 1 2, so callers must know which kind they hold.
    this.controlX = controlX | 0;
    this.controlY = controlY | 0;
    return super.__setTo(fromX, fromY, toX, toY, lineStyleIdx, fillStyleIdx);
  }

  /** @internal */
  __clone(): CurvedEdge {
    const { fromX, fromY, controlX, controlY, toX, toY, lineStyleIdx, fillStyleIdx } = this;
    return CurvedEdge.__pool.get().__setTo(fromX, fromY, controlX, controlY, toX, toY, lineStyleIdx, fillStyleIdx);
  }

  /** @internal */
  __release(): void {
    CurvedEdge.__pool.release(this);
  }

  toString(): string {
    const { fromX, fromY, controlX, controlY, toX, toY } = this;
    return (
      `stroke:${this.lineStyleIdx}, fill:${this.fillStyleIdx}, start:${fromX} ${fromY}, ` +
      `control:${controlX} ${controlY}, end:${toX} ${toY}`
    );
  }
}
