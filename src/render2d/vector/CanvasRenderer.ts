import { Matrix } from '../../core/geom/Matrix';
import { Point } from '../../core/geom/Point';
import { Rectangle } from '../../core/geom/Rectangle';
import { CSSColor } from '../../core/utils/text/CSSColor';
import { as3 } from '../../kernel/class';
import type { BitmapData } from '../bitmap/BitmapData';
import { bitmapPattern } from '../bitmap/bitmapPatterns';
import { GradientType } from './GradientType';
import type { Graphics } from './Graphics';
import * as command from './graphicsCommands';
import { PathAnalyzer, fillOpacity, isVisible, type FillBox } from './PathAnalyzer';

/** Gradients are as wide as this in both directions from their centre, before their matrix. */
const GRADIENT_RADIUS = 819.2;

/** For command lists longer than this, closing seams would take too long. */
const LONGEST_GLUED = 32768;

const NONE = -1;
const start = new Point();
const end = new Point();
const gradientMatrix = new Matrix();
const glued = new Matrix();

/** Paints drawings on 2D canvases. */
export class CanvasRenderer {
  static {
    as3(this, 'flash.__native.renderer.canvas::CanvasRenderer');
  }

  /**
   * Paints the drawing, placed by the matrix, over what the canvas shows. In mask mode every fill is black and there are no
   * lines. `pixelGluing` closes the seams between fills that touch.
   */
  static renderGraphics(
    context: CanvasRenderingContext2D,
    graphics: Graphics,
    matrix: Matrix,
    maskMode: int,
    pixelGluing: boolean,
  ): void {
    const playback = new Playback(context, graphics, matrix, maskMode !== 0, pixelGluing);
    context.save();
    try {
      playback.play();
    } finally {
      context.restore();
    }
  }

  /** Forgets what is known of the shapes of a movie. */
  static clearMemory(hash: string): void {
    PathAnalyzer.__clearMemory(hash);
  }
}

/**
 * Walks the commands once for the fills. The lines drawn meanwhile lie above their fill, so they are played when it ends: from
 * the commands again, since the last such place.
 */
class Playback {
  private readonly commands: any[];
  private readonly scaleX: number;
  private readonly scaleY: number;
  private readonly bounds = new Rectangle();
  private readonly boxes: readonly FillBox[] | null;
  /** The next fill to be painted. */
  private box: int = 0;

  private x: number = 0;
  private y: number = 0;
  /** The place of the open fill's command, if the fill is visible. */
  private fill: int = NONE;
  private hasPath: boolean = false;
  /** There is a line style with a thickness. */
  private isLined: boolean = false;

  // The lines that wait for the end of the fill: where they begin, the pen there, and whether it drew.
  private linesFrom: int = 0;
  private linesX: number = 0;
  private linesY: number = 0;
  private wasLined: boolean = false;
  private hasLines: boolean = false;

  constructor(
    private readonly context: CanvasRenderingContext2D,
    graphics: Graphics,
    private readonly matrix: Matrix,
    private readonly isMask: boolean,
    pixelGluing: boolean,
  ) {
    this.commands = graphics._commands;
    this.scaleX = matrix.__getAbsoluteScaleX();
    this.scaleY = matrix.__getAbsoluteScaleY();
    graphics.__getBounds(this.bounds);
    this.boxes =
      pixelGluing && this.commands.length <= LONGEST_GLUED
        ? PathAnalyzer.analyse(graphics, matrix, this.scaleX, this.scaleY, isMask)
        : null;
  }

  play(): void {
    const { commands, context, isMask } = this;
    this.placeFill();
    for (let i = 0; i < commands.length; i += 1 + command.ARGUMENTS_LENGTH[commands[i]]!) {
      const code: int = commands[i];
      switch (code) {
        case command.BEGIN_FILL:
        case command.BEGIN_GRADIENT_FILL:
        case command.BEGIN_BITMAP_FILL:
          this.endFill(i);
          if (isVisible(fillOpacity(commands, i, isMask))) this.fill = i;
          context.beginPath();
          context.moveTo(this.x, this.y);
          break;
        case command.END_FILL:
          this.endFill(i);
          break;
        case command.LINE_STYLE:
          this.isLined = !Number.isNaN(commands[i + 1]);
          this.hasLines = true;
          break;
        case command.LINE_GRADIENT_STYLE:
        case command.LINE_BITMAP_STYLE:
          this.hasLines = true;
          break;
        default:
          if (this.fill !== NONE) this.addToPath(i);
          if (code !== command.MOVE_TO) {
            this.hasPath = true;
            this.hasLines ||= this.isLined;
          }
          this.x = commands[i + command.ARGUMENTS_LENGTH[code]! - 1];
          this.y = commands[i + command.ARGUMENTS_LENGTH[code]!];
      }
    }
    this.endFill(commands.length);
  }

  private addToPath(i: int): void {
    const { commands: c, context } = this;
    switch (c[i]) {
      case command.MOVE_TO:
        return context.moveTo(c[i + 1], c[i + 2]);
      case command.LINE_TO:
        return context.lineTo(c[i + 1], c[i + 2]);
      case command.CURVE_TO:
        return context.quadraticCurveTo(c[i + 1], c[i + 2], c[i + 3], c[i + 4]);
      case command.CUBIC_CURVE_TO:
        return context.bezierCurveTo(c[i + 1], c[i + 2], c[i + 3], c[i + 4], c[i + 5], c[i + 6]);
    }
  }

  /** Paints the open fill, and then the lines that were drawn before the command at `to`. */
  private endFill(to: int): void {
    const isPainted = this.fill !== NONE && this.hasPath;
    if (isPainted) this.paintFill(this.fill);
    if (this.hasLines && !this.isMask) this.playLines(to);
    this.linesFrom = to;
    this.linesX = this.x;
    this.linesY = this.y;
    this.hasLines = this.hasPath = false;
    this.fill = NONE;
    if (isPainted) this.box++;
    this.placeFill();
  }

  /** The transform under which the path of the next fill is built. */
  private placeFill(): void {
    const box = this.boxes?.[this.box];
    this.transform(box ? PathAnalyzer.placeFill(glued, box, this.matrix, this.scaleX, this.scaleY) : this.matrix);
  }

  private transform({ a, b, c, d, tx, ty }: Matrix): void {
    this.context.setTransform(a, b, c, d, tx, ty);
  }

  private paintFill(at: int): void {
    const { commands, context } = this;
    if (this.isMask) context.fillStyle = '#000';
    else if (commands[at] === command.BEGIN_FILL)
      context.fillStyle = CSSColor.hexToString(commands[at + 1], Math.min(commands[at + 2], 1));
    else if (commands[at] === command.BEGIN_BITMAP_FILL) context.fillStyle = this.pattern(at);
    else {
      // The path was built already; the matrix reaches the gradient alone.
      const { a, b, c, d, tx, ty } = this.gradientMatrix(at);
      context.save();
      context.transform(a, b, c, d, tx, ty);
      context.fillStyle = this.gradient(at, null);
      context.fill('evenodd');
      context.restore();
      return;
    }
    context.fill('evenodd');
  }

  /** Every piece of a line has its own ends: there are no joints. */
  private playLines(to: int): void {
    const { commands: c, context } = this;
    let x = this.linesX;
    let y = this.linesY;
    let isEmpty = true;
    this.transform(this.matrix);
    context.beginPath();
    for (let i = this.linesFrom; i < to; i += 1 + command.ARGUMENTS_LENGTH[c[i]]!) {
      const code: int = c[i];
      switch (code) {
        case command.LINE_STYLE:
        case command.LINE_GRADIENT_STYLE:
        case command.LINE_BITMAP_STYLE:
          if (!isEmpty) context.stroke();
          isEmpty = true;
          context.beginPath();
          if (code === command.LINE_STYLE) this.setLine(i);
          else context.strokeStyle = code === command.LINE_BITMAP_STYLE ? this.pattern(i) : this.lineGradient(i);
          break;
        case command.MOVE_TO:
        case command.LINE_TO:
        case command.CURVE_TO:
        case command.CUBIC_CURVE_TO:
          if (this.wasLined && code !== command.MOVE_TO) {
            context.moveTo(x, y);
            this.addToPath(i);
            isEmpty = false;
          }
          x = c[i + command.ARGUMENTS_LENGTH[code]! - 1];
          y = c[i + command.ARGUMENTS_LENGTH[code]!];
      }
    }
    if (!isEmpty) context.stroke();
  }

  private setLine(at: int): void {
    const { context, scaleX, scaleY } = this;
    const [thickness, color, alpha, , , caps] = this.commands.slice(at + 1, at + 7);
    this.wasLined = !Number.isNaN(thickness);
    if (!this.wasLined) return;
    // Never thinner than a pixel of the canvas.
    if (thickness * scaleX < 1) context.lineWidth = 1 / (scaleX || 1);
    else if (thickness * scaleY < 1) context.lineWidth = 1 / (scaleY || 1);
    else context.lineWidth = thickness;
    context.lineCap = caps === 'none' ? 'butt' : caps ? (caps.toLowerCase() as CanvasLineCap) : 'round';
    context.strokeStyle = CSSColor.hexToString(color, alpha);
  }

  private pattern(at: int): CanvasPattern {
    const [bitmap, matrix, repeat, smooth] = this.commands.slice(at + 1, at + 5) as [
      BitmapData,
      Matrix,
      boolean,
      boolean,
    ];
    const pattern = bitmapPattern(this.context, bitmap, repeat);
    const { a, b, c, d, tx, ty } = matrix ?? IDENTITY;
    pattern.setTransform({ a, b, c, d, e: tx, f: ty });
    this.context.imageSmoothingEnabled = smooth;
    return pattern;
  }

  /** Valid until the next call. */
  private gradientMatrix(at: int): Matrix {
    const type: string = this.commands[at + 1];
    const given: Matrix | null = this.commands[at + 5];
    const { width, height } = this.bounds;
    const m = gradientMatrix;
    if (given) m.__copyFrom(given);
    else if (type === GradientType.LINEAR) m.createGradientBox(2 * width, 2 * height, 0, -width, -height);
    else m.createGradientBox(200, 200, 0, -100, -100);
    // A flat gradient would paint nothing.
    if ((m.a === 0 || m.d === 0) && (m.b === 0 || m.c === 0)) {
      m.b ||= -2 * Math.PI;
      m.c ||= -2 * Math.PI;
    }
    return m;
  }

  /** The canvas knows no transforms of line colours, so the gradient is made in its place. */
  private lineGradient(at: int): CanvasGradient {
    return this.gradient(at, this.gradientMatrix(at));
  }

  private gradient(at: int, matrix: Matrix | null): CanvasGradient {
    const [type, colors, alphas, ratios, , , , focalPoint] = this.commands.slice(at + 1, at + 9) as any[];
    const isLinear = type === GradientType.LINEAR;
    // The focal point lies within the circle.
    start.__setTo(GRADIENT_RADIUS * (isLinear ? -1 : Math.min(Math.max(focalPoint, -1), 1) || 0), 0);
    end.__setTo(isLinear ? GRADIENT_RADIUS : 0, 0);
    matrix?.__transformPointInPlace(start);
    matrix?.__transformPointInPlace(end);
    const radius = GRADIENT_RADIUS * (matrix?.__getAbsoluteScaleX() ?? 1);
    const gradient = isLinear
      ? this.context.createLinearGradient(start.x, start.y, end.x, end.y)
      : this.context.createRadialGradient(start.x, start.y, 0, end.x, end.y, radius);
    const count = Math.min(colors.length, alphas.length, ratios.length);
    for (let i = 0; i < count; i++) {
      gradient.addColorStop(Math.min(Math.max(ratios[i] / 255, 0), 1) || 0, CSSColor.hexToString(colors[i], alphas[i]));
      // What comes after the end of the gradient is not seen.
      if (ratios[i] >= 255) break;
    }
    return gradient;
  }
}

const IDENTITY = new Matrix();
