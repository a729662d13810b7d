import { Bitmap } from '../../../display/Bitmap';
import type { DisplayObject } from '../../../display/DisplayObject';
import { Sprite } from '../../../display/Sprite';
import { as3 } from '../../../kernel/class';
import { BitmapData } from '../../../render2d/bitmap/BitmapData';
import { drawOnce } from './drawOnce';

export type Artwork = (new () => DisplayObject) | null;

/** The pictures of a border, each one pixel wide: bitmaps stretch them. */
interface Pictures {
  side: BitmapData;
  down: BitmapData;
  line: BitmapData;
  lineEnd: BitmapData;
}

/** The first column of an artwork, or as much of it as is asked for. */
function columnOf(artwork: DisplayObject, height: number = Math.floor(artwork.height)): BitmapData {
  const picture = new BitmapData(1, height, false, 0xffffffff);
  drawOnce(picture, artwork);
  return picture;
}

/** The border around the game: prepares its pictures. A theme's own class lays them out. */
export class ThemeBackground extends Sprite {
  static {
    as3(this, 'com.quillfenlab.ui.base::ThemeBackground');
  }

  /** Null when a piece is missing: the border is plain then. */
  protected _pictures: Pictures | null = null;
  protected _startWidth: number = NaN;
  protected _startHeight: number = NaN;
  protected _bgLogoSpr: DisplayObject | null = null;
  protected _bgLogoSprBM: Bitmap = new Bitmap();

  constructor(
    offsetX: number,
    offsetY: number,
    stageWidth: number,
    stageHeight: number,
    left: Artwork,
    down: Artwork,
    horizontalLine: Artwork,
    verticalLine: Artwork,
    verticalLine2: Artwork,
    logo: Artwork,
  ) {
    super();
    if (!left || !down || !horizontalLine || !verticalLine || !verticalLine2) return;
    const side = new left();
    const strip = new down();
    if (side.height < 1 || strip.height < 1) return;
    this._startWidth = side.width;
    this._startHeight = side.height;
    this._pictures = {
      side: columnOf(side),
      down: columnOf(strip),
      line: columnOf(new horizontalLine(), 1),
      lineEnd: columnOf(new verticalLine2(), 1),
    };
    if (logo) this._bgLogoSpr = new logo();
  }

  /** `gameBottom` is where the lower strip begins. */
  DrawBG(offsetX: number, offsetY: number, stageWidth: number, stageHeight: number, gameBottom?: number): void {}
}
