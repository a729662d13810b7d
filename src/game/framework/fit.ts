/** The scale at which a game of `gameWidth` × `gameHeight` fills a rectangle, without being cut. */
export const fitScale = (width: number, height: number, gameWidth: number, gameHeight: number): number =>
  width / height <= gameWidth / gameHeight ? width / gameWidth : height / gameHeight;
