import { askPhone, phone, type PhonePage } from '../phone';
import type { Sdk } from '../Sdk';
import { below } from '../settings';
import { LIMIT_MS, withLimit } from './withLimit';

/** In the document: the last page that has answered. */
const ANSWERED = 'user.movedFrom';

const INTERVAL_MS = 2000;

const ask = (page: PhonePage, script: string): Promise<unknown> =>
  new Promise(resolve => page.run(script, ([answer]) => resolve(answer)));

/**
 * Earlier versions of the application kept the game with a page of its own: takes it over from there. The start waits a while for a
 * player who has nothing yet, and asks every time. Who has gone on here gets what each page had as well, once it has answered.
 */
export async function moveUserData(sdk: Sdk): Promise<void> {
  const { storage } = sdk;
  const { app, browser } = phone() ?? {};
  const page = sdk.settings.secondPage;
  if (!page || !app || !browser) return;
  const address = below(app.directory, '/') + page;
  const isNew = !storage.getUserData();
  if (!isNew && storage.getValue(ANSWERED, '') === address) return;
  const right = `app.directory should be the folder of the earlier version's page, with the new ${page} and assets/ in it`;
  const tell = (): void => sdk.log.log(`Nothing of an earlier version is found: ${address} doesn't answer. ${right}`);
  const move = async (hidden: PhonePage): Promise<void> => {
    await new Promise<void>((resolve, reject) => {
      hidden.on('loaded', resolve);
      hidden.on('failed', reject);
    });
    const data = await readWhenReady(hidden, storage.getAppId());
    // It knows nothing of a game that has begun anew here, and never takes its place.
    if (data) storage.meet({ user: { data } });
    storage.setValue(ANSWERED, address);
  };
  const moved = askPhone(() => browser.open(address, { hidden: true }))
    .then(hidden => move(hidden).finally(() => hidden.close()))
    .catch(tell);
  const waited = withLimit(moved, LIMIT_MS, tell);
  if (isNew) await waited;
}

async function readWhenReady(page: PhonePage, appId: string): Promise<string> {
  await ask(page, `Quillfen.initializeAsync(${JSON.stringify(appId)});`);
  for (;;) {
    await new Promise(resolve => setTimeout(resolve, INTERVAL_MS));
    const data = await ask(page, 'Quillfen.user.getData();');
    if (typeof data === 'string' && data) return data;
    const state = await ask(page, 'Quillfen.game.getState();');
    if (typeof state !== 'string') throw new Error('A page without the SDK');
    // Before its start is over, a page without progress can't be told from one that hasn't read it.
    if (state !== 'not_initialized') return '';
  }
}
