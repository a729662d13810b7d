import { defineConstants } from '../../kernel/constants';

/** How the stage fills its view. `AUTO_SCALE` scales by the device's pixel ratio; the stage takes it in place of `NO_SCALE`. */
export const StageScaleMode = defineConstants(
  'flash.display::StageScaleMode',
  {
    SHOW_ALL: 'showAll',
    EXACT_FIT: 'exactFit',
    NO_BORDER: 'noBorder',
    NO_SCALE: 'noScale',
    AUTO_SCALE: 'autoScale',
  },
  { final: true },
);
