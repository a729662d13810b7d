import { built } from './page';

/** Lets phones install the page as an application. One that is a file, or locked into a frame, can't be. */
export function offerInstalling(): void {
  if (!origin.startsWith('https:')) return;
  document.head.append(Object.assign(document.createElement('link'), { rel: 'manifest', href: built.manifest }));
  // A site's rules may forbid it.
  navigator.serviceWorker?.register(built.worker).catch(() => {});
}
