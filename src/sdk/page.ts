import type { Quillfen } from './face';
import type { VideoPopup } from './ui/VideoPopup';

/** What copies of the SDK find and leave on the page. */
interface Page {
  /** The copy that serves the page. */
  Quillfen?: Quillfen;
  /** Set before a newer copy is fetched, which then puts itself here. */
  __QuillfenInited?: boolean;
  __Quillfen?: { cloneObj?: Quillfen };
  VideoPopup?: typeof VideoPopup;
}

export const page = globalThis as Page;
