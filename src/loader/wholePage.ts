/** The game has the whole page. Set from here, this also holds where a site forbids styles within pages. */
for (const { style } of [document.documentElement, document.body])
  style.cssText =
    'width:100%;height:100%;margin:0;overflow:hidden;touch-action:none;-webkit-text-size-adjust:none;text-size-adjust:none';

// No pinch zoom.
document.addEventListener('gesturestart', event => event.preventDefault());
if (/iPad|iPhone|iPod/.test(navigator.userAgent)) {
  const stopZoom = (event: TouchEvent & { scale?: number }): void => {
    if (event.scale !== 1) event.preventDefault();
  };
  document.addEventListener('touchmove', stopZoom, { passive: false });
}
