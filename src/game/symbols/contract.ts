/**
 * What the game's movie must contain, symbol by symbol. The programs that draw the movie build from these rows, the classes of
 * the symbols are made from them, and a test compares the finished file with them: art and code can't drift apart.
 */
export interface SymbolRow {
  /** A clip, a button or a sound. */
  kind: 'clip' | 'button' | 'sound';
  /** The class that the symbol's class extends: "Game.Interface::Cover". */
  base: string;
  /** How many frames a clip has. */
  frames: int;
  /** Label → frame. */
  labels?: Readonly<Record<string, int>>;
  /** What happens at the end of which frame: "60>standby 94>move 247." goes to labels or frames, and stops at 247. */
  scripts?: string;
  /** Instance name → what stands there: a kind, or the symbol that is placed. */
  children?: Readonly<Record<string, 'clip' | 'button' | 'text' | `=${string}`>>;
}

export const symbols = {
  btnClose: { kind: 'button', base: 'flash.__native.format.swf.instance::SimpleButton', frames: 1 },
} as const satisfies Record<string, SymbolRow>;

/** A symbol's name: "ARCHER". */
export type SymbolName = keyof typeof symbols;
