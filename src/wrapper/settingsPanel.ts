import { definitionOf, type Fn } from '../kernel/class';

interface Panel {
  align: string;
  showed: boolean;
  cover(width: number, height: number): { width: number; height: number };
  on(type: string, listener: Fn): void;
}

/** The page's panel with settings. Whatever goes wrong on the way to it means that there is none. */
export function settingsPanel(): Partial<Panel> | null {
  try {
    return definitionOf<{ instance: Panel | null }>('asc.panel.DUZOvezi')?.instance ?? null;
  } catch {
    return null;
  }
}
