import { Bitmap } from '../../../display/Bitmap';
import { as3 } from '../../../kernel/class';
import { BitmapData } from '../../../render2d/bitmap/BitmapData';
import { Capabilities } from '../../../system/Capabilities';
import { drawOnce } from '../../ui/base/drawOnce';
import { ThemeBackground, type Artwork } from '../../ui/base/ThemeBackground';

/** Below this scale the logo cannot be read. */
const LEAST_LOGO_SCALE = 0.3;

/** Strips beside, above and below the game, with a thin line along its edges. */
export class DevBackground extends ThemeBackground {
  static {
    as3(this, 'com.quillfenlab.themes.developer::DevBackground');
  }

  /** From back to front; the right strip covers the ends of the upper and the lower one. */
  private _pieces: Bitmap[] = [];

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
    super(offsetX, offsetY, stageWidth, stageHeight, left, down, horizontalLine, verticalLine, verticalLine2, logo);
    if (this._pictures) {
      const { side, down: strip, line, lineEnd } = this._pictures;
      const pictures = [strip, strip, side, side, line, line, lineEnd, line, lineEnd, lineEnd, line, lineEnd];
      this._pieces = pictures.map(picture => new Bitmap(picture));
    }
    this.DrawBG(offsetX, offsetY, stageWidth, stageHeight);
  }

  override DrawBG(
    offsetX: number,
    offsetY: number,
    stageWidth: number,
    stageHeight: number,
    gameBottom: number = stageHeight - offsetY,
  ): void {
    const left = Math.ceil(offsetX);
    const top = Math.round(offsetY);
    const width = Math.ceil(stageWidth);
    const height = Math.ceil(stageHeight);
    const right = width - left;
    const bottom = Math.round(gameBottom);
    const below = height - bottom;
    if (!this._pictures) {
      const { graphics } = this;
      graphics.clear();
      graphics.beginFill(0x555555);
      graphics.drawRect(0, 0, left, height);
      graphics.drawRect(right, 0, left, height);
      graphics.drawRect(left, 0, right - left, top);
      graphics.drawRect(left, bottom, right - left, below);
      graphics.endFill();
      return;
    }
    const hasSides = left > 0 && height > 0;
    // Without sides nothing covers the ends: they lie beyond the stage.
    const end = hasSides ? width : width + 10;
    const hasTop = end - 2 * left > 0 && top > 0;
    const hasBottom = end - 2 * left > 0 && below > 0;
    const inner = bottom - top;
    const places = [
      [hasTop, left, 0, end - left, top],
      [hasBottom, left, bottom, end - left, below],
      [hasSides, 0, 0, left, height],
      [hasSides, right, 0, left, height],
      [hasTop, left, top, end - 2 * left, 1],
      [hasBottom, left, bottom - 1, end - 2 * left, 1],
      [hasSides, left, 0, 1, top],
      [hasSides, left, top, 1, inner],
      [hasSides, left, bottom, 1, below],
      [hasSides, right - 1, 0, 1, top],
      [hasSides, right - 1, top, 1, inner],
      [hasSides, right - 1, bottom, 1, below],
    ] as const;
    this.removeChildren();
    places.forEach(([isShown, x, y, w, h], i) => {
      if (!isShown) return;
      const piece = this._pieces[i]!;
      piece.x = x;
      piece.y = y;
      piece.scaleX = w;
      piece.scaleY = h / piece.bitmapData!.height;
      this.addChild(piece);
    });
    if (hasSides) this.drawLogo(left, right, height);
  }

  private drawLogo(left: number, right: number, height: number): void {
    const logo = this._bgLogoSpr;
    const scale = Math.min(left / this._startWidth, height / this._startHeight);
    if (!logo || scale < LEAST_LOGO_SCALE) return;
    const shown = this._bgLogoSprBM;
    shown.bitmapData?.dispose();
    const density = Capabilities.pixelAspectRatio;
    const fine = scale * density;
    const picture = new BitmapData(logo.width * fine + 1, logo.height * fine + 1, true, 0);
    const matrix = logo.transform.matrix!;
    matrix.scale(fine, fine);
    drawOnce(picture, logo, matrix);
    shown.bitmapData = picture;
    shown.smoothing = true;
    shown.scaleX = shown.scaleY = 1 / density;
    shown.x = Math.trunc(right + (left - shown.width) / 2);
    shown.y = Math.trunc(height - 1.5 * shown.height);
    this.addChild(shown);
  }
}
