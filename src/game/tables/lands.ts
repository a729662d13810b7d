import type { SymbolName } from '../symbols/contract';

interface Theme {
  /** The land of a variant shows as `land_…_mc`, and its outline is `coll_…_mc`. */
  variants: readonly string[];
  backdrops: readonly SymbolName[];
}

/** The one theme that always looks the same. */
export const FINAL = 4;

export const lands: Readonly<Record<int, Theme>> = {
  1: {
    variants: ['snow01', 'snow01a', 'snow02', 'snow02a', 'snow03', 'snow03a', 'snow04', 'snow04a'],
    backdrops: ['backdrop_snow_mc', 'backdrop_snow2_mc'],
  },
  2: {
    variants: ['jungle01', 'jungle01a', 'jungle02', 'jungle02a', 'jungle03', 'jungle03a', 'jungle04', 'jungle04a'],
    backdrops: ['backdrop_jungle_mc', 'backdrop_jungle2_mc'],
  },
  3: {
    variants: ['color01', 'color01a', 'color02', 'color02a', 'color03', 'color03a'],
    backdrops: ['backdrop_color_mc', 'backdrop_color2_mc'],
  },
  [FINAL]: { variants: ['final'], backdrops: ['backdrop_color3_mc'] },
};
