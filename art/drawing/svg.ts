/**
 * Takes drawings over from SVG files: paths, rectangles and ellipses with colours, gradients and lines; groups, `use` and SVGs within
 * the SVG, which clip nothing here. Texts are left out.
 *
 *     const sheet = new Sheet(heroes);
 *     const head = sheet.draw(movie, 'HERO1_MONKEY.head');
 */
import { Matrix } from '../../src/core/geom/Matrix';
import type { Rectangle } from '../../src/core/geom/Rectangle';
import type { Character } from '../../src/swf/author/Character';
import type { Movie } from '../../src/swf/author/Movie';
import type { Outline } from '../../src/swf/author/Outline';
import { linear, radial, type Color, type Paint } from '../../src/swf/author/styles';
import { boxOf, moved, readPath, withHoles, type Contour } from './contours';

interface Element {
  name: string;
  attributes: Record<string, string>;
  children: Element[];
}

function parse(source: string): Element {
  const root: Element = { name: '', attributes: {}, children: [] };
  const open = [root];
  for (const [, end, name, list, isEmpty] of source.matchAll(/<(\/?)([a-zA-Z]+)((?:\s+[\w:-]+="[^"]*")*)\s*(\/?)>/g)) {
    if (end) {
      open.pop();
      continue;
    }
    const attributes = Object.fromEntries(
      Array.from(list!.matchAll(/([\w:-]+)="([^"]*)"/g), ([, key, text]) => [key, text]),
    );
    const element: Element = { name: name!, attributes, children: [] };
    open[open.length - 1]!.children.push(element);
    if (!isEmpty) open.push(element);
  }
  return root;
}

const numbersOf = (text = ''): number[] => (text.match(/-?[\d.]+(?:e-?\d+)?/g) ?? []).map(Number);

function matrixOf(transform = ''): Matrix {
  const result = new Matrix();
  // The last one is done first.
  for (const [, name, list] of [...transform.matchAll(/(\w+)\(([^)]*)\)/g)].reverse()) {
    const [a = 0, b, c = 0, d = 0, e = 0, f = 0] = numbersOf(list);
    if (name === 'translate') result.translate(a, b ?? 0);
    else if (name === 'scale') result.scale(a, b ?? a);
    else if (name === 'matrix') result.concat(new Matrix(a, b, c, d, e, f));
    else if (name === 'rotate') {
      result.translate(-(b ?? 0), -c);
      result.rotate((a * Math.PI) / 180);
      result.translate(b ?? 0, c);
    } else throw new Error(`transform="${transform}": known are translate, scale, rotate and matrix.`);
  }
  return result;
}

/** An SVG within the SVG shows its `viewBox` in its own box, in the middle. */
function matrixOfSVG({ x = '0', y = '0', width, height, viewBox }: Readonly<Record<string, string>>): Matrix {
  const [left = 0, top = 0, w = 1, h = 1] = numbersOf(viewBox);
  const matrix = new Matrix(1, 0, 0, 1, -left, -top);
  if (viewBox && width && height) {
    const scale = Math.min(+width / w, +height / h);
    matrix.scale(scale, scale);
    matrix.translate((+width - w * scale) / 2, (+height - h * scale) / 2);
  }
  matrix.translate(+x, +y);
  return matrix;
}

/** What a drawing gets from the groups around it. */
interface Surroundings {
  matrix: Matrix;
  opacity: number;
}
const none: Surroundings = { matrix: new Matrix(), opacity: 1 };

/** Where an element stands in its parent. */
function placeOf({ name, attributes }: Element): Matrix {
  if (name === 'svg') return matrixOfSVG(attributes);
  const { transform = '', x = '0', y = '0' } = attributes;
  return matrixOf(name === 'use' ? `${transform} translate(${x} ${y})` : transform);
}

/** For what an element holds. */
function within(around: Surroundings, element: Element): Surroundings {
  const matrix = placeOf(element);
  matrix.concat(around.matrix);
  return { matrix, opacity: around.opacity * +(element.attributes.opacity ?? 1) };
}

const drawn = new Set(['path', 'rect', 'ellipse', 'circle']);
const groups = new Set(['g', 'svg']);

/** A path, and what it gets from around it. */
interface Path {
  element: Element;
  around: Surroundings;
}

function contoursOf({ name, attributes }: Element): Contour[] {
  const n = (key: string): number => +(attributes[key] ?? 0);
  if (name === 'path') return readPath(attributes.d!);
  const isRound = name !== 'rect';
  const rx = isRound ? n('rx') || n('r') : n('rx') || n('ry');
  const ry = isRound ? n('ry') || n('r') : n('ry') || rx;
  const [x, y] = isRound ? [n('cx') - rx, n('cy') - ry] : [n('x'), n('y')];
  const [right, bottom] = isRound ? [x + 2 * rx, y + 2 * ry] : [x + n('width'), y + n('height')];
  if (!rx) return readPath(`M${x} ${y}H${right}V${bottom}H${x}Z`);
  // Each corner is a quarter of an ellipse in two curves.
  const corners = [
    [right - rx, y + ry, 0, -1],
    [right - rx, bottom - ry, 1, 0],
    [x + rx, bottom - ry, 0, 1],
    [x + rx, y + ry, -1, 0],
  ] as const;
  const [EIGHTH, DIAGONAL] = [Math.tan(Math.PI / 8), Math.SQRT1_2];
  const edges = corners.flatMap(([cx, cy, dx, dy]) => {
    const at = (along: number, across: number) =>
      [cx + rx * (dx * along - dy * across), cy + ry * (dy * along + dx * across)] as const;
    const curve = (control: readonly [number, number], end: readonly [number, number]) => ({
      cx: control[0],
      cy: control[1],
      x: end[0],
      y: end[1],
    });
    const [startX, startY] = at(1, 0);
    return [{ x: startX, y: startY }, curve(at(1, EIGHTH), at(DIAGONAL, DIAGONAL)), curve(at(EIGHTH, 1), at(0, 1))];
  });
  return [{ x: x + rx, y, edges, isClosed: true }];
}

/** A file of drawings, found by their ids. */
export class Sheet {
  private readonly elements = new Map<string, Element>();
  private readonly made = new WeakMap<Movie, Map<string, Character>>();

  constructor(source: string) {
    const add = (element: Element, fillRule?: string): void => {
      const { attributes } = element;
      if (attributes.id) this.elements.set(attributes.id, element);
      // Of what paths inherit, only this is in use.
      if (fillRule) attributes['fill-rule'] ??= fillRule;
      for (const child of element.children) add(child, attributes['fill-rule']);
    };
    add(parse(source));
  }

  /** The ids of all groups. */
  get names(): string[] {
    return [...this.elements].filter(([, { name }]) => name === 'g' || name === 'svg').map(([id]) => id);
  }

  /**
   * A drawing as a character, with its own origin, wherever the sheet shows it. What it takes from elsewhere with `use`, and groups that
   * are less than opaque, are characters of their own; a drawing without those is one shape. What lies outside the window is never seen.
   */
  draw(movie: Movie, id: string, window?: Rectangle): Character {
    let characters = this.made.get(movie);
    if (!characters) this.made.set(movie, (characters = new Map()));
    let character = characters.get(id);
    if (!character) characters.set(id, (character = this.assemble(movie, this.find(id), window)));
    return character;
  }

  /** Draws everything with the pen, as a part of one shape: for what never moves. */
  trace(pen: Outline, id: string, matrix: Matrix = none.matrix): void {
    const visit = (element: Element, around: Surroundings): void => {
      if (drawn.has(element.name)) return this.paint(pen, element, around);
      const inner = within(around, element);
      if (element.name === 'use') visit(this.target(element), inner);
      else if (groups.has(element.name)) for (const child of element.children) visit(child, inner);
    };
    const top = this.find(id);
    for (const child of drawn.has(top.name) ? [top] : top.children) visit(child, { ...none, matrix });
  }

  /**
   * What a drawing takes from elsewhere with `use`, from back to front, each with the transforms that place it, from the outermost group
   * inwards, and its own opacity.
   */
  uses(id: string): { id: string; transforms: string[]; opacity: number }[] {
    const visit = ({ name, attributes, children }: Element, outer: readonly string[]): ReturnType<Sheet['uses']> => {
      const transforms = attributes.transform ? [...outer, attributes.transform] : [...outer];
      return name === 'use'
        ? [{ id: attributes.href!.slice(1), transforms, opacity: Number(attributes.opacity ?? 1) }]
        : children.flatMap(child => visit(child, transforms));
    };
    return this.find(id).children.flatMap(child => visit(child, []));
  }

  private find(id: string): Element {
    const element = this.elements.get(id);
    if (!element) throw new Error(`The SVG file with "${this.names.pop()}" has no drawing "${id}".`);
    return element;
  }

  private target({ attributes }: Element): Element {
    return this.find(attributes.href!.slice(1));
  }

  private assemble(movie: Movie, top: Element, window?: Rectangle): Character {
    /** Shapes, each with what is drawn in it, and characters with their places. */
    const layers: (Path[] | { part: Character; place: Surroundings })[] = [];
    const visit = (element: Element, around: Surroundings): void => {
      const { name, attributes, children } = element;
      if (drawn.has(name)) {
        const last = layers[layers.length - 1];
        if (Array.isArray(last)) last.push({ element, around });
        else layers.push([{ element, around }]);
        return;
      }
      let place = within(around, element);
      if (name === 'use') {
        const target = this.target(element);
        if (!drawn.has(target.name)) place = within(place, target);
        layers.push({ part: this.draw(movie, target.attributes.id!), place });
      } else if (groups.has(name))
        if (attributes.opacity === undefined) for (const child of children) visit(child, place);
        else layers.push({ part: this.assemble(movie, element), place });
    };
    for (const child of drawn.has(top.name) ? [top] : top.children) visit(child, none);

    const shape = (paths: Path[]): Character =>
      movie.shape(pen => paths.forEach(({ element, around }) => this.paint(pen, element, around)), window);
    if (layers.length === 1 && Array.isArray(layers[0])) return shape(layers[0]);
    return movie.clip(clip => {
      for (const layer of layers)
        if (Array.isArray(layer)) clip.place(shape(layer));
        else {
          const { matrix, opacity } = layer.place;
          clip.place(layer.part, opacity === 1 ? { matrix } : { matrix, alpha: opacity });
        }
    });
  }

  private paint(pen: Outline, element: Element, outer: Surroundings): void {
    const { attributes } = element;
    const around = within(outer, element);
    const own = contoursOf(element);
    const contours = moved(own, around.matrix);
    const { fill = '#000', stroke = 'none' } = attributes;
    if (fill !== 'none') {
      const paint = (): Paint => this.paintOf(fill, own, around, +(attributes['fill-opacity'] ?? 1));
      for (const group of attributes['fill-rule'] === 'evenodd' ? [contours] : withHoles(contours)) {
        pen.fill(paint());
        for (const contour of group) follow(pen, contour);
      }
      pen.fill(null);
    }
    if (stroke === 'none') return;
    const { a, b, c, d } = around.matrix;
    const width = +(attributes['stroke-width'] ?? 1) * Math.sqrt(Math.abs(a * d - b * c));
    pen.line(width, this.paintOf(stroke, own, around, +(attributes['stroke-opacity'] ?? 1)));
    for (const contour of contours) {
      follow(pen, contour);
      if (contour.isClosed) pen.lineTo(contour.x, contour.y);
    }
    pen.line(null);
  }

  /** A colour or gradient; `contours` are those of the path, without its place. */
  private paintOf(text: string, contours: readonly Contour[], { matrix, opacity }: Surroundings, own: number): Paint {
    const alpha = own * opacity;
    const id = /^url\(#(.+)\)$/.exec(text)?.[1];
    if (!id) return [colorOf(text), alpha];
    const { name, attributes, children } = this.gradient(id);
    const stops = children.map(({ attributes: stop }) => {
      const { offset = '0' } = stop;
      const color: Color = [colorOf(stop['stop-color'] ?? '#000'), +(stop['stop-opacity'] ?? 1) * alpha];
      return { color, place: offset.endsWith('%') ? parseFloat(offset) / 100 : +offset };
    });
    const colors = stops.map(({ color }) => color);
    if (colors.length === 1) return colors[0]!;
    const options = { places: stops.map(({ place }) => place) };
    const n = (key: string, otherwise: number): number => {
      const value = attributes[key];
      return value === undefined ? otherwise : value.endsWith('%') ? parseFloat(value) / 100 : +value;
    };
    const fill =
      name === 'linearGradient'
        ? linear(colors, [n('x1', 0), n('y1', 0)], [n('x2', 1), n('y2', 0)], options)
        : radial(colors, [n('cx', 0.5), n('cy', 0.5)], n('r', 0.5), options);
    const place = fill.gradientMatrix!;
    place.concat(matrixOf(attributes.gradientTransform));
    if (attributes.gradientUnits !== 'userSpaceOnUse') {
      const { x, y, width, height } = boxOf(contours);
      place.concat(new Matrix(width, 0, 0, height, x, y));
    }
    place.concat(matrix);
    return fill;
  }

  /** A gradient with what it takes from the one that it refers to. */
  private gradient(id: string): Element {
    const element = this.find(id);
    const { href, ...own } = element.attributes;
    if (!href) return element;
    const other = this.gradient(href.slice(1));
    return {
      name: element.name,
      attributes: { ...other.attributes, ...own },
      children: element.children.length ? element.children : other.children,
    };
  }
}

function follow(pen: Outline, { x, y, edges }: Contour): void {
  pen.moveTo(x, y);
  for (const edge of edges)
    if (edge.cx === undefined) pen.lineTo(edge.x, edge.y);
    else pen.curveTo(edge.cx, edge.cy!, edge.x, edge.y);
}

function colorOf(text: string): uint {
  const [, digits] = /^#([\da-f]{3}|[\da-f]{6})$/i.exec(text) ?? [];
  if (!digits) throw new Error(`"${text}" is no colour; they are written #rgb or #rrggbb.`);
  return parseInt(digits.length === 3 ? digits.replace(/./g, '$&$&') : digits, 16);
}
