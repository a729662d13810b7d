/** Outside a browser there is nothing to tell. */
const page = globalThis as Partial<Pick<Window, 'outerWidth' | 'outerHeight' | 'screen'>>;

/** A side of the window on a phone, where that fills the screen; elsewhere of the screen, turned the way the window is. */
export function screenSide(side: 'width' | 'height', isPhone: boolean): number {
  const { width = 0, height = 0 } = page.screen ?? {};
  let { outerWidth = 0, outerHeight = 0 } = page;
  // Some web views don't tell.
  if (outerWidth === 0 && outerHeight === 0) [outerWidth, outerHeight] = [width, height];
  if (isPhone) return side === 'width' ? outerWidth : outerHeight;
  const isTurned = !((width > height && outerWidth > outerHeight) || (width < height && outerWidth < outerHeight));
  return (side === 'width') === isTurned ? height : width;
}
