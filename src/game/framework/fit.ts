import { Rectangle } from '../../core/geom/Rectangle';

/** The scale at which a game fills an area without being cut. */
export const fitScale = (width: number, height: number, gameWidth: number, gameHeight: number): number =>
  width / height <= gameWidth / gameHeight ? width / gameWidth : height / gameHeight;

/** Where the game then lies in the middle of the area. */
export function fitRectangle(width: number, height: number, gameWidth: number, gameHeight: number): Rectangle {
  const scale = fitScale(width, height, gameWidth, gameHeight);
  const [w, h] = [gameWidth * scale, gameHeight * scale];
  return new Rectangle((width - w) / 2, (height - h) / 2, w, h);
}
