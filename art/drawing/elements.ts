/** What an SVG file holds, whoever has saved it: which parts of it are seen, where, and in which styles. */
import { optimize, type XastElement as Element, type XastParent } from 'svgo/browser';
import svgpath from 'svgpath';
import { Matrix } from '../../src/core/geom/Matrix';
import { DIAGONAL, EIGHTH } from '../../src/swf/author/Outline';

/** Whatever an editor writes as styles, classes and forms comes out as attributes and paths. */
export function parse(source: string): XastParent {
  let root!: XastParent;
  optimize(source, {
    plugins: [
      { name: 'inlineStyles', params: { onlyMatchedOnce: false, removeMatchedSelectors: false } },
      'convertStyleToAttrs',
      'removeXlink',
      'convertShapeToPath',
      { name: 'convertColors', params: { shortname: false } },
      { name: 'take', fn: tree => void (root = tree) },
    ],
  });
  return root;
}

export const elementsOf = ({ children }: XastParent): Element[] => children.filter(child => child.type === 'element');

export const drawn = new Set(['path', 'rect', 'ellipse', 'circle']);
const known = new Set([...drawn, 'g', 'use']);
/** What no browser shows where it stands. */
const unseen = /:|^(defs|title|desc|metadata|style|symbol|marker|pattern|clipPath|mask|filter|\w+Gradient)$/;

/** What a browser does and a movie doesn't, and what helps. */
const refused: Readonly<Record<string, string>> = {
  'clip-path': 'cut the paths themselves',
  mask: 'cut the paths themselves, or fade them with a gradient',
  filter: 'draw soft edges with gradients',
  marker: 'draw it as a path',
  'marker-start': 'draw it as a path',
  'marker-mid': 'draw it as a path',
  'marker-end': 'draw it as a path',
  'stroke-dasharray': 'draw each dash',
  'vector-effect': 'lines grow with what they are part of. Take it away, and choose the width that fits',
  'transform-origin': 'write the point into the transform, as in rotate(30, 70, 50)',
  'mix-blend-mode': 'choose colours that look so without it',
};

export function check({ name, attributes }: Element): void {
  if (!known.has(name)) throw new Error(`movies don't show <${name}>. Turn it into paths and groups.`);
  // Styles that are no attributes stay where they were.
  const styles = Object.fromEntries(
    Array.from((attributes.style ?? '').matchAll(/([\w-]+) *: *([^;]+)/g), m => m.slice(1)),
  );
  for (const [key, help] of Object.entries(refused)) {
    const value = attributes[key] ?? styles[key] ?? 'none';
    if (!/^(none|0|normal)$/.test(value)) throw new Error(`movies don't do ${key}="${value}": ${help}.`);
  }
}

/** A number, or a share such as "40%". */
export function numberOf(text: string): number {
  const number = text.endsWith('%') ? parseFloat(text) / 100 : Number(text.replace(/px$/, ''));
  if (Number.isNaN(number)) throw new Error(`"${text}" is no number of pixels.`);
  return number;
}

/** A number of pixels. */
export function lengthOf(text: string): number {
  const number = numberOf(text);
  if (number && text.endsWith('%')) throw new Error(`"${text}" is a share of the page. Write how many pixels it is.`);
  return number;
}

export function matrixOf(transform = ''): Matrix {
  const ends: number[] = [];
  const steps = svgpath('M0 0l1 0 0 1').transform(transform.replace(/px|deg/g, ''));
  steps.iterate(([, ...end]) => void ends.push(...(end as number[])));
  const [tx, ty, a, b, c, d] = ends;
  return new Matrix(a, b, c, d, tx, ty);
}

/** Where an element stands, as a transform. */
export function transformOf({ name, attributes }: Element): string {
  const { transform = '' } = attributes;
  const [x, y] = name === 'use' ? [lengthOf(attributes.x ?? '0'), lengthOf(attributes.y ?? '0')] : [0, 0];
  return x || y ? `${transform} translate(${x} ${y})` : transform;
}

export type Attributes = Readonly<Record<string, string>>;
/** What paths get from the groups around them. */
const inherited = /^(fill|fill-opacity|fill-rule|stroke|stroke-(opacity|width|linecap)|paint-order)$/;
export const stylesOf = ({ attributes }: Element, outer: Attributes): Attributes => ({
  ...outer,
  ...Object.fromEntries(Object.entries(attributes).filter(([key]) => inherited.test(key))),
});

/** What an element gets from those around it. */
export interface Surroundings {
  matrix: Matrix;
  opacity: number;
  styles: Attributes;
}

/** For what an element holds. */
export function within(around: Surroundings, element: Element): Surroundings {
  const matrix = matrixOf(transformOf(element));
  matrix.concat(around.matrix);
  const opacity = around.opacity * numberOf(element.attributes.opacity ?? '1');
  return { matrix, opacity, styles: stylesOf(element, around.styles) };
}

export interface Part {
  element: Element;
  around: Surroundings;
}

/** What a browser shows of an element, from back to front. */
export function visibleIn(top: Element): Element[] {
  const visible = (drawn.has(top.name) || top.name === 'use' ? [top] : elementsOf(top)).filter(
    ({ name, attributes }) => !unseen.test(name) && attributes.display !== 'none' && attributes.visibility !== 'hidden',
  );
  visible.forEach(check);
  return visible;
}

/** A path that is less than opaque, and has a line that would shine through it: in a group that is faded in its place. */
function faded(element: Element, { styles }: Surroundings): Element {
  const { opacity = '1', ...attributes } = element.attributes;
  const { fill, stroke = 'none' } = stylesOf(element, styles);
  if (!drawn.has(element.name) || numberOf(opacity) === 1 || fill === 'none' || stroke === 'none') return element;
  return { ...element, name: 'g', attributes: { opacity }, children: [{ ...element, attributes }] };
}

/** Takes groups apart, but for those that are less than opaque. */
export const partsOf = (top: Element, around: Surroundings): Part[] =>
  visibleIn(top).flatMap(element =>
    element.name === 'g' && !element.attributes.opacity
      ? partsOf(element, within(around, element))
      : { element: faded(element, around), around },
  );

/** A form as a path. Each round corner is a quarter of an ellipse in two curves. */
export function outlineOf({ name, attributes }: Element): string {
  if (name === 'path') return attributes.d ?? '';
  const n = (...keys: string[]): number => lengthOf(attributes[keys.find(key => key in attributes) ?? ''] ?? '0');
  const [width, height] = [n('width') || 2 * n('rx', 'r'), n('height') || 2 * n('ry', 'r')];
  const [rx, ry] = [Math.min(n('rx', 'r', 'ry'), width / 2), Math.min(n('ry', 'r', 'rx'), height / 2)];
  const [x, y] = name === 'rect' ? [n('x'), n('y')] : [n('cx') - rx, n('cy') - ry];
  const [right, bottom] = [x + width, y + height];
  const corners = [
    [right - rx, y + ry, 0, -1],
    [right - rx, bottom - ry, 1, 0],
    [x + rx, bottom - ry, 0, 1],
    [x + rx, y + ry, -1, 0],
  ] as const;
  const edges = corners.map(([cx, cy, dx, dy]) => {
    const at = (along: number, across: number): string =>
      `${cx + rx * (dx * along - dy * across)} ${cy + ry * (dy * along + dx * across)} `;
    return `L${at(1, 0)}Q${at(1, EIGHTH)}${at(DIAGONAL, DIAGONAL)}${at(EIGHTH, 1)}${at(0, 1)}`;
  });
  return `M${x + rx} ${y}${edges.join('')}Z`;
}
