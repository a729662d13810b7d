import { Error } from './errors';

/** Runs a script of the page in an element of its own. */
export const runScript = (url: string): Promise<void> =>
  new Promise((resolve, reject) => {
    const element = document.createElement('script');
    element.src = url;
    element.onload = () => {
      element.remove();
      resolve();
    };
    element.onerror = () => {
      element.remove();
      reject(new Error(`The script does not load: ${element.src}`));
    };
    document.head.append(element);
  });
