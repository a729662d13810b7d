import { phone } from '../phone';
import type { Sdk } from '../Sdk';
import { isListed } from './addresses';
import { disposeLoader } from './ByteUtils';
import { InternalEvent } from './events';
import { runScript } from './runScript';
import { SdkLoader } from './SdkLoader';

const RETRY_MS = 1000;
const MAX_TRIES = 5;

/** Runs a text as a script of the page. */
// oxlint-disable-next-line no-eval -- that is what downloaded scripts are for; `isAllowed` says which
export const runText = (text: string): void => void (0, eval)(text);

/** What is downloaded runs with all rights of the page, so it has to come from the page's own site or one that the settings name. */
function isAllowed(sdk: Sdk, address: string): boolean {
  const { href, origin } = new URL(address, location.href);
  return origin === location.origin || isListed(sdk.settings.scriptHosts, href);
}

function requestText(sdk: Sdk, url: string, size = 0): Promise<string> {
  const { hub } = sdk;
  return new Promise((resolve, reject) => {
    let tries = 0;
    const attempt = (): void => {
      tries++;
      const loader = new SdkLoader();
      loader.on(InternalEvent.PROGRESS, (loaded: number, total: number) => {
        const all = total > 0 ? total : size;
        if (all > 0) hub.dispatch(InternalEvent.PROGRESS, loaded, all);
        else hub.dispatch(InternalEvent.COMPLETE);
      });
      loader.on(InternalEvent.COMPLETE, () => {
        hub.dispatch(InternalEvent.PROGRESS, 100, 100);
        resolve(loader.data as string);
        disposeLoader(loader);
      });
      loader.on(InternalEvent.ERROR, () => {
        if (tries < MAX_TRIES) setTimeout(attempt, RETRY_MS);
        else reject(new Error(`${url} can't be loaded, after ${tries} tries`));
      });
      loader.on(InternalEvent.ERROR_SECURITY, reject);
      loader.load({ url, contentType: 'text/javascript' });
      hub.dispatch(InternalEvent.LOADING_STARTED);
    };
    attempt();
  });
}

/** Loads scripts side by side and runs each as it arrives, or after the preroll. Calls `begin` first, if there is anything to load. */
export async function downloadFiles(sdk: Sdk, urls: unknown, sizes: unknown, begin: () => void): Promise<void> {
  const list = (typeof urls === 'string' ? [urls] : urls) as string[];
  const sizeList = (Array.isArray(sizes) ? sizes : [sizes]) as number[];
  if (!Array.isArray(list) || !list.every(url => typeof url === 'string' && url)) return Promise.reject();
  const stranger = list.find(url => !isAllowed(sdk, url));
  if (stranger)
    throw new Error(`${stranger} is neither on this site nor over https on a host of the settings' "scriptHosts"`);
  if (!list.length) return;
  begin();
  sdk.crashes.setUserName(list.join(','));
  const runsElements = !!phone() || sdk.browser.browserName === 'Microsoft Internet Explorer';
  const load = async (url: string, index: number): Promise<void> => {
    if (runsElements) return runScript(url);
    const text = await requestText(sdk, url, sizeList[index]);
    if (sdk.face.isPrerollShowed) sdk.face.evalArray.push(text);
    else runText(text);
  };
  await Promise.all(list.map(load));
  if (!runsElements) sdk.hub.dispatch(InternalEvent.COMPLETE);
}
