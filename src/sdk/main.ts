import { ConfiguredAdManager } from './ads/manager/ConfiguredAdManager';
import { page } from './page';
import { Sdk } from './Sdk';
import { VideoPopup } from './ui/VideoPopup';

page.VideoPopup = VideoPopup;
const sdk = new Sdk({
  isPhoneBuild: import.meta.env.VITE_SDK !== 'web',
  makeAdManager: made => new ConfiguredAdManager(made),
});

// The first copy serves the page. One that this has fetched finds the place where it is expected.
if (page.__QuillfenInited) page.__Quillfen = { cloneObj: sdk.face };
else {
  page.__Quillfen = {};
  page.Quillfen ??= sdk.face;
}
sdk.start();
