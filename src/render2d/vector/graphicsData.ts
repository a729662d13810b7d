/** Drawings as data: what `drawGraphicsData` takes and `readGraphicsData` gives. */
import { Matrix } from '../../core/geom/Matrix';
import { VectorInt, VectorNumber, type Vector } from '../../core/vector/vectors';
import { as3, as3interface } from '../../kernel/class';
import type { BitmapData } from '../bitmap/BitmapData';
import { GraphicsPathCommand } from './GraphicsPathCommand';

/* eslint-disable typescript/no-empty-object-type */
export interface IGraphicsData {}
/**
 * The interface is gone at run time, so a constant of the same name stands in for it there. It is
 * what `implements` lists and what `is` can test. As the interfaces are empty, the compiler
 * accepts nearly any object for them.
 */
export const IGraphicsData = as3interface<IGraphicsData>('flash.display::IGraphicsData');
export interface IGraphicsFill {}
export const IGraphicsFill = as3interface<IGraphicsFill>('flash.display::IGraphicsFill');
export interface IGraphicsPath {}
export const IGraphicsPath = as3interface<IGraphicsPath>('flash.display::IGraphicsPath');
export interface IGraphicsStroke {}
export const IGraphicsStroke = as3interface<IGraphicsStroke>('flash.display::IGraphicsStroke');
export interface IDrawCommand {}
export const IDrawCommand = as3interface<IDrawCommand>('flash.display::IDrawCommand');
/* eslint-enable typescript/no-empty-object-type */

export class GraphicsSolidFill implements IGraphicsFill, IGraphicsData {
  static {
    // Runs while the class is being defined, so the interface constants must stand above it.
    as3(this, 'flash.display::GraphicsSolidFill', { final: true, implements: [IGraphicsFill, IGraphicsData] });
  }

  color: uint;
  alpha: number;

  constructor(color: uint = 0, alpha: number = 1) {
    // Makes the colour unsigned: -1 becomes 0xffffffff. A colour assigned to the field later is
    // taken as it is.
    this.color = color >>> 0;
    this.alpha = alpha;
  }

  toString(): string {
    return '[object GraphicsSolidFill]';
  }
}

export class GraphicsGradientFill implements IGraphicsFill, IGraphicsData {
  static {
    as3(this, 'flash.display::GraphicsGradientFill', { final: true, implements: [IGraphicsFill, IGraphicsData] });
  }

  type: string;
  /**
   * The three lists belong together by index: colour, alpha and ratio of one stop. They are kept,
   * not copied, so a script may go on changing them; `drawGraphicsData` takes copies when it
   * records. Null counts as an empty list there.
   */
  colors: any[] | null;
  alphas: any[] | null;
  ratios: any[] | null;
  matrix: Matrix | null;
  spreadMethod: string;
  interpolationMethod: string;
  focalPointRatio: number;

  constructor(
    type: string = 'linear',
    colors: any[] | null = null,
    alphas: any[] | null = null,
    ratios: any[] | null = null,
    matrix: Matrix | null = null,
    spreadMethod: unknown = 'pad',
    interpolationMethod: string = 'rgb',
    focalPointRatio: number = 0,
  ) {
    this.type = type;
    this.colors = colors;
    this.alphas = alphas;
    this.ratios = ratios;
    this.matrix = matrix;
    // Takes any value and turns it into text, so null becomes 'null', while undefined gets the
    // default 'pad'.
    this.spreadMethod = String(spreadMethod);
    this.interpolationMethod = interpolationMethod;
    this.focalPointRatio = focalPointRatio;
  }

  toString(): string {
    return '[object GraphicsGradientFill]';
  }
}

export class GraphicsBitmapFill implements IGraphicsFill, IGraphicsData {
  static {
    as3(this, 'flash.display::GraphicsBitmapFill', { final: true, implements: [IGraphicsFill, IGraphicsData] });
  }

  /**
   * While this is null, `drawGraphicsData` passes over the fill, and the one before it stays in
   * force.
   */
  bitmapData: BitmapData | null;
  matrix: Matrix | null;
  repeat: boolean;
  smooth: boolean;

  constructor(
    bitmapData: BitmapData | null = null,
    matrix: Matrix | null = null,
    repeat: boolean = true,
    smooth: boolean = false,
  ) {
    this.bitmapData = bitmapData;
    // Null becomes the identity matrix here, unlike in the gradient fill. The field can still be
    // set to null afterwards, so readers have to allow for it.
    this.matrix = matrix ?? new Matrix();
    this.repeat = repeat;
    this.smooth = smooth;
  }

  toString(): string {
    return '[object GraphicsBitmapFill]';
  }
}

/**
 * Goes one way only: `drawGraphicsData` hands it to the drawing, but `readGraphicsData` has no
 * command that would give it back.
 */
export class GraphicsShaderFill implements IGraphicsFill, IGraphicsData {
  static {
    as3(this, 'flash.display::GraphicsShaderFill', { final: true, implements: [IGraphicsFill, IGraphicsData] });
  }

  shader: object | null;
  matrix: Matrix | null;

  constructor(shader: object | null = null, matrix: Matrix | null = null) {
    this.shader = shader;
    this.matrix = matrix;
  }

  toString(): string {
    return '[object GraphicsShaderFill]';
  }
}

/**
 * Ends the current fill when it stands in the list itself. As the fill of a stroke it means
 * something else: the line style stays as it was.
 */
export class GraphicsEndFill implements IGraphicsFill, IGraphicsData {
  static {
    as3(this, 'flash.display::GraphicsEndFill', { final: true, implements: [IGraphicsFill, IGraphicsData] });
  }

  toString(): string {
    return '[object GraphicsEndFill]';
  }
}

export class GraphicsStroke implements IGraphicsStroke, IGraphicsData {
  static {
    as3(this, 'flash.display::GraphicsStroke', { final: true, implements: [IGraphicsStroke, IGraphicsData] });
  }

  /**
   * NaN, the default, stands for no line, as in the command list.
   */
  thickness: number;
  pixelHinting: boolean;
  scaleMode: string;
  caps: string | null;
  joints: string | null;
  miterLimit: number;
  /** Without one there is no line. */
  fill: IGraphicsFill | null;

  /**
   * Colour and alpha are missing from the parameters because they come from the fill. A stroke
   * made with the defaults therefore has no fill and ends the line when drawn.
   */
  constructor(
    thickness: number = NaN,
    pixelHinting: boolean = false,
    scaleMode: string = 'normal',
    caps: string | null = 'none',
    joints: string | null = 'round',
    miterLimit: number = 3,
    fill: IGraphicsFill | null = null,
  ) {
    this.thickness = thickness;
    this.pixelHinting = pixelHinting;
    this.scaleMode = scaleMode;
    this.caps = caps;
    this.joints = joints;
    this.miterLimit = miterLimit;
    this.fill = fill;
  }

  toString(): string {
    return '[object GraphicsStroke]';
  }
}

export class GraphicsPath implements IGraphicsPath, IGraphicsData {
  static {
    as3(this, 'flash.display::GraphicsPath', { final: true, implements: [IGraphicsPath, IGraphicsData] });
  }

  /**
   * One entry per command, with its numbers in `data` one after another: 2 for a move or a line, 4
   * for a curve or a wide form, 6 for a cubic curve. After `moveTo(1, 2)` and `curveTo(3, 4, 5,
   * 6)` there are 2 commands and 6 numbers. Nothing else ties the two lists together, so whoever
   * changes one must change the other to match.
   */
  commands: Vector<int> | null;
  data: Vector<number> | null;
  winding: string;

  constructor(commands: Vector<int> | null = null, data: Vector<number> | null = null, winding: string = 'evenOdd') {
    // Vectors that are passed in are kept, so the methods below add to the caller's own.
    this.commands = commands ?? new VectorInt();
    this.data = data ?? new VectorNumber();
    this.winding = winding;
  }

  moveTo(x: number, y: number): void {
    this.__add(GraphicsPathCommand.MOVE_TO, x, y);
  }

  lineTo(x: number, y: number): void {
    this.__add(GraphicsPathCommand.LINE_TO, x, y);
  }

  curveTo(controlX: number, controlY: number, anchorX: number, anchorY: number): void {
    this.__add(GraphicsPathCommand.CURVE_TO, controlX, controlY, anchorX, anchorY);
  }

  cubicCurveTo(
    controlX1: number,
    controlY1: number,
    controlX2: number,
    controlY2: number,
    anchorX: number,
    anchorY: number,
  ): void {
    this.__add(GraphicsPathCommand.CUBIC_CURVE_TO, controlX1, controlY1, controlX2, controlY2, anchorX, anchorY);
  }

  // The wide forms take as many values as a curve, so that one can stand in for the other.

  wideLineTo(x: number, y: number): void {
    // The zeros fill the places of a control point.
    this.__add(GraphicsPathCommand.WIDE_LINE_TO, 0, 0, x, y);
  }

  wideMoveTo(x: number, y: number): void {
    this.__add(GraphicsPathCommand.WIDE_MOVE_TO, 0, 0, x, y);
  }

  /**
   * All the path methods end here, which keeps commands and numbers in step. A script may have set
   * either vector to null, so a missing one is made first.
   */
  private __add(command: int, ...values: number[]): void {
    (this.commands ??= new VectorInt()).push(command);
    (this.data ??= new VectorNumber()).push(...values);
  }

  toString(): string {
    return '[object GraphicsPath]';
  }
}

export class GraphicsTrianglePath implements IGraphicsPath, IGraphicsData {
  static {
    as3(this, 'flash.display::GraphicsTrianglePath', { final: true, implements: [IGraphicsPath, IGraphicsData] });
  }

  /**
   * Without vertices nothing is drawn.
   */
  vertices: Vector<number> | null;
  indices: Vector<int> | null;
  uvtData: Vector<number> | null;
  culling: string;

  /**
   * Null stays null here, whereas `GraphicsPath` makes empty vectors.
   */
  constructor(
    vertices: Vector<number> | null = null,
    indices: Vector<int> | null = null,
    uvtData: Vector<number> | null = null,
    culling: string = 'none',
  ) {
    this.vertices = vertices;
    this.indices = indices;
    this.uvtData = uvtData;
    this.culling = culling;
  }

  toString(): string {
    return '[object GraphicsTrianglePath]';
  }
}
