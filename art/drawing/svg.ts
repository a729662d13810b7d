/**
 * Takes drawings over from SVG files, as editors save them: paths and forms with colours, gradients and lines, groups, and what they take
 * from elsewhere with `use`. Hidden layers are left out. What a movie can't show ends in an error that tells what to do about it.
 *
 *     const sheet = new Sheet('art/game/units/puppets/monkey.svg');
 *     const head = sheet.draw(movie, 'HERO1_MONKEY.head');
 */
import type { XastElement as Element, XastParent } from 'svgo/browser';
import { Matrix } from '../../src/core/geom/Matrix';
import type { Rectangle } from '../../src/core/geom/Rectangle';
import type { Character } from '../../src/swf/author/Character';
import type { Movie } from '../../src/swf/author/Movie';
import type { Outline } from '../../src/swf/author/Outline';
import { linear, radial, type Color, type LineOptions, type Paint } from '../../src/swf/author/styles';
import { boxOf, readPath, withHoles, type Contour } from './contours';
import {
  check,
  drawn,
  elementsOf,
  lengthOf,
  matrixOf,
  numberOf,
  outlineOf,
  parse,
  partsOf,
  stylesOf,
  transformOf,
  visibleIn,
  within,
  type Attributes,
  type Part,
  type Surroundings,
} from './elements';

const files = import.meta.glob<string>('/art/**/*.svg', { query: '?raw', import: 'default', eager: true });

/** The text of a file. */
export function sourceOf(file: string): string {
  const source = files[`/${file}`];
  if (source === undefined) throw new Error(`There is no ${file}.`);
  return source;
}

interface Found {
  element: Element;
  /** The groups that it is in, from the outermost one inwards. */
  groups: readonly Element[];
}

/** How far a drawing that others hold by its origin may lie from that, in pixels. */
const BESIDE = 30;

/** A file of drawings, found by their ids. */
export class Sheet {
  private readonly elements = new Map<string, Found>();
  private readonly made = new WeakMap<Movie, Map<string, Character>>();

  /** `source` replaces what the file holds, and `dyes` some of its colours. */
  constructor(
    readonly file: string,
    source = sourceOf(file),
    private readonly dyes: ReadonlyMap<uint, uint> = new Map(),
  ) {
    const add = (parent: XastParent, groups: readonly Element[]): void => {
      for (const element of elementsOf(parent)) {
        const { id } = element.attributes;
        if (id && this.elements.has(id)) throw new Error(`${file} has two things called "${id}". Name one anew.`);
        if (id) this.elements.set(id, { element, groups });
        add(element, [...groups, element]);
      }
    };
    add(parse(source), []);
  }

  get names(): string[] {
    return [...this.elements.keys()];
  }

  /**
   * A drawing as a character, with its own origin, wherever the sheet shows it. What it takes from elsewhere with `use`, and groups that
   * are less than opaque, are characters of their own; a drawing without those is one shape. What lies outside the window is never seen.
   */
  draw(movie: Movie, id: string, window?: Rectangle, styles = this.drawing(id).styles): Character {
    let characters = this.made.get(movie);
    if (!characters) this.made.set(movie, (characters = new Map()));
    const key = id + JSON.stringify(styles);
    let character = characters.get(key);
    if (!character)
      characters.set(
        key,
        (character = this.in(id, drawing => this.assemble(movie, drawing, styles, window), {
          ...this.find(id),
          styles,
        })),
      );
    return character;
  }

  /** Draws everything with the pen, as a part of one shape: for what never moves. */
  trace(pen: Outline, id: string, matrix = new Matrix()): void {
    this.in(id, () => {
      for (const part of this.paths(id, matrix)) {
        if (part.around.opacity !== 1)
          throw new Error(
            'this becomes part of one shape, in which groups do not fade. Fade the colours of fills and lines.',
          );
        this.paint(pen, part);
      }
    });
  }

  /** Refuses a drawing that doesn't lie at its origin, by which others hold it. */
  checkOrigin(id: string): void {
    const contours = this.paths(id).flatMap(({ element, around }) =>
      readPath(outlineOf(element), within(around, element).matrix),
    );
    const { x, y, width, height } = boxOf(contours);
    const distance = Math.round(Math.hypot(Math.max(0, x, -x - width), Math.max(0, y, -y - height)));
    if (distance > BESIDE)
      throw new Error(
        `${this.file}, drawing "${id}": it lies ${distance} pixels from its origin, by which it is held; up to ${BESIDE} are right. ` +
          "A new group has its origin in the page's upper left corner: in the group, move all of it there; then move the group back.",
      );
  }

  /** All paths of a drawing, from back to front, also those that it takes from elsewhere. */
  private paths(id: string, matrix = new Matrix()): Part[] {
    const visit = (top: Element, surroundings: Surroundings): Part[] =>
      partsOf(top, surroundings).flatMap(part => {
        if (drawn.has(part.element.name)) return [part];
        const { target, place } = this.target(part);
        return visit(target, place);
      });
    return this.in(id, (drawing, styles) => visit(drawing, { matrix, opacity: 1, styles: stylesOf(drawing, styles) }));
  }

  /**
   * What a drawing takes from elsewhere with `use`, from back to front, each with the transforms that place it, from the outermost group
   * inwards, and its opacity. The id of what is drawn right there is empty.
   */
  uses(id: string): { id: string; transforms: string[]; opacity: number }[] {
    const visit = (top: Element, outer: readonly string[], around: number): ReturnType<Sheet['uses']> =>
      visibleIn(top).flatMap(element => {
        const { href = '', opacity = '1' } = element.attributes;
        const transform = this.placeOf(element);
        const transforms = transform ? [...outer, transform] : [...outer];
        const alpha = around * numberOf(opacity);
        if (element.name === 'g') return visit(element, transforms, alpha);
        return { id: href.slice(1), transforms, opacity: alpha };
      });
    return this.in(id, drawing => visit(drawing, [], 1));
  }

  private find(id: string): Found {
    const found = this.elements.get(id);
    if (!found) throw new Error(`${this.file} has no drawing "${id}".`);
    return found;
  }

  /** What others ask for by its name. Where the sheet shows it doesn't count. */
  private drawing(id: string): { element: Element; styles: Attributes } {
    const { element, groups } = this.find(id);
    const around = groups.reduce(within, { matrix: new Matrix(), opacity: 1, styles: {} });
    const { matrix, opacity } = within(around, element);
    const { a, b, c, d } = matrix;
    if (element.name !== 'g' || a !== 1 || b || c || d !== 1 || opacity !== 1)
      throw new Error(
        `${this.file}, drawing "${id}": this must be a group that is only moved, as must those around it. Change what is in it.`,
      );
    return { element, styles: around.styles };
  }

  /** Where an element stands, as a transform. An editor that moves an original moves its clones back. */
  private placeOf(element: Element): string {
    const own = transformOf(element);
    const original = element.name === 'use' && this.elements.get((element.attributes.href ?? '').slice(1))?.element;
    if (!original || original.name !== 'g' || !original.attributes.transform) return own;
    const both = `${own} ${original.attributes.transform}`;
    const { a, b, c, d, tx, ty } = matrixOf(both);
    return Math.hypot(a - 1, b, c, d - 1, tx, ty) < 1e-3 ? '' : both;
  }

  /** Does something with a drawing. What goes wrong there is told with its name. */
  in<T>(id: string, act: (drawing: Element, styles: Attributes) => T, { element, styles } = this.drawing(id)): T {
    try {
      check(element);
      return act(element, styles);
    } catch (error) {
      const { message } = error as Error;
      throw message.startsWith(this.file) ? error : new Error(`${this.file}, drawing "${id}": ${message}`);
    }
  }

  /** What a group or a `use` shows, and where. */
  private target({ element, around }: Part): { target: Element; place: Surroundings } {
    const place = within(around, element);
    if (element.name === 'g') return { target: element, place };
    const { element: target } = this.find((element.attributes.href ?? '').slice(1));
    check(target);
    return { target, place: target.name === 'g' ? within(place, target) : place };
  }

  private assemble(movie: Movie, top: Element, styles: Attributes, window?: Rectangle): Character {
    /** Shapes, each with what is drawn in it, and characters with their places. */
    const layers: (Part[] | { part: Character; place: Surroundings })[] = [];
    for (const part of partsOf(top, { matrix: new Matrix(), opacity: 1, styles: stylesOf(top, styles) })) {
      const last = layers[layers.length - 1];
      if (drawn.has(part.element.name)) {
        if (Array.isArray(last)) last.push(part);
        else layers.push([part]);
        continue;
      }
      const { target, place } = this.target(part);
      const isUsed = target !== part.element;
      const { styles: inner } = place;
      layers.push({
        part: isUsed ? this.draw(movie, target.attributes.id!, undefined, inner) : this.assemble(movie, target, inner),
        place,
      });
    }
    const shape = (paths: Part[]): Character =>
      movie.shape(pen => paths.forEach(path => this.paint(pen, path)), window);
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

  private paint(pen: Outline, { element, around: outer }: Part): void {
    const around = within(outer, element);
    const { styles, matrix } = around;
    const { fill, stroke = 'none', 'stroke-width': width = '1' } = styles;
    const d = outlineOf(element);
    const contours = readPath(d, matrix);
    const fillIt = (): void => {
      if (fill === 'none') return;
      for (const group of styles['fill-rule'] === 'evenodd' ? [contours] : withHoles(contours)) {
        pen.fill(this.paintOf('fill', d, around));
        for (const contour of group) follow(pen, contour);
      }
      pen.fill(null);
    };
    const lineIt = (): void => {
      if (stroke === 'none' || !lengthOf(width)) return;
      const scale = Math.sqrt(Math.abs(matrix.a * matrix.d - matrix.b * matrix.c));
      // Movies draw each piece of a line by itself: only with round ends they join.
      const isOnePiece = contours.every(({ edges }) => edges.length === 1);
      const caps = isOnePiece ? ends[styles['stroke-linecap'] ?? 'butt'] : 'round';
      pen.line(lengthOf(width) * scale, this.paintOf('stroke', d, around), { caps });
      for (const contour of contours) {
        follow(pen, contour);
        if (contour.isClosed) pen.lineTo(contour.x, contour.y);
      }
      pen.line(null);
    };
    const isLineBelow = /^[^f]*stroke/.test(styles['paint-order'] ?? '');
    for (const step of isLineBelow ? [lineIt, fillIt] : [fillIt, lineIt]) step();
  }

  /** A colour or gradient for the path `d`. */
  private paintOf(kind: 'fill' | 'stroke', d: string, { matrix, opacity, styles }: Surroundings): Paint {
    const alpha = opacity * numberOf(styles[`${kind}-opacity`] ?? '1');
    const id = /^url\(["']?#(.+?)["']?\)/.exec(styles[kind] ?? '')?.[1];
    const colorOf = (text?: string): uint => {
      const color = readColor(text);
      return this.dyes.get(color) ?? color;
    };
    if (!id) return [colorOf(styles[kind]), alpha];
    const { name, attributes, stops } = this.gradient(id);
    const colors = stops.map((stop): Color => [
      colorOf(stop['stop-color']),
      alpha * numberOf(stop['stop-opacity'] ?? '1'),
    ]);
    if (colors.length === 1) return colors[0]!;
    const isInPixels = attributes.gradientUnits === 'userSpaceOnUse';
    const n = (key: string, otherwise: string): number =>
      (isInPixels ? lengthOf : numberOf)(attributes[key] ?? otherwise);
    const [cx, cy] = name === 'radialGradient' ? [n('cx', '50%'), n('cy', '50%')] : [0, 0];
    if (n('fx', `${cx}`) !== cx || n('fy', `${cy}`) !== cy || (attributes.spreadMethod ?? 'pad') !== 'pad')
      throw new Error(`movies show gradients only once, and from their middle. Change "${id}".`);
    const options = { places: stops.map(stop => numberOf(stop.offset ?? '0')) };
    const fill =
      name === 'linearGradient'
        ? linear(colors, [n('x1', '0'), n('y1', '0')], [n('x2', '100%'), n('y2', '0')], options)
        : radial(colors, [cx, cy], n('r', '50%'), options);
    const place = fill.gradientMatrix!;
    place.concat(matrixOf(attributes.gradientTransform));
    if (!isInPixels) {
      const { x, y, width, height } = boxOf(readPath(d));
      place.concat(new Matrix(width, 0, 0, height, x, y));
    }
    place.concat(matrix);
    return fill;
  }

  /** A gradient with what it takes from the one that it refers to. */
  private gradient(id: string): { name: string; attributes: Attributes; stops: Attributes[] } {
    const { element } = this.find(id);
    const {
      name,
      attributes: { href, ...own },
    } = element;
    if (!name.endsWith('Gradient')) throw new Error(`movies don't fill with <${name}>. Draw it with paths.`);
    const other = href ? this.gradient(href.slice(1)) : { attributes: {}, stops: [] };
    const stops = elementsOf(element).map(({ attributes }) => attributes);
    return { name, attributes: { ...other.attributes, ...own }, stops: stops.length ? stops : other.stops };
  }
}

const ends: Readonly<Record<string, LineOptions['caps']>> = { butt: 'none', round: 'round', square: 'square' };

function follow(pen: Outline, { x, y, edges }: Contour): void {
  pen.moveTo(x, y);
  for (const edge of edges)
    if (edge.cx === undefined) pen.lineTo(edge.x, edge.y);
    else pen.curveTo(edge.cx, edge.cy!, edge.x, edge.y);
}

function readColor(text = '#000'): uint {
  const [, digits] = /^#([\da-f]{3}|[\da-f]{6})$/i.exec(text) ?? [];
  if (!digits) throw new Error(`"${text}" is no colour; they are written #rgb or #rrggbb.`);
  return parseInt(digits.length === 3 ? digits.replace(/./g, '$&$&') : digits, 16);
}
