import { Error } from './errors';

/**
 * Runs a script of the page in an element of its own. Answers the error that has ended it, or null. Many servers send a page where a
 * file is missing: browsers run that too, and call it loaded.
 */
export const runScript = (url: string): Promise<string | null> =>
  new Promise((resolve, reject) => {
    const element = document.createElement('script');
    let failure: string | null = null;
    // Errors of other sites' scripts carry no address. Whose they are is told by the element that runs.
    const onError = ({ message }: ErrorEvent): void => {
      if (document.currentScript === element) failure = message;
    };
    const finish = (): void => {
      element.remove();
      globalThis.removeEventListener('error', onError);
    };
    globalThis.addEventListener('error', onError);
    element.src = url;
    element.onload = () => {
      finish();
      resolve(failure);
    };
    element.onerror = () => {
      finish();
      reject(new Error(`The script does not load: ${element.src}`));
    };
    document.head.append(element);
  });
