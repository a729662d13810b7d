const elements = [document.documentElement, document.body];

/** The game has the whole page. Set from here, this also holds where a site forbids styles within pages. */
for (const { style } of elements)
  style.cssText =
    'width:100%;height:100%;margin:0;overflow:hidden;touch-action:none;-webkit-text-size-adjust:none;text-size-adjust:none';

/**
 * Browsers scroll even such a page: to an element below it that gets the focus, as some ads leave behind, and to a text above a phone's keyboard.
 * The player couldn't scroll back. While somebody writes there, it stays. What is written into the game's own texts goes through an element without
 * a size: the game makes room for the keyboard itself, and has to be where that room is.
 */
function scrollBack(): void {
  const { activeElement: active } = document;
  if (active?.matches(':read-write') && active.getBoundingClientRect().width) return;
  for (const element of elements) if (element.scrollTop || element.scrollLeft) element.scrollTo(0, 0);
}
window.addEventListener('scroll', scrollBack, true);
// The next element gets the focus only after this.
window.addEventListener('focusout', () => setTimeout(scrollBack));

// Else a long press on the loading screen would open it, and some portals look whether it does.
document.addEventListener('contextmenu', event => {
  if (!(event.target as Element).matches(':read-write')) event.preventDefault();
});

// No pinch zoom.
document.addEventListener('gesturestart', event => event.preventDefault());
if (/iPad|iPhone|iPod/.test(navigator.userAgent)) {
  const stopZoom = (event: TouchEvent & { scale?: number }): void => {
    if (event.scale !== 1) event.preventDefault();
  };
  document.addEventListener('touchmove', stopZoom, { passive: false });
}
