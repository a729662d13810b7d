/** Filters as placements and buttons carry them. Each builds the filter object that is drawn with, once. */
import { as3, as3interface, definitionOf } from '../../kernel/class';
import { Error } from '../../kernel/errors';
import { codec, fixed, fixed8, float, rgba, ui8, type Codec } from '../codecs';
import { describe, Described } from '../layout';
import { byte, items } from '../parts';
import type { SWFData } from '../SWFData';
import { ColorUtils } from '../utils/ColorUtils';

/** What the records need of `flash.filters::BitmapFilter`. */
interface RuntimeFilter {
  /**
   * Called on each runtime filter a record makes or clones, before the filter is stored.
   */
  __setFixedHash(): RuntimeFilter;
  clone(): RuntimeFilter;
}

/**
 * `filter` is null until the record has been parsed, and stays null when the runtime has no class
 * for it.
 */
export interface IFilter {
  parse(data: SWFData): void;
  publish(data: SWFData): void;
  clone(): IFilter;
  toString(indent?: uint): string;
  readonly id: uint;
  readonly filter: RuntimeFilter | null;
}
export const IFilter = as3interface<IFilter>('flash.__native.format.swf.data.filters::IFilter');

/** A filter of a list. */
export const anyFilter: Codec<IFilter> = codec('flash.__native.format.swf.data.filters::IFilter', null, {
  // `readFILTER` takes the id byte too and picks the record by it, so a list can mix kinds.
  read: data => data.readFILTER(),
  write: (data, value) => data.writeFILTER(value),
  copy: value => value.clone(),
});

export class Filter extends Described implements IFilter {
  static {
    as3(this, 'flash.__native.format.swf.data.filters::Filter', { implements: [IFilter] });
  }

  /**
   * The id is not part of any layout here: `publish` does not write it, and `clone` has to carry
   * it over by hand.
   */
  id: uint;
  filter: RuntimeFilter | null;

  constructor(id: uint) {
    super();
    this.id = id;
    this.filter = null;
  }

  parse(data: SWFData): void {
    throw new Error('Need to override');
  }

  publish(data: SWFData): void {
    throw new Error('Need to override');
  }

  clone(): this {
    throw new Error('Need to override');
  }

  toString(indent: uint = 0): string {
    return '[Filter]';
  }
}

/** What the eight kinds share. */
class FilterRecord extends Filter {
  /**
   * The members have to be read before the runtime filter is built from them. Nothing else here
   * rebuilds it, so a member changed later shows in `publish` and `toString` but not in `filter`.
   */
  parse(data: SWFData): void {
    this.__read(data, 0, 0);
    this.__build();
  }

  publish(data: SWFData): void {
    this.__write(data, 0, 0);
  }

  clone(): this {
    // `super.clone` would be the one in `Filter`, which throws, so the version in `Described` is
    // called directly.
    const copy = Described.prototype.clone.call(this) as this;
    copy.id = this.id;
    // The runtime filter is cloned rather than built again from the members, and the clone gets
    // its hash fixed in turn. A missing filter stays null.
    copy.filter = this.filter?.clone().__setFixedHash() ?? null;
    return copy;
  }

  /** @internal Makes the object that is drawn with. Without the filter engine there is none. */
  __build(): void {
    // The first entry names the class, and the rest go to its constructor in the order given. The
    // class is looked up by name at run time, so the records work, with a null `filter`, where it
    // isn't registered.
    const [name, ...values] = this.__arguments();
    const type = definitionOf<new (...values: unknown[]) => RuntimeFilter>(`flash.filters::${name}`);
    this.filter = type ? new type(...values).__setFixedHash() : null;
  }

  /** @internal The class of that object, and what its constructor takes. */
  __arguments(): readonly [name: string, ...values: unknown[]] {
    // Each kind must supply this, since `__build` calls it on every parse.
    throw new Error('Need to override');
  }
}

/**
 * Records keep angles in radians and runtime filters take degrees: π / 4 becomes 45.
 */
const degrees = (radians: number): number => (180 * radians) / Math.PI;
/**
 * These are called without `ColorUtils` in front, also as callbacks of `map`, so they must not
 * depend on `this`.
 */
const { alpha, rgb, rgbToString } = ColorUtils;

/** ", Flags: InnerShadow, Knockout" for the members that are set. */
function flagText(filter: object, ...names: string[]): string {
  // The names are written as they are printed, and the member is found by lowering the first
  // letter: `InnerShadow` reads `innerShadow`. A misspelt name finds nothing and is left out
  // without an error.
  const set = names.filter(name => (filter as any)[name[0]!.toLowerCase() + name.slice(1)]);
  return set.length ? `, Flags: ${set.join(', ')}` : '';
}

/**
 * The parts stand in the order of the bytes, so moving one changes the format. In the last byte,
 * 0x23 is `compositeSource` (0x20) with 3 passes.
 */
export class FilterDropShadow extends describe(FilterRecord, [
  rgba('dropShadowColor'),
  fixed('blurX', 'blurY', 'angle', 'distance'),
  fixed8('strength'),
  byte({ innerShadow: 0x80, knockout: 0x40, compositeSource: 0x20 }, { passes: 0x1f }),
]) {
  static {
    as3(this, 'flash.__native.format.swf.data.filters::FilterDropShadow');
  }

  /** Only the shadow shows: the file says neither "cut out" nor "draw the object too". */
  get hideObject(): boolean {
    // A last byte of 0x03 gives true; 0x23 gives false because of `compositeSource`, and 0x43
    // because of `knockout`.
    return !this.knockout && !this.compositeSource;
  }

  __arguments() {
    const { distance, angle, dropShadowColor, blurX, blurY, strength, passes } = this;
    // The runtime filter takes colour and alpha apart, with alpha from 0 to 1: a stored 0x80
    // becomes 128 / 255.
    const color = [rgb(dropShadowColor), alpha(dropShadowColor)];
    const flags = [this.innerShadow, this.knockout, this.hideObject];
    // The order is that of the `DropShadowFilter` constructor, which differs from the order in the
    // file, where the colour and the blur come before the distance.
    return ['DropShadowFilter', distance, degrees(angle), ...color, blurX, blurY, strength, passes, ...flags] as const;
  }

  toString(indent: uint = 0): string {
    const { dropShadowColor, blurX, blurY, angle, distance, strength, passes } = this;
    return (
      `[DropShadowFilter] DropShadowColor: ${rgbToString(dropShadowColor)}, BlurX: ${blurX}, BlurY: ${blurY}, ` +
      `Angle: ${angle}, Distance: ${distance}, Strength: ${strength}, Passes: ${passes}` +
      flagText(this, 'InnerShadow', 'Knockout', 'CompositeSource')
    );
  }
}

/**
 * The passes sit in the upper five bits, so a last byte of 0x28 means 5 passes.
 */
export class FilterBlur extends describe(FilterRecord, [fixed('blurX', 'blurY'), byte({}, { passes: 0xf8 })]) {
  static {
    as3(this, 'flash.__native.format.swf.data.filters::FilterBlur');
  }

  __arguments() {
    return ['BlurFilter', this.blurX, this.blurY, this.passes] as const;
  }

  toString(indent: uint = 0): string {
    return `[BlurFilter] BlurX: ${this.blurX}, BlurY: ${this.blurY}, Passes: ${this.passes}`;
  }
}

export class FilterGlow extends describe(FilterRecord, [
  rgba('glowColor'),
  fixed('blurX', 'blurY'),
  fixed8('strength'),
  byte({ innerGlow: 0x80, knockout: 0x40, compositeSource: 0x20 }, { passes: 0x1f }),
]) {
  static {
    as3(this, 'flash.__native.format.swf.data.filters::FilterGlow');
  }

  /**
   * `compositeSource` is kept for writing and for the text, but it is not passed on: the
   * `GlowFilter` constructor has no parameter for it.
   */
  __arguments() {
    const { glowColor, blurX, blurY, strength, passes, innerGlow, knockout } = this;
    const color = [rgb(glowColor), alpha(glowColor)];
    return ['GlowFilter', ...color, blurX, blurY, strength, passes, innerGlow, knockout] as const;
  }

  toString(indent: uint = 0): string {
    const { glowColor, blurX, blurY, strength, passes } = this;
    return (
      `[GlowFilter] GlowColor: ${rgbToString(glowColor)}, BlurX: ${blurX}, BlurY: ${blurY}, ` +
      `Strength: ${strength}, Passes: ${passes}${flagText(this, 'InnerGlow', 'Knockout', 'CompositeSource')}`
    );
  }
}

/** The end of the three kinds with a direction and a side. */
const slope = [
  fixed('blurX', 'blurY', 'angle', 'distance'),
  fixed8('strength'),
  byte({ innerShadow: 0x80, knockout: 0x40, compositeSource: 0x20, onTop: 0x10 }, { passes: 0x0f }),
] as const;
const SLOPE_FLAGS = ['InnerShadow', 'Knockout', 'CompositeSource', 'OnTop'];
/**
 * `onTop` wins over `innerShadow`. A last byte of 0x11 gives "full", 0x81 gives "inner" and 0x01
 * gives "outer".
 */
const sideOf = ({ onTop, innerShadow }: { onTop: boolean; innerShadow: boolean }): string =>
  onTop ? 'full' : innerShadow ? 'inner' : 'outer';

/**
 * The highlight colour is stored before the shadow colour, although `toString` prints the shadow
 * first.
 */
export class FilterBevel extends describe(FilterRecord, [rgba('highlightColor', 'shadowColor'), ...slope]) {
  static {
    as3(this, 'flash.__native.format.swf.data.filters::FilterBevel');
  }

  __arguments() {
    const { distance, angle, highlightColor, shadowColor, blurX, blurY, strength, passes } = this;
    const colors = [rgb(highlightColor), alpha(highlightColor), rgb(shadowColor), alpha(shadowColor)];
    const quality = [strength, passes, sideOf(this), this.knockout];
    return ['BevelFilter', distance, degrees(angle), ...colors, blurX, blurY, ...quality] as const;
  }

  toString(indent: uint = 0): string {
    const { shadowColor, highlightColor, blurX, blurY, angle, distance, strength, passes } = this;
    return (
      `[BevelFilter] ShadowColor: ${rgbToString(shadowColor)}, HighlightColor: ${rgbToString(highlightColor)}, ` +
      `BlurX: ${blurX}, BlurY: ${blurY}, Angle: ${angle}, Distance: ${distance}, Strength: ${strength}, ` +
      `Passes: ${passes}${flagText(this, ...SLOPE_FLAGS)}`
    );
  }
}

/**
 * Both lists take their length from here, so `numColors` has to stand before them in the layout.
 */
const colorCount = ({ numColors }: { numColors: uint }): uint => numColors;

/**
 * One count covers both lists, and it is a plain member: code that changes the colours or ratios
 * has to keep the two lists equally long and `numColors` in step.
 */
export class FilterGradientGlow extends describe(FilterRecord, [
  ui8('numColors'),
  items('gradientColors', colorCount, rgba),
  items('gradientRatios', colorCount, ui8),
  ...slope,
]) {
  static {
    as3(this, 'flash.__native.format.swf.data.filters::FilterGradientGlow');
  }

  /**
   * Used both to look up the runtime class and to head the text, so a subclass changes both by
   * overriding it.
   */
  get filterName(): string {
    return 'GradientGlowFilter';
  }

  __arguments() {
    const { distance, angle, gradientColors, gradientRatios, blurX, blurY, strength, passes } = this;
    // The runtime filter wants parallel arrays: the colours #112233 with alpha 255 and #445566
    // with alpha 0 become [0x112233, 0x445566] and [1, 0]. `slice` gives it a copy of the ratios,
    // not the array of the record.
    const colors = [gradientColors.map(rgb), gradientColors.map(alpha), gradientRatios.slice()];
    const quality = [strength, passes, sideOf(this), this.knockout];
    return [this.filterName, distance, degrees(angle), ...colors, blurX, blurY, ...quality] as const;
  }

  toString(indent: uint = 0): string {
    const { gradientColors, gradientRatios, blurX, blurY, angle, distance, strength, passes } = this;
    // An empty list gives no line at all, not a heading with nothing behind it.
    const line = (name: string, values: readonly unknown[]): string =>
      values.length ? `\n${' '.repeat(indent + 2)}${name}: ${values.join(', ')}` : '';
    return (
      `[${this.filterName}] BlurX: ${blurX}, BlurY: ${blurY}, Angle: ${angle}, Distance: ${distance}, ` +
      `Strength: ${strength}, Passes: ${passes}${flagText(this, ...SLOPE_FLAGS)}` +
      line('GradientColors', gradientColors.map(rgbToString)) +
      line('GradientRatios', gradientRatios)
    );
  }
}

/**
 * Layout, values and text are inherited; the name alone differs.
 */
export class FilterGradientBevel extends FilterGradientGlow {
  static {
    as3(this, 'flash.__native.format.swf.data.filters::FilterGradientBevel');
  }

  get filterName(): string {
    return 'GradientBevelFilter';
  }
}

/**
 * The size of the matrix must be read before the matrix, because `matrixX * matrixY` says how many
 * floats follow: 2 by 1 gives two.
 */
export class FilterConvolution extends describe(FilterRecord, [
  ui8('matrixX', 'matrixY'),
  float('divisor', 'bias'),
  items('matrix', ({ matrixX, matrixY }) => matrixX * matrixY, float),
  rgba('defaultColor'),
  byte({ clamp: 0x02, preserveAlpha: 0x01 }),
]) {
  static {
    as3(this, 'flash.__native.format.swf.data.filters::FilterConvolution');
  }

  __arguments() {
    const { matrixX, matrixY, matrix, divisor, bias, preserveAlpha, clamp, defaultColor } = this;
    const color = [rgb(defaultColor), alpha(defaultColor)];
    // `preserveAlpha` goes before `clamp`, as the `ConvolutionFilter` constructor has them.
    return ['ConvolutionFilter', matrixX, matrixY, matrix, divisor, bias, preserveAlpha, clamp, ...color] as const;
  }

  toString(indent: uint = 0): string {
    const { matrix, matrixX, matrixY } = this;
    // The matrix is one flat array, row after row; row y starts at `y * matrixX`. An empty matrix
    // gives no rows, whatever `matrixY` says.
    const rows = Array.from({ length: matrix.length ? matrixY : 0 }, (_, y) =>
      matrix.slice(y * matrixX, (y + 1) * matrixX),
    );
    return (
      `[ConvolutionFilter] DefaultColor: ${rgbToString(this.defaultColor)}, Divisor: ${this.divisor}, ` +
      `Bias: ${this.bias}${flagText(this, 'Clamp', 'PreserveAlpha')}` +
      (matrix.length ? `\n${' '.repeat(indent + 2)}Matrix:` : '') +
      rows.map((row, y) => `\n${' '.repeat(indent + 4)}[${y}] ${row.join(', ')}`).join('')
    );
  }
}

/**
 * Always 20 floats without a count in the data: four rows of five, one row for each of R, G, B and
 * A.
 */
export class FilterColorMatrix extends describe(FilterRecord, [items('colorMatrix', () => 20, float)]) {
  static {
    as3(this, 'flash.__native.format.swf.data.filters::FilterColorMatrix');
  }

  __arguments() {
    return ['ColorMatrixFilter', this.colorMatrix] as const;
  }

  toString(indent: uint = 0): string {
    // `map` passes the index of the name as y, so G (1) takes the entries 5 to 9.
    const row = (name: string, y: uint): string =>
      `\n${' '.repeat(indent + 2)}[${name}] ${this.colorMatrix.slice(5 * y, 5 * y + 5).join(', ')}`;
    return `[ColorMatrixFilter]${['R', 'G', 'B', 'A'].map(row).join('')}`;
  }
}
