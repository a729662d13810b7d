const PROBE_MS = 200;

/** Tells whether an ad blocker hides what looks like an ad. A page without a body can't tell. */
export async function detectBlocker(): Promise<boolean> {
  if (!document.body) return false;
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
