const PROBE_MS = 200;

/** Tells whether an ad blocker hides what looks like an ad. */
export function detectBlocker(): Promise<boolean> {
  const probe = document.createElement('div');
  probe.className = 'adsbox';
  probe.textContent = '\u00a0';
  probe.style.cssText = 'position:absolute;left:-999px';
  document.body.append(probe);
  return new Promise(resolve =>
    setTimeout(() => {
      resolve(!probe.offsetHeight || getComputedStyle(probe).visibility === 'hidden');
      probe.remove();
    }, PROBE_MS),
  );
}
