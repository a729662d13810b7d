import { built } from './page';

/**
 * Some servers also show a folder's page under its address without the last slash. Then everything would be looked for one folder too high.
 * Whether the page is a folder's, a picture tells: it comes also where nothing may be read, and no error page passes for one.
 */
export const enterFolder = (): Promise<void> =>
  new Promise(resolve => {
    const folder = new URL(location.href);
    if (!folder.protocol.startsWith('http') || /(\/|\.html)$/.test(folder.pathname)) return resolve();
    folder.pathname += '/';
    const icon = new Image();
    icon.onload = () => {
      try {
        history.replaceState(history.state, '', folder.href);
      } catch {
        // Safari lets no frame that a portal has locked in change its address.
        document.head.append(Object.assign(document.createElement('base'), { href: folder.href }));
      }
      resolve();
    };
    icon.onerror = () => resolve();
    icon.src = new URL(built.icon, folder.href).href;
  });
