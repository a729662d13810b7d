/** The page that stands in for the game when it can't start. */
import { device } from '../kernel/device';
import { e2e, reportUncaught, stackTraceOf } from '../kernel/errors';
import { build } from '../kernel/log';

const NO_WEBGL = 3710;
const entities: Record<string, string> = { '&': '&amp;', '<': '&lt;', '>': '&gt;' };

/** Players read what they can do about it, developers what happened. */
function messageOf(error: unknown): string {
  const general = 'Requires a modern browser to run the application.';
  if (typeof error === 'string') return error;
  if (typeof error !== 'object' || error === null) return general;
  const { errorID, message, text } = e2e(error) as { errorID?: int; message?: string; text?: string };
  if (!build.release || build.debug) return stackTraceOf(error) || general;
  return (errorID === NO_WEBGL && (message || text)) || general;
}

/** The markup of the page. */
export function getErrorHTMLText(error: unknown): string {
  const heading = build.release ? 'h1' : 'h2';
  // Above the host SDK's loading screen, which waits for the game.
  const place = 'position:fixed;z-index:1025;top:0;right:0;bottom:0;left:0;display:flex;overflow:auto';
  // Where the background is still pale, the shadow makes the text stand out.
  const letters = `white-space:pre-line;text-wrap:balance;color:HighlightText;text-shadow:0 0 2px Highlight,0 0 8px Highlight;font-family:${device.font},sans-serif`;
  const text = messageOf(error).replace(/[&<>]/g, letter => entities[letter]!);
  return (
    `<div style="${place};background:linear-gradient(to bottom right,white,Highlight)">` +
    `<${heading} style="width:80%;margin:auto 10%;text-align:center;${letters}">${text}</${heading}></div>`
  );
}

/** Shows the page in an element, or in the one with the id. */
export function showError(error: unknown, parent: unknown): void {
  const element = typeof parent === 'string' ? document.getElementById(parent) : parent;
  if (!(element instanceof HTMLElement)) return;
  element.innerHTML = getErrorHTMLText(error);
  if (typeof error === 'object' && error !== null) reportUncaught(error);
}
