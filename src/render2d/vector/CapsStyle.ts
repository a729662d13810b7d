/*
 * Registers the names of line ends; `CanvasRenderer` turns `none` into `butt`.
 */
import { defineConstants } from '../../kernel/constants';

export const CapsStyle = defineConstants(
  'flash.display::CapsStyle',
  { ROUND: 'round', NONE: 'none', SQUARE: 'square' },
  { final: true },
);
