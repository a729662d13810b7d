import type { SymbolName } from '../symbols/contract';

interface Land {
  /** The ground of a variant shows as `land_…_mc`, and its outline is `coll_…_mc`. */
  readonly variants: readonly string[];
  /**
   * What lies behind, as `backdrop_…_mc`: each fits every variant. The first two come up by chance where `battles.ts` doesn't say which; any
   * further one shows only where a battle names its number.
   */
  readonly backdrops: readonly string[];
}

/** The themes of battlefields, in the order of their numbers. */
export const lands = {
  snow: {
    variants: ['snow01', 'snow01a', 'snow02', 'snow02a', 'snow03', 'snow03a', 'snow04', 'snow04a'],
    backdrops: ['snow', 'snow2'],
  },
  jungle: {
    variants: ['jungle01', 'jungle01a', 'jungle02', 'jungle02a', 'jungle03', 'jungle03a', 'jungle04', 'jungle04a'],
    backdrops: ['jungle', 'jungle2'],
  },
  color: {
    variants: ['color01', 'color01a', 'color02', 'color02a', 'color03', 'color03a'],
    backdrops: ['color', 'color2'],
  },
  final: { variants: ['final'], backdrops: ['color3'] },
} as const satisfies Record<string, Land>;

export type Theme = keyof typeof lands;
export const themes = Object.keys(lands) as Theme[];

/** The backdrop of that number, from 1 on. Where there is none, it is the second, or the only one. */
export function backdropOf(theme: Theme, number: int = 1): SymbolName {
  const { backdrops }: Land = lands[theme];
  return `backdrop_${backdrops[number - 1] ?? backdrops[1] ?? backdrops[0]}_mc` as SymbolName;
}
