/*
 * Holds two separate helpers for the display of pages: one maps a rectangle through a matrix, the
 * other draws the picture that goes with a dragged link.
 */
import type { Matrix } from '../../core/geom/Matrix';
import { Point } from '../../core/geom/Point';
import { Rectangle } from '../../core/geom/Rectangle';
import { Sprite } from '../../display/Sprite';
import { BitmapData } from '../../render2d/bitmap/BitmapData';
import { Capabilities } from '../../system/Capabilities';
import { TextField } from '../../text/TextField';
import { TextFormat } from '../../text/TextFormat';

/** The box between two transformed corners; a turned rectangle reaches further. */
export function transformRect(rect: Rectangle, matrix: Matrix): Rectangle {
  // Two corners are enough for scaling, mirroring and moving. Mirroring may swap them, hence the
  // min and abs below.
  const first = matrix.transformPoint(new Point(rect.x, rect.y));
  const last = matrix.transformPoint(new Point(rect.right, rect.bottom));
  return new Rectangle(
    Math.min(first.x, last.x),
    Math.min(first.y, last.y),
    Math.abs(first.x - last.x),
    Math.abs(first.y - last.y),
  );
}

/** A link while it is dragged: its title above its address, on a grey card. */
export function dragImageForLink(address: string, title: string): BitmapData {
  const [color, maxWidth] = Capabilities.os.startsWith('Windows') ? [0x8c8c8c, 192] : [0xb3b3b3, 320];
  const card = new Sprite();
  const text = new TextField();
  text.x = 4;
  text.y = 2;
  card.addChild(text);
  // The default format applies to text added after it is set, so it is set before each append:
  // bold for the title, plain for the address.
  text.defaultTextFormat = new TextFormat('_sans', 11, null, true);
  text.appendText(`${title}\n`);
  text.defaultTextFormat = new TextFormat('_sans', 10, null, false);
  text.appendText(address);
  // With a limit of 192 the field is at most 180 + 4 = 184 wide.
  text.width = Math.min(maxWidth - 12, text.textWidth) + 4;
  text.height = text.textHeight + 4;
  card.width = text.width + 8;
  card.height = text.height + 4;
  card.graphics.beginFill(color);
  card.graphics.drawRoundRect(0, 0, card.width, card.height, 10, 10);
  // Starts fully transparent, so the area outside the round corners stays clear.
  const picture = new BitmapData(card.width, card.height, true, 0);
  picture.draw(card);
  return picture;
}
