import { built, canRead } from './page';
import { countFailing, countLoading, tellNews } from './screen';
import { pause, requests, wait } from './waiting';

const FIRST_PAUSE_MS = 1000;
const LONGEST_PAUSE_MS = 30_000;

/** Hears how many characters have come. */
type OnProgress = (loaded: number) => void;

/** Runs a script in an element of its own. The browser compiles it while it comes, and may keep the result. */
export const runElement = (address: string): Promise<void> =>
  wait(requests, end => {
    const script = document.createElement('script');
    script.src = address;
    // Else it would come after everything that is read.
    script.setAttribute('fetchpriority', 'high');
    script.onload = script.onerror = end;
    document.head.append(script);
    return () => {};
  });

/** The text at an address; an empty one where there is none. */
export async function read(address: string, isRenewed = false, onProgress?: OnProgress): Promise<string> {
  const request = new XMLHttpRequest();
  await wait(requests, end => {
    request.open('GET', address);
    if (isRenewed) request.setRequestHeader('Cache-Control', 'no-cache');
    request.onprogress = ({ loaded }) => {
      tellNews();
      onProgress?.(loaded);
    };
    request.onload = request.onerror = end;
    request.send();
    // A request that is over would lose its answer.
    return () => request.readyState < XMLHttpRequest.DONE && request.abort();
  });
  const text = request.status === 200 ? request.responseText : '';
  // Not every browser counts what it unpacks.
  if (text) onProgress?.(text.length);
  return text;
}

export function runText(text: string): void {
  // The page on which one logs in to a Wi-Fi comes in the place of anything.
  if (/^\s*</.test(text)) return;
  const script = document.createElement('script');
  script.textContent = text;
  document.head.append(script);
  script.remove();
}

/** An old page from a cache names files that may have gone with the next release. It is loaded anew, once. */
async function renewPage(): Promise<void> {
  if (!canRead || performance.navigation.type === PerformanceNavigation.TYPE_RELOAD) return;
  const page = await read(location.href, true);
  const isOurs = page.includes(' data-main="');
  if (isOurs && !Object.values(built).every(value => page.includes(value))) location.reload();
}

export interface Options {
  /** Makes the first try read the script, too. */
  onProgress?: OnProgress;
  /** The game runs without it: the player isn't told of trouble. */
  isSpare?: boolean;
}

/** Runs a script until it has done its work, with growing pauses. */
export async function fetchScript(
  address: string,
  isDone: () => boolean,
  { onProgress, isSpare = false }: Options = {},
): Promise<void> {
  if (!isSpare) countLoading(1);
  /** Something else came, which a cache may have kept. */
  let isWrong = false;
  let isRead = !!onProgress;
  for (let ms = FIRST_PAUSE_MS; ; ms = Math.min(2 * ms, LONGEST_PAUSE_MS), isRead = true) {
    if (isRead && canRead) {
      const text = await read(address, isWrong, onProgress);
      runText(text);
      isWrong = text !== '';
    } else {
      await runElement(address);
      isWrong = true;
    }
    if (isDone()) break;
    if (isSpare) await pause(ms);
    else {
      countFailing(1);
      void renewPage();
      await pause(ms);
      countFailing(-1);
    }
  }
  if (!isSpare) countLoading(-1);
}
