import { Matrix } from '../../core/geom/Matrix';
import { Rectangle } from '../../core/geom/Rectangle';
import { Bounds } from '../../core/utils/Bounds';
import { as3 } from '../../kernel/class';
import { connectBoxes } from './connectBoxes';
import type { Graphics } from './Graphics';
import * as command from './graphicsCommands';
import { PathBounds } from './PathBounds';

/** The box of a fill's path, and how far it must grow to close the seams. */
export class FillBox extends Bounds {
  /** The fill's opacity. */
  strength: number = 1;
  /**
   * For each side, the distance from here to the edge of the fill below that it touches: positive for a gap, NaN where there is
   * no such fill. */
  left: number = NaN;
  top: number = NaN;
  right: number = NaN;
  bottom: number = NaN;

  free(): void {
    this.left = this.top = this.right = this.bottom = NaN;
  }
}

/** How far a fill reaches below its neighbour's edge, in pixels of the canvas. */
const OVERLAP = 0.8;
/** A change of size from which on the boxes are connected anew, in pixels of the canvas. */
const RESIZED = 2 + OVERLAP + 2;

interface Analysis {
  boxes: FillBox[];
  /** The size, on the canvas, at which the shape was painted last. */
  width: number;
  height: number;
}

/** The opacity of a fill, by the place of its command; of a gradient, that of its strongest colour. */
export function fillOpacity(commands: any[], at: int, isMask: boolean): number {
  if (isMask || commands[at] === command.BEGIN_BITMAP_FILL) return 1;
  return commands[at] === command.BEGIN_FILL ? commands[at + 2] : Math.max(0, ...commands[at + 3]);
}

/** Fills below this opacity are not painted. */
export const isVisible = (opacity: number): boolean => opacity >= 0.005;

const bounds = new Rectangle();
const path = new PathBounds();

/**
 * Two fills that share an edge each cover the pixels there only in part, and what is below shines through. So the later one is
 * painted a little larger, under the edge of the earlier one. This finds out which fills touch, by their boxes.
 */
export class PathAnalyzer {
  static {
    as3(this, 'flash.__native.renderer.canvas::PathAnalyzer');
  }

  /** By the drawings of movies' shapes, which don't change. */
  private static readonly analyses = new Map<Graphics, Analysis>();

  /** The boxes of all fills that are painted, in their order. */
  static analyse(graphics: Graphics, matrix: Matrix, scaleX: number, scaleY: number, isMask: boolean): FillBox[] {
    const { width, height } = graphics.__getBounds(bounds.__identity(), matrix);
    // Drawn into, it is no longer the movie's shape.
    const isShape = graphics._sourceTag !== null && !isMask;
    const known = isShape ? PathAnalyzer.analyses.get(graphics) : undefined;
    if (known) {
      const isResized = Math.abs(known.width - width) >= RESIZED || Math.abs(known.height - height) >= RESIZED;
      if (isResized) connectBoxes(known.boxes, scaleX, scaleY);
      known.width = width;
      known.height = height;
      return known.boxes;
    }
    const boxes = findBoxes(graphics._commands, isMask);
    connectBoxes(boxes, scaleX, scaleY);
    if (isShape) PathAnalyzer.analyses.set(graphics, { boxes, width, height });
    return boxes;
  }

  /** The matrix under which a fill grows as far as its box says. */
  static placeFill(out: Matrix, box: FillBox, matrix: Matrix, scaleX: number, scaleY: number): Matrix {
    const reach = OVERLAP * Math.min(box.strength, 1);
    const left = box.left + reach / scaleX || 0;
    const right = box.right + reach / scaleX || 0;
    const top = box.top + reach / scaleY || 0;
    const bottom = box.bottom + reach / scaleY || 0;
    const growthX = left || right ? 1 + (left + right) / box.width : 1;
    const growthY = top || bottom ? 1 + (top + bottom) / box.height : 1;
    out.__setTo(growthX, 0, 0, growthY, box.xMin * (1 - growthX) - left, box.yMin * (1 - growthY) - top);
    return out.__concat(matrix);
  }

  /** Forgets the shapes of the movie with the hash. */
  static __clearMemory(hash: string): void {
    for (const graphics of PathAnalyzer.analyses.keys())
      if (graphics._sourceTag?.root?.getHash?.() === hash) PathAnalyzer.analyses.delete(graphics);
  }
}

function findBoxes(c: any[], isMask: boolean): FillBox[] {
  const boxes: FillBox[] = [];
  let strength = 0;
  const endFill = (): void => {
    if (isVisible(strength) && !path.__isSentinels()) {
      const box = new FillBox();
      box.__copyFrom(path);
      box.strength = strength;
      boxes.push(box);
    }
    strength = 0;
    path.setToSentinels();
    path.moveTo(path.x, path.y);
  };
  path.clear();
  for (let i = 0; i < c.length; i += 1 + command.ARGUMENTS_LENGTH[c[i]]!) {
    switch (c[i]) {
      case command.BEGIN_FILL:
      case command.BEGIN_GRADIENT_FILL:
      case command.BEGIN_BITMAP_FILL:
        endFill();
        strength = fillOpacity(c, i, isMask);
        break;
      case command.END_FILL:
        endFill();
        break;
      case command.MOVE_TO:
        path.moveTo(c[i + 1], c[i + 2]);
        break;
      case command.LINE_TO:
        path.lineTo(c[i + 1], c[i + 2]);
        break;
      case command.CURVE_TO:
        path.curveTo(c[i + 1], c[i + 2], c[i + 3], c[i + 4]);
        break;
      case command.CUBIC_CURVE_TO:
        path.cubicCurveTo(c[i + 1], c[i + 2], c[i + 3], c[i + 4], c[i + 5], c[i + 6]);
    }
  }
  endFill();
  return boxes;
}
