import { ConfiguredAdManager } from './ads/manager/ConfiguredAdManager';
import { page } from './page';
import { Sdk } from './Sdk';
import defaults from './settings.json';
import { VideoPopup } from './ui/VideoPopup';

/** The phone application opens this page unseen, to ask for progress. That is no player, and nobody else is to hear of it. */
const isSecondPage = !!defaults.secondPage && location.href.endsWith(`/${defaults.secondPage}`);
const quiet = {
  ...defaults,
  clone: { script: '', hosts: [] },
  statistics: '',
  crashService: { ...defaults.crashService, address: '' },
};

page.VideoPopup = VideoPopup;
const sdk = new Sdk(
  isSecondPage
    ? { settings: quiet, isPhoneBuild: false }
    : {
        isPhoneBuild: import.meta.env.VITE_SDK !== 'web',
        makeAdManager: made => new ConfiguredAdManager(made),
      },
);

// The first copy serves the page. One that this has fetched finds the place where it is expected.
if (page.__QuillfenInited) page.__Quillfen = { cloneObj: sdk.face };
else {
  page.__Quillfen = {};
  page.Quillfen ??= sdk.face;
}
sdk.start();
