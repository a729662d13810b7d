/** Reads the paths of an SVG, and tells which of their contours are holes. */
import type { Matrix } from '../../src/core/geom/Matrix';

/** A line to (x, y), or a curve that (cx, cy) pulls. */
export interface Edge {
  cx?: number;
  cy?: number;
  x: number;
  y: number;
}

export interface Contour {
  x: number;
  y: number;
  edges: Edge[];
  isClosed: boolean;
}

/** Reads `d`. Letters: M L H V Q Z and their small forms, which count from the pen. */
export function readPath(d: string): Contour[] {
  const contours: Contour[] = [];
  let [x, y] = [0, 0];
  let contour: Contour | undefined;
  for (const [, letter, list] of d.matchAll(/([a-zA-Z])([^a-zA-Z]*)/g)) {
    const numbers = (list!.match(/-?(?:\d+\.?\d*|\.\d+)(?:e-?\d+)?/g) ?? []).map(Number);
    const command = letter!.toUpperCase();
    const isRelative = letter !== command;
    if (command === 'Z') {
      if (contour) {
        contour.isClosed = true;
        [x, y] = [contour.x, contour.y];
      }
      contour = undefined;
      continue;
    }
    const size = { M: 2, L: 2, H: 1, V: 1, Q: 4 }[command];
    if (!size || numbers.length % size)
      throw new Error(
        `The path "${d.slice(0, 40)}" has "${letter}" with ${numbers.length} numbers; known are M, L, H, V, Q and Z.`,
      );
    for (let i = 0; i < numbers.length; i += size) {
      const [fromX, fromY] = isRelative ? [x, y] : [0, 0];
      const n = (at: number): number => numbers[i + at]!;
      if (command === 'M' && i === 0) {
        x = fromX + n(0);
        y = fromY + n(1);
        contour = undefined;
        continue;
      }
      if (!contour) contours.push((contour = { x, y, edges: [], isClosed: false }));
      const edge: Edge = { x, y };
      if (command === 'Q') Object.assign(edge, { cx: fromX + n(0), cy: fromY + n(1) });
      if (command !== 'V') edge.x = fromX + n(size === 4 ? 2 : 0);
      if (command !== 'H') edge.y = fromY + n(size === 4 ? 3 : size - 1);
      contour.edges.push(edge);
      ({ x, y } = edge);
    }
  }
  return contours;
}

/** The contours in their place. */
export function moved(contours: readonly Contour[], { a, b, c, d, tx, ty }: Matrix): Contour[] {
  const at = (x: number, y: number) => ({ x: a * x + c * y + tx, y: b * x + d * y + ty });
  return contours.map(contour => ({
    ...at(contour.x, contour.y),
    isClosed: contour.isClosed,
    edges: contour.edges.map(({ cx, cy, x, y }) => {
      if (cx === undefined) return at(x, y);
      const control = at(cx, cy!);
      return { cx: control.x, cy: control.y, ...at(x, y) };
    }),
  }));
}

type Corner = readonly [x: number, y: number];

/** Corners along a contour, four for each curve. */
function cornersOf({ x, y, edges }: Contour): Corner[] {
  const corners: Corner[] = [[x, y]];
  let from: Corner = [x, y];
  for (const edge of edges) {
    if (edge.cx !== undefined)
      for (const t of [0.25, 0.5, 0.75]) {
        const [p, q, r] = [(1 - t) * (1 - t), 2 * t * (1 - t), t * t];
        corners.push([p * from[0] + q * edge.cx + r * edge.x, p * from[1] + q * edge.cy! + r * edge.y]);
      }
    corners.push((from = [edge.x, edge.y]));
  }
  return corners;
}

/** The box around contours. */
export function boxOf(contours: readonly Contour[]): { x: number; y: number; width: number; height: number } {
  const sides = [Infinity, Infinity, -Infinity, -Infinity] as [number, number, number, number];
  const add = (x: number, y: number): void => {
    sides[0] = Math.min(sides[0], x);
    sides[1] = Math.min(sides[1], y);
    sides[2] = Math.max(sides[2], x);
    sides[3] = Math.max(sides[3], y);
  };
  /** Where a curve turns back on one axis. */
  const turn = (from: number, control: number, to: number): number => {
    const t = (from - control) / (from - 2 * control + to);
    return t > 0 && t < 1 ? (1 - t) * (1 - t) * from + 2 * t * (1 - t) * control + t * t * to : from;
  };
  for (const contour of contours) {
    let { x, y } = contour;
    add(x, y);
    for (const edge of contour.edges) {
      if (edge.cx !== undefined) add(turn(x, edge.cx, edge.x), turn(y, edge.cy!, edge.y));
      ({ x, y } = edge);
      add(x, y);
    }
  }
  return { x: sides[0], y: sides[1], width: sides[2] - sides[0], height: sides[3] - sides[1] };
}

/** Twice the area; its sign tells the direction. */
const areaOf = (corners: readonly Corner[]): number =>
  corners.reduce((sum, [x, y], i) => {
    const [nextX, nextY] = corners[(i + 1) % corners.length]!;
    return sum + x * nextY - nextX * y;
  }, 0);

function isWithin([x, y]: Corner, corners: readonly Corner[]): boolean {
  let isInside = false;
  for (let i = 0, j = corners.length - 1; i < corners.length; j = i++) {
    const [x1, y1] = corners[i]!;
    const [x2, y2] = corners[j]!;
    if (y1 > y !== y2 > y && x < ((x2 - x1) * (y - y1)) / (y2 - y1) + x1) isInside = !isInside;
  }
  return isInside;
}

/**
 * A movie leaves out what lies twice within one fill; an SVG fills it. So contours that are filled all the way come one by one,
 * each with the holes in it: contours within it that run the other way.
 */
export function withHoles(contours: readonly Contour[]): Contour[][] {
  const all = contours
    .map(contour => {
      const corners = cornersOf(contour);
      return { contour, corners, area: areaOf(corners), holes: [] as Contour[] };
    })
    .filter(({ area }) => area !== 0);
  const outer: typeof all = [];
  for (const one of all) {
    // Neighbours may touch; most of a contour's corners tell where it lies.
    const around = all.filter(
      other =>
        other !== one &&
        Math.abs(other.area) > Math.abs(one.area) &&
        one.corners.filter(corner => isWithin(corner, other.corners)).length > one.corners.length * 0.9,
    );
    const outside = around.reduce((turns, { area }) => turns + Math.sign(area), 0);
    if (outside === 0) outer.push(one);
    else if (outside + Math.sign(one.area) === 0)
      around.reduce((a, b) => (Math.abs(a.area) < Math.abs(b.area) ? a : b)).holes.push(one.contour);
  }
  return outer.map(({ contour, holes }) => [contour, ...holes]);
}
