import wide from './wide.woff?inline';

/** The game's letters for the SDK's own words. Signs that they lack come from the device. */
export const FONT = '"Thornwatch Wide", sans-serif';

export function addFont(): void {
  document.fonts.add(new FontFace('Thornwatch Wide', `url(${wide})`));
}
