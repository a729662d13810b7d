import { phone } from '../phone';
import type { Sdk } from '../Sdk';

/** Earlier versions of the application kept the game with a page of its own: takes it over from there. */
export function moveUserData(sdk: Sdk): Promise<void> {
  const { app, browser } = phone() ?? {};
  const page = sdk.settings.secondPage;
  if (!page || !app || !browser) return Promise.resolve();
  return new Promise(resolve => {
    const hidden = browser.open(app.directory + page, { hidden: true });
    const finish = (): void => {
      hidden.close();
      resolve();
    };
    const read = (): void =>
      hidden.run('Quillfen.user.getData();', ([data]) => {
        // The game may have begun anew meanwhile.
        if (typeof data === 'string' && data && !sdk.storage.getUserData()) sdk.storage.setUserData(data);
        finish();
      });
    hidden.on('failed', finish);
    hidden.on('loaded', () =>
      hidden.run(`Quillfen.initializeAsync(${JSON.stringify(sdk.storage.getAppId())});`, () => setTimeout(read, 2000)),
    );
  });
}
