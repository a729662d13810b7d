import type { DisplayObject } from '../../display/DisplayObject';
import { as3 } from '../../kernel/class';
import { movies } from '../../movies/movies';
import { MovieClip } from '../../swf/instance/MovieClip';
import { DevBackground } from './DevBackground';
import type { Artwork } from './ThemeBackground';

/** The hash name of the controls' library, in whose namespace the classes of its symbols live. */
const controlsHash = '__c06a858e8382e6b01d14488103b8ad22';

function defineSymbol(name: string): () => Artwork {
  const cls = class extends MovieClip {};
  as3(cls, `${controlsHash}::${name}`);
  return () => (movies.tag(controlsHash, name) ? (cls as new () => DisplayObject) : null);
}

const left = defineSymbol('Developer_left_BG');
const down = defineSymbol('Developer_down_bg');
const horizontalLine = defineSymbol('Developer_hor_line');
const verticalLine = defineSymbol('Developer_ver_line');
const verticalLine2 = defineSymbol('Developer_ver_line_2');
const logo = defineSymbol('logo_cvn2');

export const createBorder = (
  offsetX: number,
  offsetY: number,
  stageWidth: number,
  stageHeight: number,
): DevBackground =>
  new DevBackground(
    offsetX,
    offsetY,
    stageWidth,
    stageHeight,
    left(),
    down(),
    horizontalLine(),
    verticalLine(),
    verticalLine2(),
    logo(),
  );
