/** Older browsers tell the pixels per inch, and outside a browser there is nothing to tell. */
const page = globalThis as { devicePixelRatio?: number; screen?: { deviceXDPI?: number; deviceYDPI?: number } };

/** Pixels of the device for each pixel of the page. */
export function pixelRatio(): number {
  const ratio = page.devicePixelRatio;
  if (ratio! > 0) return ratio!;
  const { deviceXDPI = 0, deviceYDPI = 0 } = page.screen ?? {};
  return Math.sqrt(deviceXDPI * deviceYDPI) / 96 || 1;
}
