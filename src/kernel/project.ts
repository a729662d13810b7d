/** What every floor may ask of the project that runs: its canvas, where it keeps texts, whom it tells that it can't go on. */
import { stackTraceOf } from './errors';
import { logError } from './log';

/** What the page asks of a stage. */
export interface StageParams {
  /** The element that receives the stage, or its id. */
  parent?: HTMLElement | string;
  /** Where relative addresses begin. */
  base?: string;
  /** Above 0, the view follows the size of the parent, as after a phone was turned: when that has kept still for so many milliseconds. */
  autoSize?: number;
  width?: number;
  height?: number;
  panel?: { align: 'left' | 'right'; buttons: readonly string[]; config?: unknown };
  stats?: { align: 'left' | 'right' };
  mobile?: DeviceOptions;
  desktop?: DeviceOptions;
  skipping?: boolean;
}

export interface DeviceOptions {
  orientation?: 'auto' | 'portrait' | 'landscape';
  maximize?: boolean;
  allowfullscreen?: boolean;
}

/** The string store that shared objects are kept in. */
export interface TextStore {
  /** Nothing is stored: null or undefined. */
  getItem(key: string): string | null | undefined;
  setItem(key: string, value: string): void;
  removeItem(key: string): void;
  /** All texts under a key, where several places keep them: one may have missed what another has. */
  getCopies?(key: string): string[];
}

export const project = {
  name: '',
  /** Takes whatever keeps the application from starting. */
  onerror: (error: unknown): void => logError(stackTraceOf(error)),
  /** Keeps also what the platform's own store doesn't take. */
  store: null as TextStore | null,
};

const canvases = new Map<int, HTMLCanvasElement>();

/** The canvas of a stage: the same one at every call, also before the stage exists. */
export function getCanvas(stageId: int = 0): HTMLCanvasElement {
  let canvas = canvases.get(stageId);
  if (!canvas) canvases.set(stageId, (canvas = document.createElement('canvas')));
  return canvas;
}

/** Where texts are kept over restarts. */
export const getLocalStorage = (): TextStore => project.store ?? localStorage;
