import { phone, type PhonePage } from '../phone';
import type { Sdk } from '../Sdk';
import { LIMIT_MS, withLimit } from './withLimit';

/** Between two questions, in the document: the page has not answered yet. */
const PENDING = 'user.isMovePending';

const INTERVAL_MS = 2000;

const ask = (page: PhonePage, script: string): Promise<unknown> =>
  new Promise(resolve => page.run(script, ([answer]) => resolve(answer)));

/**
 * Earlier versions of the application kept the game with a page of its own: takes it over from there. The start waits a while for a
 * player who has nothing yet. A page that needs longer is asked on, also at the next starts.
 */
export async function moveUserData(sdk: Sdk): Promise<void> {
  const { storage } = sdk;
  const { app, browser } = phone() ?? {};
  const page = sdk.settings.secondPage;
  const isNew = !storage.getUserData();
  if (!page || !app || !browser || !(isNew || storage.getBool(PENDING))) return;
  storage.setValue(PENDING, true);
  const hidden = browser.open(app.directory + page, { hidden: true });
  const moved = new Promise<void>(resolve => {
    hidden.on('failed', resolve);
    hidden.on('loaded', async () => {
      const data = await readWhenReady(hidden, storage.getAppId());
      // The game may have begun anew meanwhile.
      if (data) storage.addUserData(data);
      storage.setValue(PENDING, false);
      resolve();
    });
  }).then(() => hidden.close());
  if (isNew) await withLimit(moved, LIMIT_MS, () => {});
}

async function readWhenReady(page: PhonePage, appId: string): Promise<string> {
  await ask(page, `Quillfen.initializeAsync(${JSON.stringify(appId)});`);
  for (;;) {
    await new Promise(resolve => setTimeout(resolve, INTERVAL_MS));
    const data = await ask(page, 'Quillfen.user.getData();');
    if (typeof data === 'string' && data) return data;
    // Before its start is over, a page without progress can't be told from one that hasn't read it.
    if ((await ask(page, 'Quillfen.game.getState();')) !== 'not_initialized') return '';
  }
}
