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

/** How often corners run around a place, one way or the other. */
function turnsAround([x, y]: Corner, corners: readonly Corner[]): int {
  let turns = 0;
  for (let i = 0, j = corners.length - 1; i < corners.length; j = i++) {
    const [x1, y1] = corners[i]!;
    const [x2, y2] = corners[j]!;
    if (y1 > y !== y2 > y && x < ((x2 - x1) * (y - y1)) / (y2 - y1) + x1) turns += y2 > y1 ? 1 : -1;
  }
  return turns;
}

const isWithin = (place: Corner, corners: readonly Corner[]): boolean => turnsAround(place, corners) % 2 !== 0;

/** How far from a crossing a hole is looked for, in pixels, and how far it must reach from there: nobody sees smaller ones. */
const BESIDE = 3;
const SEEN = 1;

/** Places on all sides of each point where outlines cross. */
function besideCrossings(outlines: readonly (readonly Corner[])[]): Corner[] {
  const sides = outlines
    .flatMap(corners =>
      corners.map(([x, y], i) => {
        const [endX, endY] = corners[(i + 1) % corners.length]!;
        return { x, y, dx: endX - x, dy: endY - y, left: Math.min(x, endX), right: Math.max(x, endX) };
      }),
    )
    .sort((a, b) => a.left - b.left);
  const places: Corner[] = [];
  sides.forEach((a, i) => {
    for (let j = i + 1; j < sides.length && sides[j]!.left < a.right; j++) {
      const b = sides[j]!;
      const cross = a.dx * b.dy - a.dy * b.dx;
      const onA = ((b.x - a.x) * b.dy - (b.y - a.y) * b.dx) / cross;
      const onB = ((b.x - a.x) * a.dy - (b.y - a.y) * a.dx) / cross;
      if (!(onA > 0 && onA < 1 && onB > 0 && onB < 1)) continue;
      const [ofA, ofB] = [BESIDE / Math.hypot(a.dx, a.dy), BESIDE / Math.hypot(b.dx, b.dy)];
      for (const [p, q] of [
        [ofA, ofB],
        [ofA, -ofB],
        [-ofA, ofB],
        [-ofA, -ofB],
      ] as const)
        places.push([a.x + onA * a.dx + p * a.dx + q * b.dx, a.y + onA * a.dy + p * a.dy + q * b.dy]);
    }
  });
  return places;
}

interface Ring {
  contour: Contour;
  corners: readonly Corner[];
  area: number;
  holes: Ring[];
}

/** Refuses what a movie would show with a hole, because a contour runs around it twice. */
function checkHoles(rings: readonly Ring[], fills: readonly (readonly Ring[])[]): void {
  const isHole = (place: Corner): boolean =>
    rings.reduce((turns, { corners }) => turns + turnsAround(place, corners), 0) !== 0 &&
    fills.every(fill => fill.filter(({ corners }) => isWithin(place, corners)).length % 2 === 0);
  for (const [x, y] of besideCrossings(rings.map(({ corners }) => corners)))
    if ([0, -SEEN, SEEN].every(far => isHole([x + far, y]) && isHole([x, y + far])))
      throw new Error(
        `a path crosses itself, which would leave a hole near (${Math.round(x)}, ${Math.round(y)}). Unite the path.`,
      );
}

/**
 * A movie leaves out what lies twice within one fill; an SVG fills it. So contours that are filled all the way come one by one,
 * each with the holes in it: contours within it that run the other way.
 */
export function withHoles(contours: readonly Contour[]): Contour[][] {
  const rings = contours.map((contour): Ring => {
    const corners = cornersOf(contour);
    return { contour, corners, area: areaOf(corners), holes: [] };
  });
  const all = rings.filter(({ area }) => area !== 0);
  const outer: Ring[] = [];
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
      around.reduce((a, b) => (Math.abs(a.area) < Math.abs(b.area) ? a : b)).holes.push(one);
  }
  const fills = outer.map(ring => [ring, ...ring.holes]);
  checkHoles(rings, fills);
  return fills.map(fill => fill.map(({ contour }) => contour));
}
