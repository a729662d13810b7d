/** Reads the paths of an SVG, and tells which of their contours are holes. */
import cubic2quad from 'cubic2quad';
import svgpath from 'svgpath';
import { Matrix } from '../../src/core/geom/Matrix';
import { reachOf } from '../../src/swf/author/Outline';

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

/** How far curves may stray from those of the file, in pixels: movies count in steps of 0.05. */
const NEAR = 0.02;

/** Reads `d`, placed by the matrix. Arcs and curves of the third degree become several of the second. */
export function readPath(text: string, { a, b, c, d, tx, ty } = new Matrix()): Contour[] {
  const path = svgpath(text).abs().unshort().unarc().matrix([a, b, c, d, tx, ty]);
  if (path.err) throw new Error(`the path "${text.slice(0, 40)}" is damaged. ${path.err}`);
  const contours: Contour[] = [];
  let contour: Contour | undefined;
  path.iterate(([letter, ...numbers], _, x, y) => {
    if (letter === 'M' || letter === 'Z') {
      if (contour && letter === 'Z') contour.isClosed = true;
      contour = undefined;
      return;
    }
    if (!contour) contours.push((contour = { x, y, edges: [], isClosed: false }));
    const { edges } = contour;
    const n = numbers as number[];
    if (letter === 'H') edges.push({ x: n[0]!, y });
    else if (letter === 'V') edges.push({ x, y: n[0]! });
    else if (letter === 'L') edges.push({ x: n[0]!, y: n[1]! });
    else
      for (const rest = letter === 'C' ? cubic2quad(x, y, ...n, NEAR).slice(2) : n; rest.length;) {
        const [cx, cy, endX, endY] = rest.splice(0, 4) as [number, number, number, number];
        edges.push({ cx, cy, x: endX, y: endY });
      }
  });
  return contours;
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
  const [xs, ys]: number[][] = [[], []];
  for (const { x: startX, y: startY, edges } of contours) {
    let [fromX, fromY] = [startX, startY];
    for (const { x, y, cx = x, cy = y } of edges) {
      xs!.push(...reachOf(fromX, cx, x));
      ys!.push(...reachOf(fromY, cy, y));
      [fromX, fromY] = [x, y];
    }
  }
  const [x, y] = [Math.min(...xs!), Math.min(...ys!)];
  return { x, y, width: Math.max(...xs!) - x, height: Math.max(...ys!) - y };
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
