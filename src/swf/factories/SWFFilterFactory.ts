/*
 * Makes a filter from its number in the file, which is its index in a table of classes.
 */
import { as3 } from '../../kernel/class';
import { Error } from '../../kernel/errors';
import {
  FilterBevel,
  FilterBlur,
  FilterColorMatrix,
  FilterConvolution,
  FilterDropShadow,
  FilterGlow,
  FilterGradientBevel,
  FilterGradientGlow,
  type IFilter,
} from '../data/filters';

export class SWFFilterFactory {
  static {
    as3(this, 'flash.__native.format.swf.factories::SWFFilterFactory');
  }

  /** The classes by the numbers that files give the filters. */
  static readonly sTypeToClass: readonly (new (id: uint) => IFilter)[] = [
    FilterDropShadow,
    FilterBlur,
    FilterGlow,
    FilterBevel,
    FilterGradientGlow,
    FilterConvolution,
    FilterColorMatrix,
    FilterGradientBevel,
  ];

  static create(id: uint): IFilter {
    // The order of the table is therefore fixed: 0 gives a drop shadow and 7 a gradient bevel.
    // From 8 on there is no class, and the call throws.
    const type = SWFFilterFactory.sTypeToClass[id];
    if (!type) throw new Error(`Unknown filter ID: ${id}`);
    return new type(id);
  }
}
