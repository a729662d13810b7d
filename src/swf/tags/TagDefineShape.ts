/*
 * Turns shape definitions of four generations into data that an exporter can draw. Each generation
 * is a subclass of the one before and hands its own `level` to the same reading and writing calls.
 * The outlines live in `shapes`, which is null until they are loaded, so drawing and printing call
 * `__load` first. Drawing clears the paths and frees the exporter afterwards.
 */
import type { Rectangle } from '../../core/geom/Rectangle';
import type { Graphics } from '../../render2d/vector/Graphics';
import { of, ui16, ui8 } from '../codecs';
import { SWFRectangle } from '../data/SWFRectangle';
import type { SWFShapeWithStyle } from '../data/SWFShape';
import type { IShapeExporter } from '../exporters/IShapeExporter';
import type { SWFData } from '../SWFData';
import { IDefinitionTag } from './ITag';
import { outlines, ShapeTag } from './ShapeTag';
import { tag, tagClass } from './Tag';

export class TagDefineShape extends tag([ui16('characterId'), of(SWFRectangle)('shapeBounds'), outlines], ShapeTag) {
  static {
    tagClass(this, 'DefineShape', {
      code: 2,
      is: IDefinitionTag,
      shownAs: 'Shape',
      initial: { graphics: null, shapes: null },
    });
  }

  /** The drawing that all instances share; theirs to fill. */
  declare graphics: Graphics | null;
  /** Null until somebody needs it. */
  declare shapes: SWFShapeWithStyle | null;

  /** Draws the shape; it looks the same at every ratio. */
  exportShape(exporter: IShapeExporter, ratio: number = 0): void {
    // Loading is inside the `try` too, so the exporter is freed even when the outlines can't be
    // read. In that case `shapes` may still be null, hence the `?.` below.
    try {
      this.__load();
      this.shapes!.exportShape(exporter);
    } finally {
      this.shapes?.clearPaths();
      exporter.free();
    }
  }

  exportBounds(rectangle: Rectangle, ratio: number = 0): Rectangle {
    // Fills the caller's rectangle, so the tag's own `shapeBounds` is not handed out for others to
    // change.
    return rectangle.__copyFrom(this.shapeBounds);
  }

  __isLoaded(): boolean {
    // `shapes` itself is the mark: setting it back to null makes the tag count as not loaded.
    return this.shapes !== null;
  }

  __readOutlines(data: SWFData): void {
    // The level selects the record format: DefineShape2 passes 2, DefineShape4 passes 4.
    this.shapes = data.readSHAPEWITHSTYLE(this.level);
  }

  __writeOutlines(data: SWFData): void {
    data.writeSHAPEWITHSTYLE(this.shapes!, this.level);
  }

  __text(indent: uint, flags: uint): string {
    this.__load();
    // `__boundsText` is the part that DefineShape4 replaces; the rest of the line is the same for
    // all generations.
    return `ID: ${this.characterId}, ${this.__boundsText()}${this.shapes?.toString(indent + 2) ?? ''}`;
  }

  /** @internal */
  __boundsText(): string {
    return `Bounds: ${this.shapeBounds}`;
  }
}

export class TagDefineShape2 extends TagDefineShape {
  static {
    tagClass(this, 'DefineShape2', { code: 22, version: 2, level: 2, is: IDefinitionTag });
  }
}

export class TagDefineShape3 extends TagDefineShape2 {
  static {
    tagClass(this, 'DefineShape3', { code: 32, version: 3, level: 3, is: IDefinitionTag });
  }
}

const USES_FILL_WINDING_RULE = 4;
const USES_NON_SCALING_STROKES = 2;
const USES_SCALING_STROKES = 1;

/**
 * The layout is given anew in full, since the edge bounds and the flags stand between the shape
 * bounds and the outlines.
 */
export class TagDefineShape4 extends tag(
  [ui16('characterId'), of(SWFRectangle)('shapeBounds', 'edgeBounds'), ui8('flags'), outlines],
  TagDefineShape3,
) {
  static {
    tagClass(this, 'DefineShape4', { code: 83, version: 8, level: 4, is: IDefinitionTag });
  }

  __boundsText(): string {
    const { flags } = this;
    // Each bit that is set adds a word before the bounds: flags of 5 (4 + 1) give
    // UsesFillWindingRule and UsesScalingStrokes.
    return [
      ...(flags & USES_FILL_WINDING_RULE ? ['UsesFillWindingRule'] : []),
      ...(flags & USES_NON_SCALING_STROKES ? ['UsesNonScalingStrokes'] : []),
      ...(flags & USES_SCALING_STROKES ? ['UsesScalingStrokes'] : []),
      `ShapeBounds: ${this.shapeBounds}`,
      `EdgeBounds: ${this.edgeBounds}`,
    ].join(', ');
  }
}
