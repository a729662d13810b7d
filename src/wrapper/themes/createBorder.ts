import type { DisplayObject } from '../../display/DisplayObject';
import { as3, definitionOf } from '../../kernel/class';
import { MovieClip } from '../../swf/instance/MovieClip';
import { DevBackground } from './DevBackground';
import type { Artwork } from './ThemeBackground';

type GetMeta = (tag: string, pairs: { key: string; value: string }[]) => (new () => DisplayObject) | null;

const symbols = [
  'Developer_left_BG',
  'Developer_down_bg',
  'Developer_hor_line',
  'Developer_ver_line',
  'Developer_ver_line_2',
  'logo_cvn2',
] as const;
for (const name of symbols) as3(class extends MovieClip {}, name);

/** The class of a symbol in the controls' library, or null without it. */
const artwork = (symbol: string): Artwork =>
  definitionOf<GetMeta>('asc.getMeta')?.('Embed', [
    { key: 'source', value: '{controls}/component/library.swf' },
    { key: 'symbol', value: symbol },
  ]) ?? null;

export function createBorder(offsetX: number, offsetY: number, stageWidth: number, stageHeight: number): DevBackground {
  const [left, down, horizontalLine, verticalLine, verticalLine2, logo] = symbols.map(artwork);
  return new DevBackground(
    offsetX,
    offsetY,
    stageWidth,
    stageHeight,
    left!,
    down!,
    horizontalLine!,
    verticalLine!,
    verticalLine2!,
    logo!,
  );
}
