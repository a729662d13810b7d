/** Does it as soon as somebody can see the page: at once, or when the player is back from another tab. */
export function whenSeen(act: () => void): void {
  if (document.hidden) document.addEventListener('visibilitychange', () => whenSeen(act), { once: true });
  else act();
}
