/**
 * What the player sees while the page loads: something that turns until the SDK's loading screen covers it, and above everything a
 * line that tells of trouble.
 */
import { canRead } from './page';
import { endAll, pauses, requests } from './waiting';

const FAILED = 'The connection failed. Trying again; tap to try now.';
const QUIET = 'Nothing has come for a while. Tap to try again.';
/** After so many seconds in which nothing came, the player is told. */
const QUIET_S = 8;
/** After so many, the requests are ended and made again. */
const LOST_S = 30;
/** Where scripts can't be read, the page hears of one only when all of it has come: that takes longer. */
const quietLimit = (): number => (canRead ? QUIET_S : LOST_S);

const spinner = document.createElement('div');
spinner.style.cssText = 'position:fixed;width:15%;height:15%;left:42.5%;bottom:16.5%';
spinner.innerHTML = `<svg viewBox="0 0 100 100" width="100%" height="100%" fill="none" stroke="#4dc5f2" stroke-width="8">
<circle cx="50" cy="50" r="40" stroke-dasharray="190 62" stroke-linecap="round">
<animateTransform attributeName="transform" type="rotate" from="0 50 50" to="360 50 50" dur="1.2s" repeatCount="indefinite"/>
</circle></svg>`;

const line = document.createElement('div');
line.setAttribute('role', 'status');
line.style.cssText =
  'position:fixed;z-index:1025;left:0;right:0;bottom:0;padding:.6em 8% calc(.6em + env(safe-area-inset-bottom));' +
  'background:#2a1745;color:#fff;font:16px/1.3 sans-serif;text-align:center;pointer-events:none';

/** What is on its way, and what the game can't go on without. */
let loading = 0;
let needed = 0;
let failing = 0;
let quietSeconds = 0;
let lastWord = '';
let clock = 0;

function show(): void {
  const trouble = failing ? FAILED : quietSeconds >= quietLimit() ? QUIET : '';
  line.textContent = lastWord || (needed ? trouble : '');
  line.hidden = !line.textContent;
}

/** Counts its own steps, not the time: a page in the background stands still. */
function tick(): void {
  if (failing) return;
  quietSeconds++;
  show();
  if (canRead && quietSeconds % LOST_S === 0) endAll(requests);
}

/** Something has come. */
export function tellNews(): void {
  quietSeconds = 0;
  show();
}

/** One thing more, or less, is on its way. The player is told of trouble where the game can't go on without it. */
export function countLoading(change: 1 | -1, isSpare: boolean): void {
  loading += change;
  if (!isSpare) needed += change;
  clearInterval(clock);
  if (loading) clock = window.setInterval(tick, 1000);
  tellNews();
}

/** The same for what has failed and is to be tried again. */
export function countFailing(change: 1 | -1): void {
  failing += change;
  show();
}

/** Nothing can be done about it. */
export function giveUp(reason: string): void {
  lastWord = reason;
  show();
}

export function open(): void {
  show();
  document.body.append(spinner, line);
  for (const type of ['pointerdown', 'keydown', 'online'])
    addEventListener(type, () => {
      if (line.hidden) return;
      if (!failing) endAll(requests);
      quietSeconds = 0;
      // Those that have just been ended pause first.
      setTimeout(endAll, 0, pauses);
    });
}

/** The game is there. */
export const close = (): void => spinner.remove();
